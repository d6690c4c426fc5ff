/*
 * Draws whole weeks as a month grid and lets people pick days, open items and drop things on a
 * day. CalendarMonthGrid looks up what belongs to a day in the maps by its dayKey and hands it to
 * a memoized MonthCell. The cells pass clicks and drops on to the handlers from outside, and tell
 * the grid which day has focus. From that key the grid keeps one day as its tab stop, and the
 * arrow keys move focus from there. Cells with too many items share one overflow popover.
 */
import { format, isSameMonth } from 'date-fns'
import { memo, useMemo, useRef, useState, type DragEvent, type KeyboardEvent } from 'react'
import { calendarWeekOptions, dayKey, formatClockTime } from '@/dates/dates.ts'
import { SproutIcon } from '@/goals/SproutIcon.tsx'
import { Moon, PartyPopper, Sparkles } from '@/ui/icons.tsx'
import { CalendarItemKindIcon } from './CalendarItemKindIcon.tsx'
import styles from './CalendarMonthGrid.module.css'
import type { CalendarDayMaps, CalendarItem, FreshStart } from './dayModel.ts'
import { droppedPayload, hasCalendarPayload, type CalendarDragPayload } from './dragPayload.ts'
import type { DayLoad } from './freeSlot.ts'
import { OverflowListPopover, useOverflowList } from './OverflowListPopover.tsx'
import type { OpenOverflow } from './TimeGridColumn.tsx'
import { isWeekend } from './TimeGridHeader.tsx'

type Handlers = {
  readonly onPickDay: (day: Date) => void
  /**
   * The rect is that of the clicked button, in viewport coordinates.
   */
  readonly onItemClick: (item: CalendarItem, rect: DOMRect) => void
  /**
   * A month cell knows the day but no hour, so it passes fitInDay with every drop.
   */
  readonly onDropExternal: (
    payload: CalendarDragPayload,
    day: Date,
    options: { readonly fitInDay: true },
  ) => void
}

type CalendarMonthGridProps = Handlers &
  Pick<
    CalendarDayMaps,
    'timedByDay' | 'allDayByDay' | 'loadByDay' | 'holidaysByDay' | 'freshByDay' | 'restByDay'
  > & {
    /** Whole weeks. */
    readonly days: readonly Date[]
    /**
     * Names the month shown; days of other months are marked as outside.
     */
    readonly anchor: Date
    /**
     * Decides which cell is today and which are past.
     */
    readonly now: Date
  }

const weekdays = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun']
/**
 * The slice is Mon to Sat, so Sunday moves from the end to the front.
 */
const sundayFirst = ['Sun', ...weekdays.slice(0, 6)]
const shownItems = 3
/**
 * A shared default for days without items. A new array on each render would make the useMemo in
 * MonthCell run again.
 */
const noItems: readonly never[] = []

/** Days from one cell to the next, by key. */
const cellSteps: Readonly<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -7,
  ArrowDown: 7,
}

function MonthItem({
  item,
  tabIndex,
  onItemClick,
}: { readonly item: CalendarItem; readonly tabIndex: number } & Pick<Handlers, 'onItemClick'>) {
  return (
    <button
      type="button"
      tabIndex={tabIndex}
      className={styles.item}
      title={item.tooltip ?? item.title}
      data-kind={item.kind}
      data-hue={item.color || 'blue'}
      data-all-day={item.allDay || undefined}
      data-done={item.done || undefined}
      data-late={item.late || undefined}
      onClick={(event) => {
        // Otherwise the click would bubble up to the cell and pick the day as well.
        event.stopPropagation()
        onItemClick(item, event.currentTarget.getBoundingClientRect())
      }}
    >
      {!item.allDay && (
        <>
          <i className={styles.dot} />
          <span className={styles.time}>{formatClockTime(item.start)}</span>
        </>
      )}
      <span className={styles.icon}>
        <CalendarItemKindIcon item={item} size={12} />
      </span>
      <span className={styles.title}>{item.short ?? item.label ?? item.title}</span>
    </button>
  )
}

function DayMark({
  holiday,
  isRest,
  fresh,
}: {
  readonly holiday: string | undefined
  readonly isRest: boolean
  readonly fresh: FreshStart | undefined
}) {
  // One mark at most: a holiday wins over rest, and rest over a fresh start. With none of them the
  // array is empty, Icon is undefined and nothing is drawn.
  const [Icon, text] = holiday
    ? [PartyPopper, holiday]
    : isRest
      ? [Moon, 'Rest']
      : fresh
        ? [Sparkles, fresh]
        : []
  return Icon ? (
    <span className={styles.mark} title={text}>
      <Icon size={12} aria-hidden /> <span>{text}</span>
    </span>
  ) : null
}

/**
 * The grid renders again whenever focus moves to another day. With memo only the cells that lose
 * or gain the tab stop are drawn then, provided that the days, item arrays and handlers keep their
 * references.
 */
const MonthCell = memo(function MonthCell({
  day,
  isTabStop,
  isOutside,
  isToday,
  isPast,
  isRest,
  timed = noItems,
  allDay = noItems,
  load,
  holiday,
  fresh,
  onPickDay,
  onItemClick,
  onDropExternal,
  onOverflow,
  onFocusDay,
}: Handlers & {
  readonly day: Date
  /** Tab reaches one day of the month and what stands in it; the arrows lead to the others. */
  readonly isTabStop: boolean
  readonly isOutside: boolean
  readonly isToday: boolean
  readonly isPast: boolean
  readonly isRest: boolean
  readonly timed?: readonly CalendarItem[] | undefined
  readonly allDay?: readonly CalendarItem[] | undefined
  /**
   * No bar appears without planned time. A ratio of 1.3 draws a full bar, since the width stops at
   * 100%, and it is over that marks the excess.
   */
  readonly load: DayLoad | undefined
  readonly holiday: string | undefined
  readonly fresh: FreshStart | undefined
  readonly onOverflow: OpenOverflow
  /**
   * Focus events bubble in React, so focus on an item inside the cell counts for its day too.
   */
  readonly onFocusDay: (key: string) => void
}) {
  // Shared by the day button, the items and the overflow button. With -1 the whole cell is out of
  // the Tab order, yet focus() can still reach its buttons.
  const tabIndex = isTabStop ? 0 : -1
  const [isTarget, setTarget] = useState(false)
  // All-day items come first, so the timed ones are cut before them.
  const items = useMemo(() => [...allDay, ...timed], [allDay, timed])
  // Four items are still shown in full. Five show 3 and hide 2, so the button never reads '+1
  // more'.
  const shown = items.length > shownItems + 1 ? items.slice(0, shownItems) : items
  const hidden = items.length - shown.length
  return (
    <div
      role="gridcell"
      className={styles.cell}
      data-day={dayKey(day)}
      data-outside={isOutside || undefined}
      data-today={isToday || undefined}
      data-past={isPast || undefined}
      data-rest={isRest || undefined}
      data-weekend={isWeekend(day) || undefined}
      data-target={isTarget || undefined}
      onFocus={() => onFocusDay(dayKey(day))}
      onClick={() => onPickDay(day)}
      onDragOver={(event: DragEvent) => {
        if (!hasCalendarPayload(event)) return
        // The browser allows a drop only where dragover is cancelled. Drags without a calendar
        // payload have returned above, so this cell does not accept them.
        event.preventDefault()
        event.dataTransfer.dropEffect = 'move'
        setTarget(true)
      }}
      onDragLeave={(event: DragEvent) => {
        // dragleave also arrives when the pointer moves between elements inside the cell, and the
        // highlight must survive that. If relatedTarget is null, contains gives false and the
        // highlight goes.
        if (!event.currentTarget.contains(event.relatedTarget as Node | null)) setTarget(false)
      }}
      onDrop={(event: DragEvent) => {
        if (!hasCalendarPayload(event)) return
        event.preventDefault()
        // No dragleave follows a drop, so the highlight has to be cleared here.
        setTarget(false)
        const payload = droppedPayload(event)
        // The payload can turn out empty even after the check above, and then the drop has no
        // effect.
        if (payload) onDropExternal(payload, day, { fitInDay: true })
      }}
    >
      <div className={styles.top}>
        {/* Stands for the whole cell, which also takes its click. */}
        <button
          type="button"
          tabIndex={tabIndex}
          className={styles.number}
          aria-label={format(day, 'EEEE, MMMM d')}
          aria-current={isToday ? 'date' : undefined}
        >
          {format(day, 'd')}
        </button>
        <DayMark holiday={holiday} isRest={isRest} fresh={fresh} />
      </div>
      {shown.map((item) => (
        <MonthItem key={item.id} item={item} tabIndex={tabIndex} onItemClick={onItemClick} />
      ))}
      {hidden > 0 && (
        <button
          type="button"
          tabIndex={tabIndex}
          className={styles.more}
          onClick={(event) => {
            // Keeps the cell's own click from picking the day while the list opens.
            event.stopPropagation()
            // Hands over all items of the day, the ones already shown included.
            onOverflow(format(day, 'EEE, MMM d'), items, event.currentTarget.getBoundingClientRect())
          }}
        >
          +{hidden} more
        </button>
      )}
      {load && load.planned > 0 && (
        <span
          className={styles.load}
          title="How full this day is (planned time against your working hours)"
          data-over={load.over || undefined}
        >
          <span style={{ width: `${Math.min(100, load.ratio * 100)}%` }} />
        </span>
      )}
    </div>
  )
})

export function CalendarMonthGrid({ days, anchor, now, ...props }: CalendarMonthGridProps) {
  const { overflow, openOverflow, closeOverflow } = useOverflowList()
  const todayKey = dayKey(now)
  const grid = useRef<HTMLDivElement>(null)
  const [focusedKey, setFocusedKey] = useState('')
  const keys = days.map((day) => dayKey(day))
  // The day last focused takes Tab, else today, else the first day of the anchor's month. A
  // focused key that is no longer among the days is passed over, so another month still has a tab
  // stop.
  const tabStop =
    [focusedKey, todayKey].find((key) => keys.includes(key)) ??
    keys.find((_, index) => isSameMonth(days[index]!, anchor))

  const onKeyDown = (event: KeyboardEvent) => {
    const step = cellSteps[event.key]
    // The key may be pressed on any button in a cell, so the day is read from the nearest element
    // that carries one.
    const cell = (event.target as Element).closest<HTMLElement>('[data-day]')
    if (!step || !cell || event.ctrlKey || event.altKey || event.metaKey) return
    // The days are counted in one row: ArrowDown on index 10 leads to 17. ArrowUp on index 4 gives
    // -3, where the array has nothing, and so does a step past the last day.
    const next = keys[keys.indexOf(cell.dataset.day!) + step]
    // Past the ends the key belongs to the page, which turns to another month.
    if (!next) return
    // Stops the browser from scrolling with the arrow key as well.
    event.preventDefault()
    // The first button in a cell is its day number. Focusing it runs the cell's onFocus, which
    // makes that day the new tab stop.
    grid.current?.querySelector<HTMLElement>(`[data-day="${next}"] button`)?.focus()
  }
  // 35 days make 5 rows. The length is cut to a whole number, so days beyond the last full week
  // would not be drawn.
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
              <span key={name} role="columnheader">
                {name}
              </span>
            ))}
          </div>
          {weeks.map((week) => (
            <div key={week[0]!.getTime()} role="row" className={styles.week}>
              {week.map((day) => {
                // Besides lookups, the key serves isPast, which compares strings. That holds only
                // as long as keys sort in the order of their dates.
                const key = dayKey(day)
                return (
                  <MonthCell
                    key={key}
                    day={day}
                    isTabStop={key === tabStop}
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
      <div className={styles.legend} role="group" aria-label="Legend">
        <span data-hue="teal">
          <SproutIcon size={13} /> Habits done / scheduled
        </span>
        <span data-hue="coral">
          <CalendarItemKindIcon item={{ kind: 'due' }} size={13} /> Task due
        </span>
        <span data-hue="blue">
          <i className={styles.dot} /> Timed event or task
        </span>
        <span>
          <i className={styles.loadKey} /> Day load
        </span>
      </div>
      {overflow && (
        <OverflowListPopover {...overflow} onItemClick={props.onItemClick} onClose={closeOverflow} />
      )}
    </div>
  )
}
