/*
 * Lists the items of a day in a popover and passes a chosen one on to the caller. The hook keeps
 * at most one list, as a title, items and rectangle set together, and null means closed. An owner
 * hands `openOverflow` to its cells, renders the popover while there is a list, and gives it
 * `closeOverflow`.
 */
import { useCallback, useState } from 'react'
import { formatClockTime } from '@/dates/dates.ts'
import { focusableIn } from '@/ui/dialogs/focusable.ts'
import { cardRule } from '@/ui/menus/placement.ts'
import { Popover } from '@/ui/menus/Popover.tsx'
import { CalendarItemKindIcon } from './CalendarItemKindIcon.tsx'
import type { CalendarItem } from '../days/calendarItem.ts'
import styles from './OverflowListPopover.module.css'

type OverflowList = {
  /**
   * Where the popover is anchored, in window coordinates as measured at opening.
   */
  readonly rect: DOMRect
  readonly title: string
  readonly items: readonly CalendarItem[]
}

export type OpenOverflow = (title: string, items: readonly CalendarItem[], rect: DOMRect) => void

export function useOverflowList() {
  const [overflow, setOverflow] = useState<OverflowList | null>(null)
  // Needs no dependencies, since it only calls the state setter; it stays the same function across
  // renders. Opening a second list replaces the first.
  const openOverflow = useCallback<OpenOverflow>(
    (title, items, rect) => setOverflow({ title, items, rect }),
    [],
  )
  const closeOverflow = useCallback(() => setOverflow(null), [])
  return { overflow, openOverflow, closeOverflow }
}

/** What a crowded day could not show. Choosing an item closes the list. */
export function OverflowListPopover({
  rect,
  title,
  items,
  onItemClick,
  onClose,
}: OverflowList & {
  /**
   * Receives the rectangle of the pressed row, not that of the whole list.
   */
  readonly onItemClick: (item: CalendarItem, rect: DOMRect) => void
  readonly onClose: () => void
}) {
  return (
    <Popover
      role="dialog"
      aria-label={title}
      anchor={rect}
      rule={cardRule}
      firstFocus={(list) => focusableIn(list)[0]}
      className={styles.list}
      onClose={onClose}
    >
      <h3>{title}</h3>
      <ul>
        {items.map((item) => (
          <li key={item.id}>
            <button
              type="button"
              data-hue={item.color || 'blue'}
              data-done={item.done || undefined}
              onClick={(event) => {
                // The row is measured while it is still on the page. Closing first could remove
                // it, and an element outside the document measures as all zeros.
                onItemClick(item, event.currentTarget.getBoundingClientRect())
                onClose()
              }}
            >
              <span className={`caption ${styles.time}`}>
                {item.allDay ? 'All day' : formatClockTime(item.start)}
              </span>
              <CalendarItemKindIcon item={item} size={13} />
              <span className={`truncate ${styles.title}`}>{item.label ?? item.title}</span>
            </button>
          </li>
        ))}
      </ul>
    </Popover>
  )
}
