import {
  useCallback,
  useEffect,
  useRef,
  useState,
  type KeyboardEvent,
  type PointerEvent,
  type RefObject,
} from 'react'
import { atMinutes } from '@/dates/dates.ts'
import { useEscape } from '@/ui/useEscape.ts'
import type { CalendarItem } from './dayModel.ts'
import {
  createdRange,
  dayMinutes,
  floorTo,
  followPointer,
  pixelsPerMinute,
  startCreate,
  startMove,
  startResize,
  stepGesture,
  type GridGesture,
  type GridPoint,
} from './timeGrid.ts'

export type GridCallbacks = {
  readonly onCreateRange: (start: Date, end: Date) => void
  readonly onMoveItem: (item: CalendarItem, start: Date) => void
  readonly onResizeItem: (item: CalendarItem, minutes: number) => void
  readonly onItemClick: (item: CalendarItem, rect: DOMRect) => void
}

export type Slot = { readonly dayIdx: number; readonly startMin: number }
const sameSlot = (a: Slot | null, b: Slot | null) => a?.dayIdx === b?.dayIdx && a?.startMin === b?.startMin

const hoverStep = 30
/** Distance from the body's edges at which a gesture scrolls it. */
const scrollZone = 36

/** A block tells the grid what was pressed; a press that nobody told is one on the empty column. */
export type PressBlock = (event: PointerEvent, item: CalendarItem, part: 'block' | 'end') => void

export function useGridGestures(
  area: RefObject<HTMLDivElement | null>,
  scroller: RefObject<HTMLDivElement | null>,
  days: readonly Date[],
  callbacks: GridCallbacks,
) {
  const [gesture, setGesture] = useState<GridGesture | null>(null)
  const [hover, setHover] = useState<Slot | null>(null)
  const [byKeyboard, setByKeyboard] = useState(false)
  /** The gesture as the last event left it: several events can come before one drawing. */
  const current = useRef<GridGesture | null>(null)
  const latest = useRef({ days, callbacks })
  const pointer = useRef({ x: 0, y: 0 })
  const scrolling = useRef(0)
  const focusAfter = useRef<string | null>(null)
  useEffect(() => {
    latest.current = { days, callbacks }
  })

  const change = useCallback((next: GridGesture | null) => {
    if (next === current.current) return
    current.current = next
    setGesture(next)
    if (!next) setByKeyboard(false)
  }, [])

  const pointAt = useCallback(
    (x: number, y: number): GridPoint => {
      const box = area.current!.getBoundingClientRect()
      const count = latest.current.days.length
      const dayIdx = Math.floor(((x - box.left) / box.width) * count)
      return {
        dayIdx: Math.min(count - 1, Math.max(0, dayIdx)),
        minute: Math.min(dayMinutes, Math.max(0, (y - box.top) / pixelsPerMinute)),
      }
    },
    [area],
  )

  const follow = useCallback(() => {
    const { x, y } = pointer.current
    if (current.current) change(followPointer(current.current, pointAt(x, y), pointer.current))
  }, [change, pointAt])

  const scrollNearEdges = useCallback(() => {
    cancelAnimationFrame(scrolling.current)
    const box = scroller.current
    if (!box || !current.current?.moved) return
    const rect = box.getBoundingClientRect()
    const head = (box.firstElementChild as HTMLElement | null)?.offsetHeight ?? 0
    const { y } = pointer.current
    const above = rect.top + head + scrollZone - y
    const below = y - (rect.bottom - scrollZone)
    const speed = Math.min(12, Math.max(above, below, 0) / 3)
    if (speed === 0) return
    const before = box.scrollTop
    box.scrollTop += above > 0 ? -speed : speed
    if (box.scrollTop === before) return
    follow()
    scrolling.current = requestAnimationFrame(scrollNearEdges)
  }, [follow, scroller])
  useEffect(() => () => cancelAnimationFrame(scrolling.current), [])

  const finish = useCallback(() => {
    const done = current.current
    cancelAnimationFrame(scrolling.current)
    change(null)
    if (!done) return
    const { days: shown, callbacks: call } = latest.current
    const day = shown[done.dayIdx]
    if (!day) return
    if (done.mode === 'create') {
      const { start, end } = createdRange(done, day)
      call.onCreateRange(start, end)
    } else if (done.mode === 'resize') call.onResizeItem(done.item, done.endMin - done.startMin)
    else if (done.moved) call.onMoveItem(done.item, atMinutes(day, done.startMin))
    else call.onItemClick(done.item, done.rect)
  }, [change])

  const cancel = useCallback(() => {
    cancelAnimationFrame(scrolling.current)
    change(null)
  }, [change])
  useEscape(gesture !== null, cancel)

  const begin = (event: PointerEvent, next: GridGesture) => {
    pointer.current = { x: event.clientX, y: event.clientY }
    area.current?.setPointerCapture(event.pointerId)
    setHover(null)
    change(next)
  }

  const pressBlock = useCallback<PressBlock>(
    (event, item, part) => {
      event.stopPropagation()
      if (event.button !== 0 || !item.movable) return
      const point = pointAt(event.clientX, event.clientY)
      if (part === 'end') begin(event, startResize(item, point.dayIdx))
      else {
        const rect = event.currentTarget.getBoundingClientRect()
        begin(event, startMove(item, point, { x: event.clientX, y: event.clientY }, rect))
      }
    },
    // `begin` only uses refs and setters.
    // eslint-disable-next-line react-hooks/exhaustive-deps
    [pointAt],
  )

  const areaHandlers = {
    onPointerDown(event: PointerEvent) {
      const isBackground = (event.target as Element).hasAttribute('data-column')
      if (event.button !== 0 || !isBackground) return
      begin(event, startCreate(pointAt(event.clientX, event.clientY)))
    },
    onPointerMove(event: PointerEvent) {
      if (current.current) {
        pointer.current = { x: event.clientX, y: event.clientY }
        follow()
        scrollNearEdges()
        return
      }
      const point = pointAt(event.clientX, event.clientY)
      const slot = (event.target as Element).hasAttribute('data-column')
        ? { dayIdx: point.dayIdx, startMin: floorTo(point.minute, hoverStep) }
        : null
      setHover((shown) => (sameSlot(shown, slot) ? shown : slot))
    },
    onPointerUp: () => {
      if (!byKeyboard) finish()
    },
    onPointerCancel: cancel,
    onPointerLeave: () => setHover(null),
  }

  /** Shift with the arrows moves a block, with Ctrl too it sets its length; letting go of Shift drops it. */
  const onBlockKeyDown = useCallback(
    (event: KeyboardEvent, item: CalendarItem, dayIdx: number) => {
      if (!event.shiftKey || event.altKey || event.metaKey || !item.movable) return
      const step = {
        ArrowUp: [0, -15],
        ArrowDown: [0, 15],
        ArrowLeft: [-1, 0],
        ArrowRight: [1, 0],
      }[event.key]
      if (!step || (event.ctrlKey && step[0] !== 0)) return
      event.preventDefault()
      event.stopPropagation()
      const rect = event.currentTarget.getBoundingClientRect()
      const mode = event.ctrlKey ? 'resize' : 'move'
      const started =
        current.current?.mode === mode
          ? current.current
          : mode === 'resize'
            ? startResize(item, dayIdx)
            : startMove(item, { dayIdx, minute: 0 }, { x: 0, y: 0 }, rect)
      setByKeyboard(true)
      focusAfter.current = item.id
      change(stepGesture(started, step[0]!, step[1]!, latest.current.days.length))
    },
    [change],
  )
  useEffect(() => {
    if (!byKeyboard) return
    const onKeyUp = (event: globalThis.KeyboardEvent) => {
      if (event.key === 'Shift') finish()
    }
    window.addEventListener('keyup', onKeyUp)
    window.addEventListener('blur', cancel)
    return () => {
      window.removeEventListener('keyup', onKeyUp)
      window.removeEventListener('blur', cancel)
    }
  }, [byKeyboard, finish, cancel])

  /** A block that changes its column is a new element: the focus goes with it. */
  useEffect(() => {
    if (gesture || !focusAfter.current) return
    const id = focusAfter.current
    focusAfter.current = null
    area.current
      ?.querySelector<HTMLElement>(`[data-item="${CSS.escape(id)}"]`)
      ?.focus({ preventScroll: true })
  }, [gesture, area])

  return { gesture, hover: gesture ? null : hover, pressBlock, onBlockKeyDown, areaHandlers, pointAt }
}
