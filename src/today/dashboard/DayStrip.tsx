import { useMemo, type CSSProperties } from 'react'
import { layoutOverlaps } from '@/calendar/timeGrid/overlap.ts'
import { calendarClockOptions, countLabel, formatClockTime } from '@/dates/dates.ts'
import { Calendar, Clock } from '@/ui/icons/icons.tsx'
import { freeMinutesTotal, minutesLabel, type DayTimeline, type TimelineItem } from '../dayCycle.ts'
import { LinkAway } from '../LinkAway.tsx'
import styles from './DayStrip.module.css'
import type { Day } from './useDay.ts'

/** Narrower ones have no room for words. */
const wordsFrom = { free: 9, item: 7 }
const worthNaming = 30

function dayInWords(timeline: DayTimeline): string {
  const free = freeMinutesTotal(timeline)
  const ahead = timeline.items.filter(({ kind, past }) => kind === 'event' && !past).length
  return [
    free >= worthNaming ? `${minutesLabel(free)} free for focus` : 'No long free stretch left',
    ahead > 0 ? `${countLabel(ahead, 'event')} ahead` : 'no more events',
  ].join(', ')
}

/** "9a", "12p", or "09". */
function hourLabel(minutes: number): string {
  const hour = (minutes / 60) % 24
  if (!calendarClockOptions.hour12) return String(hour).padStart(2, '0')
  return `${hour % 12 || 12}${hour < 12 ? 'a' : 'p'}`
}

const placeOf = ({ left, width }: { readonly left: number; readonly width: number }): CSSProperties => ({
  left: `${left}%`,
  width: `${Math.min(width, 100 - left)}%`,
})

const spanText = ({ title, kind, start, end }: TimelineItem): string =>
  `${kind === 'session' ? 'Focused: ' : ''}${title}, ${formatClockTime(start)} to ${formatClockTime(end)}`

type DayStripProps = Pick<Day, 'now' | 'today' | 'timeline' | 'occurrences' | 'dueToday'> & {
  readonly onFocus: () => void
}

/** Today's hours on one line: what fills them, what is free, and where now is. */
export function DayStrip({ now, today, timeline, occurrences, dueToday, onFocus }: DayStripProps) {
  const { hours, items, free, nowPct } = timeline
  const sessions = items.filter(({ kind }) => kind === 'session')
  /** What overlaps stands one above the other. */
  const blocks = useMemo(() => layoutOverlaps(items.filter(({ kind }) => kind !== 'session')), [items])
  return (
    <div className={styles.strip}>
      <div className={`row ${styles.caption}`}>
        <p>
          Your day: <b>{dayInWords(timeline)}.</b>
        </p>
        <ul className={styles.legend}>
          <li data-sign="event">Events</li>
          <li data-sign="task">Planned tasks</li>
          <li data-sign="session">Focused</li>
          <li data-sign="free">Free</li>
        </ul>
        <LinkAway to={`/calendar?day=${today}`}>Calendar</LinkAway>
      </div>
      <div className={styles.track}>
        {hours.map(({ m, left }) => (
          <span key={m} className={styles.tick} style={{ left: `${left}%` }} />
        ))}
        {free.map((stretch) => {
          const [from, to] = [formatClockTime(stretch.start), formatClockTime(stretch.end)]
          const length = minutesLabel(stretch.minutes)
          return (
            <button
              key={from}
              type="button"
              className={`caption ${styles.free}`}
              style={placeOf(stretch)}
              title={`Free ${from} to ${to}. Click to focus.`}
              aria-label={`Free from ${from} to ${to}, ${length}. Start a focus session.`}
              data-words={stretch.width > wordsFrom.free ? `${length} free` : ''}
              onClick={onFocus}
            />
          )
        })}
        {blocks.map((item) => (
          <span
            key={item.id}
            className={styles.item}
            data-kind={item.kind}
            data-hue={item.kind === 'event' ? item.color || 'violet' : 'slate'}
            data-past={item.past || undefined}
            style={{
              ...placeOf(item),
              top: `${(item.col / item.cols) * 100}%`,
              height: `${100 / item.cols}%`,
            }}
            title={spanText(item)}
          >
            {item.width > wordsFrom.item && item.cols < 3 && <span className="truncate">{item.title}</span>}
          </span>
        ))}
        {sessions.map((session) => (
          <span
            key={session.id}
            className={styles.session}
            style={placeOf(session)}
            title={spanText(session)}
          />
        ))}
        {nowPct !== null && (
          <span
            role="img"
            aria-label={`Now, ${formatClockTime(now)}`}
            className={styles.now}
            style={{ left: `${nowPct}%` }}
          />
        )}
      </div>
      <div className={`caption ${styles.hours}`} aria-hidden="true">
        {hours.map(({ m, left }) => (
          <span key={m} style={{ left: `${left}%` }}>
            {hourLabel(m)}
          </span>
        ))}
      </div>
      <DayChips allDay={occurrences.filter((event) => event.allDay)} dueToday={dueToday} />
    </div>
  )
}

const mostChips = 4

/** What belongs to the day but to no hour. */
function DayChips({
  allDay,
  dueToday,
}: Pick<DayStripProps, 'dueToday'> & { readonly allDay: Day['occurrences'] }) {
  const chips = [
    ...allDay.map(({ occKey, title, color }) => ({
      key: occKey,
      icon: Calendar,
      text: title,
      hue: color || 'violet',
    })),
    ...dueToday.map(({ id, title }) => ({
      key: id,
      icon: Clock,
      text: `Due today: ${title}`,
      hue: 'slate',
    })),
  ]
  if (chips.length === 0) return null
  const others = chips.slice(mostChips)
  return (
    <ul className={`row caption ${styles.chips}`}>
      {chips.slice(0, mostChips).map(({ key, icon: Icon, text, hue }) => (
        <li key={key} className={`inline ${styles.chip}`} data-hue={hue} title={text}>
          <Icon size={13} />
          <span className="truncate">{text}</span>
        </li>
      ))}
      {others.length > 0 && (
        <li title={others.map(({ text }) => text).join('\n')}>and {others.length} more</li>
      )}
    </ul>
  )
}
