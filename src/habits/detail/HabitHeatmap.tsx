import { format } from 'date-fns'
import { useMemo, useState, type KeyboardEvent } from 'react'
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

const canFix = ({ state }: HeatmapCell) => fixDayCycle[state] !== undefined
const daysMoved: Readonly<Record<string, number>> = {
  ArrowUp: -1,
  ArrowDown: 1,
  ArrowLeft: -7,
  ArrowRight: 7,
}

type DayProps = Pick<HeatmapProps, 'onFix'> & {
  readonly cell: HeatmapCell
  readonly isTabStop: boolean
  readonly onFocus: (key: string) => void
}

function Day({ cell, isTabStop, onFocus, onFix }: DayProps) {
  const { state, date } = cell
  const label = heatmapStateLabels[state]
  const next = fixDayCycle[state]
  return (
    <button
      type="button"
      data-every-press
      data-state={state}
      data-day={cell.key}
      disabled={next === undefined}
      tabIndex={isTabStop ? 0 : -1}
      onFocus={() => onFocus(cell.key)}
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

/** A year at a glance, a column for each week. A click on a day corrects it; the arrows lead from day to day. */
export function HabitHeatmap({ habit, onFix }: HeatmapProps) {
  const columns = useMemo(() => habitHeatmap(habit, weeks), [habit])
  const [lastFocused, setLastFocused] = useState('')
  const days = columns.flat().filter(canFix)
  const tabStop = (days.find(({ key }) => key === lastFocused) ?? days.at(-1))?.key

  const onKeyDown = (event: KeyboardEvent) => {
    const step = daysMoved[event.key]
    if (!step || event.ctrlKey || event.altKey || event.metaKey) return
    event.preventDefault()
    const next = days[days.findIndex(({ key }) => key === tabStop) + step]
    if (next) event.currentTarget.querySelector<HTMLElement>(`[data-day="${next.key}"]`)?.focus()
  }

  return (
    <div className={styles.heatmap}>
      <div className={`caption ${styles.rows}`} aria-hidden>
        <span />
        {rowNames.map((name, index) => (
          <span key={index}>{name}</span>
        ))}
      </div>
      <div className={styles.weeks} role="group" aria-label="Days" onKeyDown={onKeyDown}>
        {columns.map((days, index) => {
          const monday = days[0]!.date
          const isNewMonth = columns[index - 1]?.[0]!.date.getMonth() !== monday.getMonth()
          // The year may begin in the last days of a month, right before the next one's name.
          const isCrowded = index === 0 && columns[2]?.[0]!.date.getMonth() !== monday.getMonth()
          return (
            <div key={days[0]!.key} className={styles.week}>
              <span className={`caption ${styles.month}`} data-crowded={isCrowded || undefined}>
                {isNewMonth && format(monday, 'MMM')}
              </span>
              {days.map((cell) => (
                <Day
                  key={cell.key}
                  cell={cell}
                  isTabStop={cell.key === tabStop}
                  onFocus={setLastFocused}
                  onFix={onFix}
                />
              ))}
            </div>
          )
        })}
      </div>
      <ul className={`caption ${styles.legend}`}>
        {(['done', 'more', 'skip', 'miss'] as const).map((state) => (
          <li key={state} className="row">
            <span data-state={state} /> {heatmapStateLabels[state]}
          </li>
        ))}
      </ul>
    </div>
  )
}
