/*
 * Lays out whole weeks as an ARIA grid of day cells, with a legend below and a popover for items
 * that do not fit. Each cell gets its share of the day maps, looked up by day key, so the grid
 * computes no items itself. One cell at a time is the tab stop, and arrow keys move the focus
 * between cells through the DOM. Cells report back the focused day and the overflow to open, the
 * only state kept here.
 */
import { format, isSameMonth } from 'date-fns'
import { useRef, useState, type KeyboardEvent } from 'react'
import { calendarWeekOptions, dayKey } from '@/dates/dates.ts'
import { SproutIcon } from '@/habits/SproutIcon.tsx'
import { useMediaQuery } from '@/ui/page/useMediaQuery.ts'
import { CalendarItemKindIcon } from '../itemCard/CalendarItemKindIcon.tsx'
import styles from './CalendarMonthGrid.module.css'
import type { CalendarDayMaps } from '../days/dayModel.ts'
import { MonthCell, type MonthHandlers } from './MonthCell.tsx'
import { OverflowListPopover, useOverflowList } from '../itemCard/OverflowListPopover.tsx'

type CalendarMonthGridProps = MonthHandlers &
  Pick<
    CalendarDayMaps,
    'timedByDay' | 'allDayByDay' | 'loadByDay' | 'holidaysByDay' | 'freshByDay' | 'restByDay'
  > & {
    /** Whole weeks. */
    readonly days: readonly Date[]
    /**
     * Any date in the month on show; days of other months are marked as outside.
     */
    readonly anchor: Date
    readonly now: Date
  }

const weekdays = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun']
/**
 * The slice drops the Sunday at the end, which now stands in front.
 */
const sundayFirst = ['Sun', ...weekdays.slice(0, 6)]

/** Days from one cell to the next, by key. */
const cellSteps: Readonly<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -7,
  ArrowDown: 7,
}

export function CalendarMonthGrid({ days, anchor, now, ...props }: CalendarMonthGridProps) {
  const { overflow, openOverflow, closeOverflow } = useOverflowList()
  const todayKey = dayKey(now)
  const isWide = useMediaQuery('(min-width: 1600px)')
  const grid = useRef<HTMLDivElement>(null)
  // May name a day that is no longer on show after the month has turned, so it is checked against
  // `keys` before use.
  const [focusedKey, setFocusedKey] = useState('')
  const keys = days.map((day) => dayKey(day))
  // The focused day if it is on show, else today, else the first day of the anchor's month.
  // Exactly one match is used, so Tab enters the grid once instead of stopping at each day.
  const tabStop =
    [focusedKey, todayKey].find((key) => keys.includes(key)) ??
    keys.find((_, index) => isSameMonth(days[index]!, anchor))

  const onKeyDown = (event: KeyboardEvent) => {
    // Undefined for other keys, which then pass through untouched.
    const step = cellSteps[event.key]
    // The event may come from a button deep inside a cell, so the day is read from the nearest
    // element that carries one.
    const cell = (event.target as Element).closest<HTMLElement>('[data-day]')
    if (!step || !cell || event.ctrlKey || event.altKey || event.metaKey) return
    // In a grid of 35 days, ArrowUp from index 3 gives -4 and ArrowRight from 34 gives 35. Neither
    // exists, so `next` is undefined.
    const next = keys[keys.indexOf(cell.dataset.day!) + step]
    // Past the ends the key belongs to the page, which turns to another month.
    if (!next) return
    // Called only once a target is known; this stops the arrow key from scrolling as well.
    event.preventDefault()
    // Focuses the first button in the target cell, so each cell needs one to be reachable by arrow
    // keys.
    grid.current?.querySelector<HTMLElement>(`[data-day="${next}"] button`)?.focus()
  }
  // Relies on a length divisible by seven: 35 days make 5 rows, 42 make 6. Days beyond the last
  // whole week would not be drawn.
  const weeks = Array.from({ length: days.length / 7 }, (_, week) => days.slice(week * 7, week * 7 + 7))
  return (
    <div className={styles.frame}>
      <div className={styles.scroller}>
        <div
          ref={grid}
          role="grid"
          aria-label={format(anchor, 'MMMM yyyy')}
          className={styles.grid}
          onKeyDown={onKeyDown}
        >
          <div role="row" className={styles.weekdays}>
            {(calendarWeekOptions.weekStartsOn === 0 ? sundayFirst : weekdays).map((name) => (
              <span key={name} role="columnheader" className="caption">
                {name}
              </span>
            ))}
          </div>
          {weeks.map((week) => (
            <div key={week[0]!.getTime()} role="row" className={styles.week}>
              {week.map((day) => {
                // Serves as React key, as index into the maps, and for telling past days by
                // comparing text with today's key.
                const key = dayKey(day)
                return (
                  <MonthCell
                    key={key}
                    day={day}
                    isTabStop={key === tabStop}
                    isWide={isWide}
                    isOutside={!isSameMonth(day, anchor)}
                    isToday={key === todayKey}
                    isPast={key < todayKey}
                    isRest={props.restByDay.get(key)?.some((rest) => rest.all_day) ?? false}
                    timed={props.timedByDay.get(key)}
                    allDay={props.allDayByDay.get(key)}
                    load={props.loadByDay.get(key)}
                    holiday={props.holidaysByDay.get(key)}
                    fresh={props.freshByDay.get(key)}
                    onPickDay={props.onPickDay}
                    onItemClick={props.onItemClick}
                    onDropExternal={props.onDropExternal}
                    onOverflow={openOverflow}
                    onFocusDay={setFocusedKey}
                  />
                )
              })}
            </div>
          ))}
        </div>
      </div>
      <div className={`caption wrap ${styles.legend}`} role="group" aria-label="Legend">
        <span className="inline">
          <SproutIcon size={13} /> Habits done / scheduled
        </span>
        <span className="inline" data-hue="coral">
          <CalendarItemKindIcon item={{ kind: 'due' }} size={13} /> Task due
        </span>
        <span className="inline" data-hue="blue">
          <i className={styles.dot} /> Timed event or task
        </span>
        <span className="inline">
          <i className={styles.loadKey} /> Day load
        </span>
      </div>
      {overflow && (
        <OverflowListPopover {...overflow} onItemClick={props.onItemClick} onClose={closeOverflow} />
      )}
    </div>
  )
}
