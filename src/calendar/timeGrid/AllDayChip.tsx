import { memo } from 'react'
import styles from './AllDayChip.module.css'
import { CalendarItemKindIcon } from '../itemCard/CalendarItemKindIcon.tsx'
import type { CalendarItem } from '../days/calendarItem.ts'
import { startCalendarDrag } from '../dragPayload.ts'

/** A thing of the whole day. Only a deadline can be dragged onto a time. */
export const AllDayChip = memo(function AllDayChip({
  item,
  onClick,
}: {
  readonly item: CalendarItem
  readonly onClick: (item: CalendarItem, rect: DOMRect) => void
}) {
  const payload = item.kind === 'due' ? ({ type: 'task', id: item.ref.id } as const) : null
  return (
    <button
      type="button"
      className={`row ${styles.chip}`}
      title={item.tooltip ?? item.title}
      data-kind={item.kind}
      data-hue={item.color || 'blue'}
      data-late={item.late || undefined}
      data-done={item.done || undefined}
      draggable={payload !== null}
      onDragStart={payload ? (event) => startCalendarDrag(event, payload) : undefined}
      onClick={(event) => onClick(item, event.currentTarget.getBoundingClientRect())}
    >
      <CalendarItemKindIcon item={item} size={13} />
      <span className={`truncate ${styles.label}`}>{item.label ?? item.title}</span>
    </button>
  )
})
