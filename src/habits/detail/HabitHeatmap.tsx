import { format } from 'date-fns'
import { useMemo } from 'react'
import type { HabitDayState, HabitLogKind, HabitWithStats, HeatmapCell } from '../habit.ts'
import { habitHeatmap } from '../habitInsights.ts'
import styles from './HabitHeatmap.module.css'

const weeks = 52
const rowNames = ['Mon', '', 'Wed', '', 'Fri', '', 'Sun']

export const heatmapStateLabels: Readonly<Partial<Record<HabitDayState, string>>> = {
  done: 'Done',
  more: 'Did more',
  skip: 'Rest day',
  miss: 'Missed',
  off: 'Not scheduled',
}

/** What a click makes of a day; null clears it. */
export const fixDayCycle: Readonly<Partial<Record<HabitDayState, HabitLogKind | null>>> = {
  off: 'done',
  miss: 'done',
  done: 'more',
  more: 'skip',
  skip: null,
}

function Day({ cell, onFix }: { readonly cell: HeatmapCell; readonly onFix: HeatmapProps['onFix'] }) {
  const { state, date } = cell
  const label = heatmapStateLabels[state]
  const next = fixDayCycle[state]
  return (
    <button
      type="button"
      data-state={state}
      disabled={next === undefined}
      title={label && `${format(date, 'EEE, MMM d')}: ${label}`}
      aria-label={`${format(date, 'MMM d')}: ${label ?? 'none'}`}
      onClick={() => next !== undefined && onFix(date, next)}
    />
  )
}

type HeatmapProps = {
  readonly habit: HabitWithStats
  readonly onFix: (date: Date, kind: HabitLogKind | null) => void
}

/** A year at a glance, a column for each week. A click on a day corrects it. */
export function HabitHeatmap({ habit, onFix }: HeatmapProps) {
  const columns = useMemo(() => habitHeatmap(habit, weeks), [habit])
  return (
    <div className={styles.heatmap}>
      <div className={styles.rows} aria-hidden>
        <span />
        {rowNames.map((name, index) => (
          <span key={index}>{name}</span>
        ))}
      </div>
      <div className={styles.weeks}>
        {columns.map((days, index) => {
          const monday = days[0]!.date
          const isNewMonth = columns[index - 1]?.[0]!.date.getMonth() !== monday.getMonth()
          // The year may begin in the last days of a month, right before the next one's name.
          const isCrowded = index === 0 && columns[2]?.[0]!.date.getMonth() !== monday.getMonth()
          return (
            <div key={days[0]!.key} className={styles.week}>
              <span className={styles.month} data-crowded={isCrowded || undefined}>
                {isNewMonth && format(monday, 'MMM')}
              </span>
              {days.map((cell) => (
                <Day key={cell.key} cell={cell} onFix={onFix} />
              ))}
            </div>
          )
        })}
      </div>
      <ul className={styles.legend}>
        {(['done', 'more', 'skip', 'miss'] as const).map((state) => (
          <li key={state}>
            <span data-state={state} /> {heatmapStateLabels[state]}
          </li>
        ))}
      </ul>
    </div>
  )
}
