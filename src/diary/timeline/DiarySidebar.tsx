import { memo, useDeferredValue, useMemo, useState } from 'react'
import { countLabel, dayOfKey } from '@/dates/dates.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { Search, X } from '@/ui/icons/icons.tsx'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { useMoreOnScroll } from '@/ui/page/useMoreOnScroll.ts'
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

const drawnAtOnce = 20

type DiarySidebarProps = {
  readonly entries: readonly DiaryEntryView[]
  readonly today: string
  readonly openId: string | undefined
  readonly openDay: string | undefined
  readonly month: Date
  readonly onMonth: (month: Date) => void
  readonly onStart: (type: DiaryEntryType) => void
  readonly onOpen: (id: string, toWrite: boolean) => void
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

/** Not drawn again while somebody types in the entry. */
export const DiarySidebar = memo(function DiarySidebar({
  entries,
  today,
  openId,
  openDay,
  month,
  onMonth,
  onStart,
  onOpen,
  onDay,
}: DiarySidebarProps) {
  const [text, setText] = useState('')
  const [mood, setMood] = useState(0)
  const wanted = useDeferredValue(text)
  const found = useMemo(
    () => entries.filter((entry) => matchesFilter(entry, { text: wanted, mood })),
    [entries, wanted, mood],
  )
  const { count, end } = useMoreOnScroll(found.length, drawnAtOnce)
  const months = byMonth(found.slice(0, count))
  const written = daysWrittenThisMonth(entries, dayOfKey(today)!)

  return (
    <aside className={`column ${styles.sidebar}`}>
      <PageHeader title="Diary">
        <NewEntryButton onStart={onStart} />
      </PageHeader>
      <p className={styles.written}>{countLabel(written, 'day')} written this month</p>
      <MonthCalendar
        month={month}
        onMonth={onMonth}
        entries={entries}
        today={today}
        openDay={openDay}
        onDay={onDay}
      />
      <div className={styles.search}>
        <TextInput
          type="search"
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
            <h2 className={`caption ${itemStyles.month}`}>{label}</h2>
            {listed.map((entry) => (
              <TimelineItem key={entry.id} entry={entry} isOpen={entry.id === openId} onOpen={onOpen} />
            ))}
          </section>
        ))}
        <div ref={end} />
        {months.length === 0 && (
          <p className={`hint ${itemStyles.none}`}>
            {entries.length > 0 ? 'No entries match.' : 'Your entries will collect here, one day at a time.'}
          </p>
        )}
      </div>
    </aside>
  )
})
