import { format } from 'date-fns'
import { dayKey } from '@/dates/dates.ts'
import { leadIntoText } from '@/notes/editor/leadIntoText.ts'
import { whenLeft } from '@/ui/page/whenLeft.ts'
import { dayOfEntry, type DiaryEntryView } from '../diaryEntry.ts'
import { diaryStore } from '../store/diaryStore.ts'
import { bodyOfText } from './CheckInBox.tsx'
import styles from './EntryEditor.module.css'

function placeholderOf(entry: DiaryEntryView): string {
  if (entry.entry_type === 'checkin') return 'Quick check-in'
  const day = dayOfEntry(entry)
  const name = format(day, entry.entry_date === dayKey() ? 'EEEE' : 'EEEE, MMM d')
  return `${name} · give it a title (optional)`
}

/** As many whole words as a title holds. */
const longestTitle = /^.{1,120}(?=\s|$)|^.{120}/u

/**
 * Somebody may begin their story here: what a title does not hold goes into the text as soon as they turn to it. The writing
 * goes on in the line below.
 */
function moveSurplus(typed: string): void {
  const title = longestTitle.exec(typed)?.[0] ?? ''
  const surplus = typed.slice(title.length).trim()
  if (!surplus) return
  diaryStore.patchEntry({ title })
  diaryStore.changeBody((content) => bodyOfText(surplus) + (content || '<p></p>'))
}

export function EntryTitle({ entry }: { readonly entry: DiaryEntryView }) {
  return (
    <input
      className={styles.title}
      aria-label="Title"
      autoComplete="off"
      placeholder={placeholderOf(entry)}
      value={entry.title}
      onChange={({ target }) => diaryStore.patchEntry({ title: target.value })}
      onKeyDown={leadIntoText}
      onBlur={whenLeft(({ target }) => moveSurplus(target.value))}
    />
  )
}
