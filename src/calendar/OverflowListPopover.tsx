import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { formatClockTime } from '@/dates/dates.ts'
import { placeBeside, windowRoom } from '@/ui/placement.ts'
import { useEscape } from '@/ui/useEscape.ts'
import { CalendarItemKindIcon } from './CalendarItemKindIcon.tsx'
import type { CalendarItem } from './dayModel.ts'
import styles from './OverflowListPopover.module.css'

type OverflowList = {
  readonly rect: DOMRect
  readonly title: string
  readonly items: readonly CalendarItem[]
}

export function useOverflowList() {
  const [overflow, setOverflow] = useState<OverflowList | null>(null)
  const openOverflow = useCallback(
    (title: string, items: readonly CalendarItem[], rect: DOMRect) => setOverflow({ title, items, rect }),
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
  readonly onItemClick: (item: CalendarItem, rect: DOMRect) => void
  readonly onClose: () => void
}) {
  const box = useRef<HTMLDivElement>(null)
  const [place, setPlace] = useState<{ left: number; top: number } | null>(null)
  useEscape(true, onClose)

  useLayoutEffect(() => {
    const { offsetWidth: width, offsetHeight: height } = box.current!
    const { left, top } = placeBeside(rect, { width, height }, windowRoom(), 'right')
    setPlace({ left, top })
  }, [rect, items])

  const placed = place !== null
  useEffect(() => {
    if (!placed) return
    const before = document.activeElement as HTMLElement | null
    box.current?.querySelector('button')?.focus({ preventScroll: true })
    const onPress = (event: MouseEvent) => {
      if (!box.current?.contains(event.target as Node)) onClose()
    }
    document.addEventListener('mousedown', onPress, true)
    return () => {
      document.removeEventListener('mousedown', onPress, true)
      before?.focus({ preventScroll: true })
    }
  }, [placed, onClose])

  return createPortal(
    <div
      ref={box}
      role="dialog"
      aria-label={title}
      className={styles.list}
      style={place ?? { left: 0, top: 0, visibility: 'hidden' }}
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
                onItemClick(item, event.currentTarget.getBoundingClientRect())
                onClose()
              }}
            >
              <span className={styles.time}>{item.allDay ? 'All day' : formatClockTime(item.start)}</span>
              <CalendarItemKindIcon item={item} size={13} />
              <span className={styles.title}>{item.label ?? item.title}</span>
            </button>
          </li>
        ))}
      </ul>
    </div>,
    document.body,
  )
}
