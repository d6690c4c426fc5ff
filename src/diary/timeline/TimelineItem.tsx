import { format } from 'date-fns'
import { memo, type CSSProperties } from 'react'
import { countLabel } from '@/dates/dates.ts'
import { leadsFromRow } from '@/notes/editor/leadIntoText.ts'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Lock } from '@/ui/icons/icons.tsx'
import { dayOfEntry, type DiaryEntryView } from '../diaryEntry.ts'
import { entryTypeOf, moodFor } from '../diaryWords.ts'
import { MoodFace } from '../MoodFace.tsx'
import { titleOf } from './timeline.ts'
import styles from './Timeline.module.css'

function Meta({ entry }: { readonly entry: DiaryEntryView }) {
  if (entry.locked)
    return (
      <>
        <Lock size={12} /> {entry.broken ? 'Locked with another PIN' : 'Locked on another device'}
      </>
    )
  const words = [...entry.emotions.slice(0, 2), ...entry.tags.slice(0, 2).map((tag) => `#${tag}`)]
  return (
    <>
      <EmojiIcon e={entryTypeOf(entry.entry_type).emoji} size={12} />{' '}
      {words.join(' · ') || countLabel(entry.word_count, 'word')}
    </>
  )
}

type TimelineItemProps = {
  readonly entry: DiaryEntryView
  readonly isOpen: boolean
  readonly onOpen: (id: string, toWrite: boolean) => void
}

export const TimelineItem = memo(function TimelineItem({ entry, isOpen, onOpen }: TimelineItemProps) {
  const day = dayOfEntry(entry)
  return (
    <button
      type="button"
      className={`row pressable ${styles.item}`}
      aria-current={isOpen || undefined}
      style={{ '--mood': moodFor(entry.mood_score)?.color } as CSSProperties}
      onClick={(event) => onOpen(entry.id, leadsFromRow(event))}
    >
      <time dateTime={entry.entry_date}>
        <b>{format(day, 'd')}</b>
        {format(day, 'EEE')}
      </time>
      <span className={`grow ${styles.words}`}>
        <span className={`truncate name ${styles.title}`}>{titleOf(entry)}</span>
        <span className={`truncate caption ${styles.meta}`}>
          <Meta entry={entry} />
        </span>
      </span>
      {entry.mood_score && <MoodFace score={entry.mood_score} size={18} />}
    </button>
  )
})
