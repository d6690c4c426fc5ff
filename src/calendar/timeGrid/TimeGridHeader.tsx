/*
 * Draws what stands above the columns of the time grid: a header with the name, load and marks of
 * a day, and a cell with its all-day items. Neither component keeps state; the data comes in
 * through props and clicks go out through callbacks. The options and overflow buttons measure
 * their own rectangle at the click and hand it along. Both components are memoised, so they skip a
 * drawing only while the parent passes the same dates, items and callbacks by identity.
 */
import { format } from 'date-fns'
import { memo } from 'react'
import { dayKey, formatDuration } from '@/dates/dates.ts'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Moon, MoreHorizontal } from '@/ui/icons/icons.tsx'
import { AllDayChip } from './AllDayChip.tsx'
import { isWeekend, type CalendarItem } from '../days/calendarItem.ts'
import type { FreshStart } from '../days/dayModel.ts'
import type { DayLoad } from '../days/freeSlot.ts'
import { HabitsMark } from '../itemCard/HabitsMark.tsx'
import type { OpenOverflow } from '../itemCard/OverflowListPopover.tsx'
import styles from './TimeGridHeader.module.css'

/**
 * The bar is filled by the ratio of planned to free time: 0.75 fills 75%, while 1.4 stops at 100%,
 * so an overfull day is told apart by `over` and not by the bar. With the role of an image the
 * texts inside are not read out, which leaves the label to speak for them.
 */
function Load({ load }: { readonly load: DayLoad }) {
  const { planned, available, over, ratio } = load
  const plannedText = formatDuration(planned)
  const availableText = formatDuration(available)
  const title = over
    ? `Day load: ${plannedText} planned, only ${availableText} free in your working hours. Move something?`
    : `Day load: ${plannedText} planned of ${availableText} free in your working hours`
  return (
    <span
      className={`column ${styles.load}`}
      role="img"
      title={title}
      aria-label={`Day load: ${plannedText} planned of ${availableText} available`}
      data-over={over || undefined}
    >
      <span className={styles.amount}>
        {plannedText}
        <span>/{availableText}</span>
      </span>
      <span className={styles.bar} style={{ backgroundSize: `${Math.min(100, ratio * 100)}% 100%` }} />
    </span>
  )
}

/** A day's name, load and marks over its column. */
export const DayHeader = memo(function DayHeader({
  day,
  isToday,
  isPast,
  isRest,
  load,
  holiday,
  fresh,
  habits,
  hasOptions,
  onOpen,
  onItemClick,
  onMenu,
}: {
  readonly day: Date
  readonly isToday: boolean
  readonly isPast: boolean
  readonly isRest: boolean
  /**
   * Undefined leaves the load out. A rest day shows its own words even when a load is given.
   */
  readonly load: DayLoad | undefined
  readonly holiday: string | undefined
  readonly fresh: FreshStart | undefined
  readonly habits: CalendarItem | undefined
  /** Seen only under the pointer, they may come a moment later. */
  readonly hasOptions: boolean
  readonly onOpen: (day: Date) => void
  readonly onItemClick: (item: CalendarItem, rect: DOMRect) => void
  readonly onMenu: (day: Date, rect: DOMRect) => void
}) {
  // One mark at most: a holiday goes before a fresh start. The pair holds the emoji and its text,
  // drawn apart but joined for the tooltip.
  const mark = holiday ? (['🎉', holiday] as const) : fresh ? (['✨', fresh] as const) : null
  return (
    <div
      className={`column ${styles.day}`}
      data-today={isToday || undefined}
      data-past={isPast || undefined}
      data-weekend={isWeekend(day) || undefined}
      data-rest={isRest || undefined}
    >
      <div className={styles.names}>
        <button
          type="button"
          className={`inline pressable ${styles.date}`}
          title="Open this day"
          onClick={() => onOpen(day)}
        >
          <span className={`hint ${styles.weekday}`}>{format(day, 'EEE')}</span>
          <span className={styles.number}>{format(day, 'd')}</span>
        </button>
        {hasOptions && (
          <button
            type="button"
            className={`centred ${styles.options}`}
            aria-label={`Options for ${format(day, 'EEEE')}`}
            aria-haspopup="dialog"
            onClick={(event) => onMenu(day, event.currentTarget.getBoundingClientRect())}
          >
            <MoreHorizontal size={16} aria-hidden />
          </button>
        )}
        {habits && <HabitsMark item={habits} onOpen={onItemClick} />}
      </div>
      <div className={styles.line}>
        {isRest ? (
          <span className={`inline ${styles.restDay}`}>
            <Moon size={12} aria-hidden /> Rest day
          </span>
        ) : (
          load && <Load load={load} />
        )}
        {mark && (
          <span className={styles.mark} title={mark.join(' ')}>
            <EmojiIcon e={mark[0]} size={12} /> <span>{mark[1]}</span>
          </span>
        )}
      </div>
    </div>
  )
})

const shownChips = 3

export const AllDayCell = memo(function AllDayCell({
  day,
  items = [],
  isToday,
  onItemClick,
  onOverflow,
}: {
  readonly day: Date
  /**
   * Undefined counts as an empty list: the cell is still drawn, without chips.
   */
  readonly items?: readonly CalendarItem[] | undefined
  readonly isToday: boolean
  readonly onItemClick: (item: CalendarItem, rect: DOMRect) => void
  readonly onOverflow: OpenOverflow
}) {
  // The button takes a place as well, so folding away a single item would gain nothing. Four items
  // are all shown; five give three chips and "+2 more".
  const shown = items.length > shownChips + 1 ? items.slice(0, shownChips) : items
  // Counted from what is shown and not from `shownChips`: with four items this is empty, and no
  // button is drawn.
  const rest = items.slice(shown.length)
  const dayTitle = format(day, 'EEE, MMM d')
  return (
    <div
      role="group"
      aria-label={dayTitle}
      className={`column ${styles.allDay}`}
      data-day={dayKey(day)}
      data-today={isToday || undefined}
      data-weekend={isWeekend(day) || undefined}
    >
      {shown.map((item) => (
        <AllDayChip key={item.id} item={item} onClick={onItemClick} />
      ))}
      {rest.length > 0 && (
        <button
          type="button"
          className={`caption ${styles.more}`}
          onClick={(event) => onOverflow(dayTitle, rest, event.currentTarget.getBoundingClientRect())}
        >
          +{rest.length} more
        </button>
      )}
    </div>
  )
})
