import { format } from 'date-fns'
import { memo, useMemo, useState, type MouseEvent } from 'react'
import { countLabel } from '@/dates/dates.ts'
import { minutesText } from '@/history/insights.ts'
import { activityLevel, monthMarks, type YearDay } from '@/history/year.ts'
import { Section } from '@/ui/controls/Card.tsx'
import type { ItemColor } from '@/ui/theme/itemColors.ts'
import styles from './YearRibbon.module.css'

type Row = {
  readonly key: 'focus' | 'tasks' | 'habits' | 'diary'
  readonly label: string
  readonly hue: ItemColor
}
const rows: readonly Row[] = [
  { key: 'focus', label: 'Focus', hue: 'amber' },
  { key: 'tasks', label: 'Tasks', hue: 'blue' },
  { key: 'habits', label: 'Habits', hue: 'green' },
  { key: 'diary', label: 'Diary', hue: 'rose' },
]

const pitch = 3.6
const cell = { width: 2.7, height: 10, gap: 3 }
const plotHeight = rows.length * cell.height + (rows.length - 1) * cell.gap
const opacities = [undefined, 0.32, 0.55, 0.8, 1]

const cellPath = (index: number, row: number): string =>
  `M${(index * pitch + 1).toFixed(1)} ${row * (cell.height + cell.gap)}h${(cell.width - 2).toFixed(1)}a1 1 0 0 1 1 1v${cell.height - 2}a1 1 0 0 1-1 1h-${(cell.width - 2).toFixed(1)}a1 1 0 0 1-1-1v-${cell.height - 2}a1 1 0 0 1 1-1z`

/** All cells of one row and shade are one shape: a year would be 1460 elements. */
const Cells = memo(function Cells({ days }: { readonly days: readonly YearDay[] }) {
  return rows.map(({ key, hue }, row) => {
    const paths = ['', '', '', '', '']
    for (const [index, day] of days.entries()) paths[activityLevel(key, day[key])] += cellPath(index, row)
    return (
      <g key={key} data-hue={hue}>
        {paths.map((path, level) => (
          <path
            key={level}
            d={path}
            className={styles.cell}
            data-empty={level === 0 || undefined}
            opacity={opacities[level]}
          />
        ))}
      </g>
    )
  })
})

function summaryOf({ focus, tasks, habits, diary }: YearDay): string {
  const parts = [
    focus > 0 && `${minutesText(focus)} focused`,
    tasks > 0 && countLabel(tasks, 'task'),
    habits > 0 && countLabel(habits, 'habit check-in'),
    diary > 0 && 'wrote in the Diary',
  ]
  return parts.filter(Boolean).join(', ') || 'Nothing tracked'
}

type YearRibbonProps = { readonly days: readonly YearDay[]; readonly onOpenDay: (dayKey: string) => void }

/** The last year, a column a day. */
export function YearRibbon({ days, onOpenDay }: YearRibbonProps) {
  const [pointedAt, setPointedAt] = useState<number | null>(null)
  const active = useMemo(() => days.filter((day) => day.active).length, [days])
  const marks = useMemo(() => monthMarks(days), [days])
  const width = Math.max(1, days.length) * pitch
  const index = pointedAt === null ? -1 : Math.min(days.length - 1, Math.floor(pointedAt * days.length))
  const day = days[index]

  const onMove = ({ clientX, currentTarget }: MouseEvent) => {
    const { left, width: shown } = currentTarget.getBoundingClientRect()
    setPointedAt(Math.min(1, Math.max(0, (clientX - left) / (shown || 1))))
  }
  const pointAt = (place: number) => setPointedAt((place + 0.5) / days.length)
  const note =
    active > 0
      ? `${countLabel(active, 'active day')} in the last 12 months`
      : 'It fills in as you use Pellmora.'

  return (
    <Section title="Your year" description={days.length > 0 ? note : '\u00a0'}>
      <div className={styles.ribbon}>
        <div className={`caption ${styles.labels}`} aria-hidden>
          {rows.map(({ key, label }) => (
            <span key={key}>{label}</span>
          ))}
        </div>
        <div className={`caption ${styles.months}`} aria-hidden>
          {marks.map(({ label, index: at }) => (
            <span
              key={at}
              style={at / days.length > 0.96 ? { right: 0 } : { left: `${(at / days.length) * 100}%` }}
            >
              {label}
            </span>
          ))}
        </div>
        <div
          className={styles.plot}
          onMouseMove={onMove}
          onMouseLeave={() => setPointedAt(null)}
          onClick={() => day && onOpenDay(day.key)}
        >
          <svg
            role="img"
            aria-label={`${countLabel(active, 'active day')} in the last year. Focus, tasks, habits and diary shown as four rows.`}
            viewBox={`0 0 ${width} ${plotHeight}`}
            preserveAspectRatio="none"
          >
            {day && (
              <rect className={styles.band} x={index * pitch - 0.45} width={pitch} height={plotHeight} />
            )}
            <Cells days={days} />
          </svg>
          {days.length > 0 && (
            <input
              type="range"
              className={styles.days}
              aria-label="Day to open"
              aria-valuetext={day && `${format(day.date, 'd MMMM yyyy')}: ${summaryOf(day)}`}
              max={days.length - 1}
              value={day ? index : days.length - 1}
              onChange={(event) => pointAt(event.target.valueAsNumber)}
              onFocus={(event) => pointAt(event.target.valueAsNumber)}
              onBlur={() => setPointedAt(null)}
              onKeyDown={(event) => event.key === 'Enter' && day && onOpenDay(day.key)}
            />
          )}
          {day && pointedAt !== null && (
            <div className={styles.tip} style={{ left: `${Math.min(86, Math.max(14, pointedAt * 100))}%` }}>
              <strong>{format(day.date, 'EEE, d MMM yyyy')}</strong>
              <span>{summaryOf(day)}</span>
              <span className="caption">Click to open this day</span>
            </div>
          )}
        </div>
        <p className={`caption wrap ${styles.legend}`}>
          {rows.map(({ key, label, hue }) => (
            <span key={key} data-hue={hue}>
              {label}
            </span>
          ))}
          <span className={styles.darker}>Stronger colour means more that day.</span>
        </p>
      </div>
    </Section>
  )
}
