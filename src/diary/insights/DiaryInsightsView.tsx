import { format } from 'date-fns'
import { Fragment, type CSSProperties } from 'react'
import { countLabel, dayOfKey, oneLine } from '@/dates/dates.ts'
import { htmlToPlainText } from '@/notes/noteText.ts'
import { useNow } from '@/ui/page/useNow.ts'
import type { DaySignals } from '../dayActivityService.ts'
import { dayOfEntry, type DiaryEntryView } from '../diaryEntry.ts'
import { entryTypeOf, moodFor, moodScale } from '../diaryWords.ts'
import { MoodFace } from '../MoodFace.tsx'
import styles from './DiaryInsightsView.module.css'
import {
  betterDays,
  daysWrittenThisMonth,
  moodLastDays,
  onThisDay,
  weekCompare,
  yearInPixels,
  type YearCell,
} from './insights.ts'
import { MoodTrendChart } from './MoodTrendChart.tsx'

type OpenDay = (day: string, entryId?: string) => void
type DiaryInsightsViewProps = {
  readonly entries: readonly DiaryEntryView[]
  readonly signals: DaySignals
  readonly onOpenDay: OpenDay
}

function PixelDay({ cell, onOpenDay }: { readonly cell: YearCell; readonly onOpenDay: OpenDay }) {
  if (cell.key === null) return <span />
  const { key, written } = cell
  const mood = moodFor(cell.mood)
  const name = format(dayOfKey(key)!, 'EEE, MMM d')
  if (!written) return <span className={styles.pixel} title={name} />
  return (
    <button
      type="button"
      className={styles.pixel}
      data-written={!mood || undefined}
      title={`${name} · ${mood?.label ?? 'written'}`}
      aria-label={`${name}: ${mood?.label ?? 'written'}`}
      style={{ '--mood': mood?.color } as CSSProperties}
      onClick={() => onOpenDay(key)}
    />
  )
}

function weekSentence(entries: readonly DiaryEntryView[], today: Date): string {
  const { now, before } = weekCompare(entries, today)
  if (now === null || before === null) return ''
  const change = now - before
  if (change > 0.25) return 'This week feels a bit lighter than last week.'
  if (change < -0.25) return 'This week feels a bit heavier than last week. Go easy on yourself.'
  return 'This week feels about the same as last week.'
}

const teaserOf = ({ title, content, entry_type }: DiaryEntryView): string =>
  title.trim() || oneLine(htmlToPlainText(content)).slice(0, 90) || entryTypeOf(entry_type).label

export function DiaryInsightsView({ entries, signals, onOpenDay }: DiaryInsightsViewProps) {
  const now = useNow()
  const year = now.getFullYear()
  const points = moodLastDays(entries, 30, now)
  const factors = betterDays(entries, signals)
  const memories = onThisDay(entries, now)
  const sentence = weekSentence(entries, now)
  const written = daysWrittenThisMonth(entries, now)

  return (
    <div className={styles.view}>
      <section className={styles.wide}>
        <header>
          <h2>Year in pixels · {year}</h2>
          <ul className={`caption wrap ${styles.legend}`}>
            {moodScale.map(({ score, label, color }) => (
              <li key={score} style={{ '--mood': color } as CSSProperties}>
                {label}
              </li>
            ))}
          </ul>
        </header>
        <div className={styles.year}>
          {yearInPixels(entries, year).map(({ month, days }) => (
            <Fragment key={month}>
              <span className={`caption ${styles.monthName}`}>{month}</span>
              {days.map((cell, index) => (
                <PixelDay key={index} cell={cell} onOpenDay={onOpenDay} />
              ))}
            </Fragment>
          ))}
        </div>
      </section>

      <section className={styles.wide}>
        <h2>Last 30 days</h2>
        {points.some(({ mood }) => mood !== null) ? (
          <MoodTrendChart points={points} />
        ) : (
          <p>Pick a mood when you write, and your month takes shape here.</p>
        )}
        {sentence && <p>{sentence}</p>}
      </section>

      <section>
        <h2>This month</h2>
        <p className={styles.figure}>{countLabel(written, 'day')} written</p>
        <p>No streaks to break. Every day you write counts on its own.</p>
      </section>

      <section>
        <h2>Your better days often include</h2>
        {factors.length > 0 ? (
          <ul className={styles.factors}>
            {factors.map(({ label, diff, days }) => (
              <li key={label}>
                <b>{label}</b> (on {days} days, mood about {diff.toFixed(1)} points higher)
              </li>
            ))}
          </ul>
        ) : (
          <p>
            After a couple of weeks of entries with a mood and a few tags, patterns show up here. They&apos;re
            hints, not rules.
          </p>
        )}
      </section>

      {memories.length > 0 && (
        <section className={styles.wide}>
          <h2>On this day</h2>
          {memories.map((memory) => (
            <button
              key={memory.id}
              type="button"
              className={`row ${styles.memory}`}
              onClick={() => onOpenDay(memory.entry_date, memory.id)}
            >
              <span>
                {memory.when} · {format(dayOfEntry(memory), 'MMM d, yyyy')}
              </span>
              {memory.mood_score && <MoodFace score={memory.mood_score} size={16} />}
              <b>{teaserOf(memory)}</b>
            </button>
          ))}
        </section>
      )}
    </div>
  )
}
