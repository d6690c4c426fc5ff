import { addMonths, format, isSameMonth } from 'date-fns'
import { useMemo, type CSSProperties } from 'react'
import { countLabel, dayKey } from '@/dates/dates.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { ChevronLeft, ChevronRight } from '@/ui/icons/icons.tsx'
import type { DiaryEntryView } from '../diaryEntry.ts'
import { moodFor } from '../diaryWords.ts'
import { moodByDay } from '../insights/insights.ts'
import styles from './MonthCalendar.module.css'
import { daysAround } from './timeline.ts'

type MonthCalendarProps = {
  readonly month: Date
  readonly onMonth: (month: Date) => void
  readonly entries: readonly DiaryEntryView[]
  readonly today: string
  /** Of the open entry. */
  readonly openDay: string | undefined
  readonly onDay: (day: string) => void
}

export function MonthCalendar({ month, onMonth, entries, today, openDay, onDay }: MonthCalendarProps) {
  const moods = useMemo(() => moodByDay(entries), [entries])
  const counts = useMemo(() => {
    const found = new Map<string, number>()
    for (const { entry_date } of entries) found.set(entry_date, (found.get(entry_date) ?? 0) + 1)
    return found
  }, [entries])

  return (
    <section className={styles.calendar}>
      <header>
        <h2>{format(month, 'MMMM yyyy')}</h2>
        <IconButton
          size="sm"
          icon={ChevronLeft}
          label="Previous month"
          onClick={() => onMonth(addMonths(month, -1))}
        />
        <IconButton
          size="sm"
          icon={ChevronRight}
          label="Next month"
          onClick={() => onMonth(addMonths(month, 1))}
        />
      </header>
      <div className={styles.grid}>
        {['M', 'T', 'W', 'T', 'F', 'S', 'S'].map((letter, index) => (
          <span key={index}>{letter}</span>
        ))}
        {daysAround(month).map((day) => {
          const key = dayKey(day)
          const count = counts.get(key) ?? 0
          const mood = moodFor(moods.get(key))
          const entriesOfDay = count > 0 ? countLabel(count, 'entry', 'entries') : 'Write about this day'
          const words = mood ? `${entriesOfDay} · ${mood.label}` : entriesOfDay
          return (
            <button
              key={key}
              type="button"
              title={words}
              aria-label={`${format(day, 'EEEE, d MMMM yyyy')}: ${words}`}
              aria-current={key === today ? 'date' : undefined}
              aria-pressed={key === openDay}
              disabled={key > today}
              data-outside={!isSameMonth(day, month) || undefined}
              data-written={count > 0 || undefined}
              data-mood={mood && ''}
              style={{ '--mood': mood?.color } as CSSProperties}
              onClick={() => onDay(key)}
            >
              {format(day, 'd')}
            </button>
          )
        })}
      </div>
    </section>
  )
}
