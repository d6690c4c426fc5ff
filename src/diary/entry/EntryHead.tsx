import { useState, type RefObject } from 'react'
import { dayKey } from '@/dates/dates.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Check, Sticker, Trash2 } from '@/ui/icons/icons.tsx'
import type { DiaryState } from '../store/diaryStore.ts'
import type { DiaryEntryView } from '../diaryEntry.ts'
import { entryTypeOf } from '../diaryWords.ts'
import styles from './EntryEditor.module.css'

const earliest = '1900-01-01'

type EntryHeadProps = {
  readonly entry: DiaryEntryView
  readonly status: DiaryState['status']
  readonly isProtected: boolean
  readonly stickersRef: RefObject<HTMLButtonElement | null>
  readonly onDate: (day: string) => void
  readonly onStickers: () => void
  readonly onDelete: () => void
}

/** While a year is typed, the field holds other years, such as 0002: only a day that is meant is taken. */
function EntryDate({ day, onDate }: { readonly day: string } & Pick<EntryHeadProps, 'onDate'>) {
  const [typed, setTyped] = useState<string | null>(null)
  const today = dayKey()
  return (
    <input
      type="date"
      aria-label="Entry date"
      autoComplete="off"
      className={styles.date}
      value={typed ?? day}
      min={earliest}
      max={today}
      onChange={({ target: { value } }) => {
        const isMeant = value >= earliest && value <= today
        setTyped(isMeant ? null : value)
        if (isMeant) onDate(value)
      }}
      onBlur={() => setTyped(null)}
    />
  )
}

export function EntryHead({ entry, status, isProtected, stickersRef, ...on }: EntryHeadProps) {
  const { emoji, label } = entryTypeOf(entry.entry_type)
  return (
    <header className={styles.head}>
      <EntryDate day={entry.entry_date} onDate={on.onDate} />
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
