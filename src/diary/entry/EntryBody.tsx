import { lazy, Suspense, useState, type ReactNode } from 'react'
import { IconButton } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { RefreshCw } from '@/ui/icons/icons.tsx'
import { diaryDesk } from '../desk/diaryDesk.ts'
import type { DiaryEntryView } from '../diaryEntry.ts'
import { placeholderOf, promptOfDay } from '../diaryWords.ts'
import styles from './EntryEditor.module.css'

const NoteEditor = lazy(() =>
  import('@/notes/editor/NoteEditor.tsx').then((module) => ({ default: module.NoteEditor })),
)

function Prompt({ entry }: { readonly entry: DiaryEntryView }) {
  const [presses, setPresses] = useState(0)
  const ask = () => {
    setPresses(presses + 1)
    diaryDesk.patchEntry({ prompt: promptOfDay(entry.entry_date, presses + 1) })
  }
  return (
    <div className={styles.prompt}>
      <EmojiIcon e="💭" size={20} />
      <p>{entry.prompt}</p>
      <IconButton size="sm" icon={RefreshCw} label="Another question" onClick={ask} />
    </div>
  )
}

type EntryBodyProps = { readonly entry: DiaryEntryView; readonly overlay: ReactNode }

/** The editor reads the text once: another text needs another body. */
export const EntryBody = ({ entry, overlay }: EntryBodyProps) => (
  <div className={styles.body}>
    <Suspense fallback={null}>
      <NoteEditor
        content={entry.content}
        allowNoteLinks={false}
        placeholder={placeholderOf(entry.entry_type)}
        onChange={diaryDesk.typeBody}
        header={entry.entry_type === 'prompt' && entry.prompt && <Prompt entry={entry} />}
        overlay={overlay}
      />
    </Suspense>
  </div>
)
