import type { RefObject } from 'react'
import { dayKey } from '@/dates/dates.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Check, Sticker, Trash2 } from '@/ui/icons/icons.tsx'
import { DateTimePicker } from '@/ui/pickers/index.tsx'
import type { DiaryState } from '../store/diaryStore.ts'
import type { DiaryEntryView } from '../diaryEntry.ts'
import { entryTypeOf } from '../diaryWords.ts'
import styles from './EntryEditor.module.css'

type EntryHeadProps = {
  readonly entry: DiaryEntryView
  readonly status: DiaryState['status']
  readonly isProtected: boolean
  readonly stickersRef: RefObject<HTMLButtonElement | null>
  readonly onDate: (day: string) => void
  readonly onStickers: () => void
  readonly onDelete: () => void
}

export function EntryHead({ entry, status, isProtected, stickersRef, ...on }: EntryHeadProps) {
  const { emoji, label } = entryTypeOf(entry.entry_type)
  return (
    <header className={`row ${styles.head}`}>
      <DateTimePicker
        mode="date"
        size="sm"
        ariaLabel="Entry date"
        value={entry.entry_date}
        latest={dayKey()}
        onChange={on.onDate}
      />
      <span className={`inline hint ${styles.type}`}>
        <EmojiIcon e={emoji} size={15} /> {label}
      </span>
      <span
        className={`inline hint ${styles.status}`}
        role="status"
        data-failed={status === 'failed' || undefined}
      >
        {status === 'saved' ? (
          <>
            <Check size={14} /> {isProtected ? 'Saved, encrypted' : 'Saved'}
          </>
        ) : status === 'failed' ? (
          'Not saved yet'
        ) : (
          'Saving…'
        )}
      </span>
      <IconButton ref={stickersRef} icon={Sticker} label="Stickers" onClick={on.onStickers} />
      <IconButton icon={Trash2} label="Delete entry" onClick={on.onDelete} />
    </header>
  )
}
