import { useDeferredValue, useMemo, useState } from 'react'
import { countLabel } from '@/dates/dates.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { TextInput } from '@/ui/controls/Field.tsx'
import { Search, X } from '@/ui/icons/icons.tsx'
import type { DiaryEntryView } from '../diaryEntry.ts'
import { moodScale, type DiaryEntryType } from '../diaryWords.ts'
import { daysWrittenThisMonth } from '../insights/insights.ts'
import { MoodFace } from '../MoodFace.tsx'
import { MonthCalendar } from './MonthCalendar.tsx'
import { NewEntryButton } from './NewEntryButton.tsx'
import { byMonth, matchesFilter } from './timeline.ts'
import { TimelineItem } from './TimelineItem.tsx'
import itemStyles from './Timeline.module.css'
import styles from './DiarySidebar.module.css'

type DiarySidebarProps = {
  readonly entries: readonly DiaryEntryView[]
  readonly open: DiaryEntryView | null
  readonly month: Date
  readonly onMonth: (month: Date) => void
  readonly onStart: (type: DiaryEntryType) => void
  readonly onOpen: (id: string) => void
  readonly onDay: (day: string) => void
}

function MoodFilter({ mood, onMood }: { readonly mood: number; readonly onMood: (mood: number) => void }) {
  return (
    <div role="group" aria-label="Filter by mood" className={styles.moods}>
      {moodScale.map(({ score, label }) => (
        <button
          key={score}
          type="button"
          aria-pressed={score === mood}
          title={`Only ${label} days`}
          aria-label={`Only ${label} days`}
          data-dim={(mood !== 0 && score !== mood) || undefined}
          onClick={() => onMood(score === mood ? 0 : score)}
        >
          <MoodFace score={score} size={22} />
        </button>
      ))}
    </div>
  )
}

export function DiarySidebar({ entries, open, month, onMonth, onStart, onOpen, onDay }: DiarySidebarProps) {
  const [text, setText] = useState('')
  const [mood, setMood] = useState(0)
  const wanted = useDeferredValue(text)
  const months = useMemo(
    () => byMonth(entries.filter((entry) => matchesFilter(entry, { text: wanted, mood }))),
    [entries, wanted, mood],
  )
  const written = daysWrittenThisMonth(entries)

  return (
    <aside className={styles.sidebar}>
      <header>
        <h1>Diary</h1>
        <NewEntryButton onStart={onStart} />
        <p>{countLabel(written, 'day')} written this month</p>
      </header>
      <MonthCalendar
        month={month}
        onMonth={onMonth}
        entries={entries}
        openDay={open?.entry_date}
        onDay={onDay}
      />
      <div className={styles.search}>
        <TextInput
          icon={Search}
          size="sm"
          aria-label="Search diary"
          placeholder="Search words, feelings, #tags"
          value={text}
          onChange={setText}
        />
        {text && <IconButton size="sm" icon={X} label="Clear" onClick={() => setText('')} />}
      </div>
      <MoodFilter mood={mood} onMood={setMood} />
      <div className={styles.timeline}>
        {months.map(({ key, label, entries: listed }) => (
          <section key={key}>
            <h2 className={itemStyles.month}>{label}</h2>
            {listed.map((entry) => (
              <TimelineItem key={entry.id} entry={entry} isOpen={entry.id === open?.id} onOpen={onOpen} />
            ))}
          </section>
        ))}
        {months.length === 0 && (
          <p className={itemStyles.none}>
            {entries.length > 0 ? 'No entries match.' : 'Your entries will collect here, one day at a time.'}
          </p>
        )}
      </div>
    </aside>
  )
}
