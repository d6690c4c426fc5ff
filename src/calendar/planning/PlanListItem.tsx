import { memo } from 'react'
import { formatDuration } from '@/dates/dates.ts'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { GripVertical, Wand2 } from '@/ui/icons/icons.tsx'
import { startCalendarDrag, type CalendarDragPayload } from '../dragPayload.ts'
import styles from './PlanListItem.module.css'

type PlanListItemProps = {
  readonly payload: CalendarDragPayload
  readonly title: string
  readonly meta: string
  readonly color?: string | null
  readonly emoji?: string | null
  readonly late?: boolean
  readonly minutes: number
  readonly onFindTime: (payload: CalendarDragPayload) => void
}

/** Something without a time yet, to be dragged onto the calendar or placed by itself. */
export const PlanListItem = memo(
  function PlanListItem({
    payload,
    title,
    meta,
    color,
    emoji,
    late = false,
    minutes,
    onFindTime,
  }: PlanListItemProps) {
    return (
      <li
        className={styles.item}
        title="Drag onto the calendar to plan when you'll do it"
        data-hue={color || 'blue'}
        data-late={late || undefined}
        draggable
        onDragStart={(event) => startCalendarDrag(event, payload)}
      >
        <GripVertical className={styles.grip} size={14} aria-hidden />
        <span className={`truncate name ${styles.title}`}>
          <EmojiIcon e={emoji} /> {title}
        </span>
        <span className={`truncate caption ${styles.meta}`}>
          {meta}
          {minutes > 0 && ` · ${formatDuration(minutes)}`}
        </span>
        <button
          type="button"
          className={`inline ${styles.find}`}
          title="Find a time: the next free slot that fits"
          onClick={() => onFindTime(payload)}
        >
          <Wand2 size={13} aria-hidden /> Find a time
        </button>
      </li>
    )
  },
  // The payload is made anew with each list.
  (before, after) =>
    before.payload.type === after.payload.type &&
    before.payload.id === after.payload.id &&
    (['title', 'meta', 'color', 'emoji', 'late', 'minutes', 'onFindTime'] as const).every(
      (name) => before[name] === after[name],
    ),
)
