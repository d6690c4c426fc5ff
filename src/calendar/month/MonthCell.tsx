import { format } from 'date-fns'
import { memo, useMemo, useState, type DragEvent } from 'react'
import { dayKey, formatClockTime } from '@/dates/dates.ts'
import { Moon, PartyPopper, Sparkles } from '@/ui/icons/icons.tsx'
import { CalendarItemKindIcon } from '../itemCard/CalendarItemKindIcon.tsx'
import { isWeekend, withoutHabits, type CalendarItem } from '../days/calendarItem.ts'
import type { FreshStart } from '../days/dayModel.ts'
import { acceptsDrag, droppedPayload, type CalendarDragPayload } from '../dragPayload.ts'
import type { DayLoad } from '../days/freeSlot.ts'
import styles from './MonthCell.module.css'
import { HabitsMark } from '../itemCard/HabitsMark.tsx'
import type { OpenOverflow } from '../itemCard/OverflowListPopover.tsx'

export type MonthHandlers = {
  readonly onPickDay: (day: Date) => void
  readonly onItemClick: (item: CalendarItem, rect: DOMRect) => void
  readonly onDropExternal: (
    payload: CalendarDragPayload,
    day: Date,
    options: { readonly fitInDay: true },
  ) => void
}

const shownItems = 3
/** Of a day's free hours: less planned work is nothing to look at from so far. */
const fullEnough = 0.5
const noItems: readonly never[] = []

function MonthItem({
  item,
  tabIndex,
  isWide,
  onItemClick,
}: { readonly item: CalendarItem; readonly tabIndex: number; readonly isWide: boolean } & Pick<
  MonthHandlers,
  'onItemClick'
>) {
  return (
    <button
      type="button"
      tabIndex={tabIndex}
      className={`row ${styles.item}`}
      title={item.tooltip ?? item.title}
      data-kind={item.kind}
      data-hue={item.color || 'blue'}
      data-all-day={item.allDay || undefined}
      data-done={item.done || undefined}
      data-late={item.late || undefined}
      onClick={(event) => {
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
      {(item.allDay || isWide) && (
        <span className={styles.icon}>
          <CalendarItemKindIcon item={item} size={12} />
        </span>
      )}
      <span className={`truncate ${styles.title}`}>{item.short ?? item.label ?? item.title}</span>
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
  const [Icon, text] = holiday
    ? [PartyPopper, holiday]
    : isRest
      ? [Moon, 'Rest']
      : // Whoever sees the month sees where its weeks begin.
        fresh && fresh !== 'New week'
        ? [Sparkles, fresh]
        : []
  return Icon ? (
    <span className={`row ${styles.mark}`} title={text}>
      <Icon size={12} aria-hidden /> <span className="truncate">{text}</span>
    </span>
  ) : null
}

/** One day of the month view. */
export const MonthCell = memo(function MonthCell({
  day,
  isTabStop,
  isWide,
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
}: MonthHandlers & {
  readonly day: Date
  /** Tab reaches one day of the month and what stands in it; the arrows lead to the others. */
  readonly isTabStop: boolean
  /** There is room for the icons of timed items too. */
  readonly isWide: boolean
  readonly isOutside: boolean
  readonly isToday: boolean
  readonly isPast: boolean
  readonly isRest: boolean
  readonly timed?: readonly CalendarItem[] | undefined
  readonly allDay?: readonly CalendarItem[] | undefined
  readonly load: DayLoad | undefined
  readonly holiday: string | undefined
  readonly fresh: FreshStart | undefined
  readonly onOverflow: OpenOverflow
  readonly onFocusDay: (key: string) => void
}) {
  const tabIndex = isTabStop ? 0 : -1
  const [isTarget, setTarget] = useState(false)
  const { habits, others } = useMemo(() => withoutHabits(allDay), [allDay])
  const items = useMemo(() => [...others, ...timed], [others, timed])
  const shown = items.length > shownItems + 1 ? items.slice(0, shownItems) : items
  const hidden = items.length - shown.length
  const onDrag = (event: DragEvent) => {
    if (acceptsDrag(event)) setTarget(true)
  }
  return (
    <div
      role="gridcell"
      className={`column pressable ${styles.cell}`}
      data-day={dayKey(day)}
      data-outside={isOutside || undefined}
      data-today={isToday || undefined}
      data-past={isPast || undefined}
      data-rest={isRest || undefined}
      data-weekend={isWeekend(day) || undefined}
      data-target={isTarget || undefined}
      onFocus={() => onFocusDay(dayKey(day))}
      onClick={() => onPickDay(day)}
      onDragEnter={onDrag}
      onDragOver={onDrag}
      onDragLeave={(event: DragEvent) => {
        if (!event.currentTarget.contains(event.relatedTarget as Node | null)) setTarget(false)
      }}
      onDrop={(event: DragEvent) => {
        setTarget(false)
        const payload = droppedPayload(event)
        if (payload) onDropExternal(payload, day, { fitInDay: true })
      }}
    >
      <div className={`row ${styles.top}`}>
        {/* Stands for the whole cell, which also takes its click. */}
        <button
          type="button"
          tabIndex={tabIndex}
          className={`name ${styles.number}`}
          aria-label={format(day, 'EEEE, MMMM d')}
          aria-current={isToday ? 'date' : undefined}
        >
          {format(day, 'd')}
        </button>
        <DayMark holiday={holiday} isRest={isRest} fresh={fresh} />
        {/* Of the days to come there is nothing to tell yet. */}
        {habits && (isToday || isPast) && (
          <HabitsMark item={habits} tabIndex={tabIndex} onOpen={onItemClick} />
        )}
      </div>
      {shown.map((item) => (
        <MonthItem key={item.id} item={item} tabIndex={tabIndex} isWide={isWide} onItemClick={onItemClick} />
      ))}
      {hidden > 0 && (
        <button
          type="button"
          tabIndex={tabIndex}
          className={styles.more}
          aria-label={`+${hidden} more`}
          onClick={(event) => {
            event.stopPropagation()
            onOverflow(format(day, 'EEE, MMM d'), items, event.currentTarget.getBoundingClientRect())
          }}
        >
          +{hidden}
          <span> more</span>
        </button>
      )}
      {load && load.ratio >= fullEnough && (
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
