import { memo, Suspense, type ReactNode } from 'react'
import { keepCaret } from '@/notes/editor/leadIntoText.ts'
import { LazyEditor } from '@/notes/editor/lazyEditor.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { RefreshCw } from '@/ui/icons/icons.tsx'
import { diaryStore, type DiaryState } from '../store/diaryStore.ts'
import { placeholderOf, promptBehind, type DiaryEntryType } from '../diaryWords.ts'
import styles from './EntryEditor.module.css'

type PromptProps = {
  readonly day: string
  readonly prompt: string
}

function Prompt({ day, prompt }: PromptProps) {
  const ask = () => diaryStore.patchEntry({ prompt: promptBehind(day, prompt) })
  return (
    <div className={`row ${styles.prompt}`} onMouseDown={keepCaret}>
      <EmojiIcon e="💭" size={20} />
      <p>{prompt}</p>
      <IconButton size="sm" icon={RefreshCw} label="Another question" onClick={ask} />
    </div>
  )
}

type EntryBodyProps = PromptProps & {
  readonly type: DiaryEntryType
  readonly text: DiaryState['text']
  readonly takesCaret: boolean
  readonly overlay: ReactNode
}

/** Not drawn again while somebody types in the title. */
export const EntryBody = memo(function EntryBody({
  type,
  day,
  prompt,
  text,
  takesCaret,
  overlay,
}: EntryBodyProps) {
  return (
    <div className={styles.body}>
      <Suspense fallback={null}>
        <LazyEditor
          text={text}
          takesCaret={takesCaret}
          allowNoteLinks={false}
          placeholder={placeholderOf(type)}
          onChange={diaryStore.typeBody}
          header={type === 'prompt' && prompt && <Prompt day={day} prompt={prompt} />}
          overlay={overlay}
        />
      </Suspense>
    </div>
  )
})
