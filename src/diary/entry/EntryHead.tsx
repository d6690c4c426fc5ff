import type { RefObject } from 'react'
import { dayKey } from '@/dates/dates.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Check, Sticker, Trash2 } from '@/ui/icons/icons.tsx'
import type { DiaryDeskState } from '../desk/diaryDesk.ts'
import type { DiaryEntryView } from '../diaryEntry.ts'
import { entryTypeOf } from '../diaryWords.ts'
import styles from './EntryEditor.module.css'

type EntryHeadProps = {
  readonly entry: DiaryEntryView
  readonly status: DiaryDeskState['status']
  readonly isProtected: boolean
  readonly stickersRef: RefObject<HTMLButtonElement | null>
  readonly onDate: (day: string) => void
  readonly onStickers: () => void
  readonly onDelete: () => void
}

export function EntryHead({ entry, status, isProtected, stickersRef, ...on }: EntryHeadProps) {
  const { emoji, label } = entryTypeOf(entry.entry_type)
  const today = dayKey()
  return (
    <header className={styles.head}>
      <input
        type="date"
        aria-label="Entry date"
        className={styles.date}
        value={entry.entry_date}
        max={today}
        onChange={({ target }) => target.value && target.value <= today && on.onDate(target.value)}
      />
      <span className={styles.type}>
        <EmojiIcon e={emoji} size={15} /> {label}
      </span>
      <span className={styles.status} role="status" data-failed={status === 'failed' || undefined}>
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
