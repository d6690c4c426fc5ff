import { SproutIcon } from '@/habits/SproutIcon.tsx'
import type { CalendarItem } from '../days/calendarItem.ts'
import styles from './HabitsMark.module.css'

/** How many of a day's habits are done and scheduled, so small that the events speak first. */
export const HabitsMark = ({
  item,
  tabIndex,
  onOpen,
}: {
  readonly item: CalendarItem
  readonly tabIndex?: number
  readonly onOpen: (item: CalendarItem, rect: DOMRect) => void
}) => (
  <button
    type="button"
    tabIndex={tabIndex}
    className={`inline ${styles.mark}`}
    title={item.tooltip}
    onClick={(event) => {
      event.stopPropagation()
      onOpen(item, event.currentTarget.getBoundingClientRect())
    }}
  >
    <SproutIcon size={12} progress={item.done ? 1 : 0.5} />
    {item.short}
    <span className="visually-hidden"> {item.tooltip}</span>
  </button>
)
