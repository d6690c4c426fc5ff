import { addDays, addMonths, format, isSameDay, isSameMonth } from 'date-fns'
import { type KeyboardEvent, useEffect, useRef } from 'react'
import { dayKey, startOfCalendarWeek } from '@/dates/dates.ts'
import { IconButton } from '../controls/Button.tsx'
import { ChevronLeft, ChevronRight } from '../icons/icons.tsx'
import styles from './DayGrid.module.css'
import { type DayRange, daysOfMonthGrid, isInRange } from './pickerValue.ts'

type DayGridProps = {
  /** The day that Tab reaches; its month is on view. */
  readonly shown: Date
  readonly range: DayRange
  readonly onShow: (day: Date) => void
  readonly isSelected: (day: Date) => boolean
  readonly onPick: (day: Date) => void
}

const moves: Readonly<Record<string, (day: Date) => Date>> = {
  ArrowLeft: (day) => addDays(day, -1),
  ArrowRight: (day) => addDays(day, 1),
  ArrowUp: (day) => addDays(day, -7),
  ArrowDown: (day) => addDays(day, 7),
  PageUp: (day) => addMonths(day, -1),
  PageDown: (day) => addMonths(day, 1),
  Home: startOfCalendarWeek,
  End: (day) => addDays(startOfCalendarWeek(day), 6),
}

export function DayGrid({ shown, range, onShow, isSelected, onPick }: DayGridProps) {
  const grid = useRef<HTMLDivElement>(null)
  const followWithFocus = useRef(false)
  const days = daysOfMonthGrid(shown)
  const today = dayKey()

  useEffect(() => {
    if (!followWithFocus.current) return
    followWithFocus.current = false
    grid.current?.querySelector<HTMLElement>('[tabindex="0"]')?.focus()
  }, [shown])

  const onKeyDown = (event: KeyboardEvent) => {
    const move = moves[event.key]
    if (!move || event.ctrlKey || event.altKey || event.metaKey) return
    event.preventDefault()
    followWithFocus.current = true
    onShow(move(shown))
  }

  const dayButton = (day: Date) => (
    <button
      key={dayKey(day)}
      type="button"
      className={`centred ${styles.day}`}
      data-day={dayKey(day)}
      data-past={dayKey(day) < today || undefined}
      data-outside={!isSameMonth(day, shown) || undefined}
      aria-label={format(day, 'EEEE, d MMMM yyyy')}
      aria-pressed={isSelected(day)}
      aria-current={dayKey(day) === today ? 'date' : undefined}
      tabIndex={isSameDay(day, shown) ? 0 : -1}
      // The arrow keys pass it, so it keeps the focus.
      aria-disabled={!isInRange(day, range) || undefined}
      onClick={() => isInRange(day, range) && onPick(day)}
    >
      {day.getDate()}
    </button>
  )

  return (
    <div className={styles.month}>
      <div className={`row ${styles.header}`}>
        <span className={styles.name} aria-live="polite">
          {format(shown, 'MMMM yyyy')}
        </span>
        <IconButton
          size="sm"
          label="Previous month"
          icon={ChevronLeft}
          tooltip={false}
          onClick={() => onShow(addMonths(shown, -1))}
        />
        <IconButton
          size="sm"
          label="Next month"
          icon={ChevronRight}
          tooltip={false}
          onClick={() => onShow(addMonths(shown, 1))}
        />
      </div>
      <div className={`caption ${styles.weekdays}`} aria-hidden="true">
        {days.slice(0, 7).map((day) => (
          <span key={day.getDay()}>{format(day, 'EEEEEE')}</span>
        ))}
      </div>
      <div ref={grid} role="group" aria-label="Days" className={styles.days} onKeyDown={onKeyDown}>
        {days.map(dayButton)}
      </div>
    </div>
  )
}
