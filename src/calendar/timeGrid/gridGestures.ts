/*
 * Holds the one gesture that can run on the time grid and leaves its arithmetic to the functions
 * of timeGrid.ts. A press or Shift with an arrow begins it, moves and steps replace it, and a drop
 * hands the result to the connected callbacks; a cancel, or a blur during a keyboard gesture, ends
 * it without a call. `connect` has to come first: without links a point falls back to zero and
 * keys do nothing. The state is replaced and not mutated, so subscribers can compare it by
 * identity.
 */
import type { KeyboardEvent, PointerEvent } from 'react'
import { atMinutes, dayMinutes } from '@/dates/dates.ts'
import type { CalendarItem } from '../days/calendarItem.ts'
import {
  createdRange,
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
  /**
   * `isEndChosen` is false after a mere press, when the end is only the default length.
   */
  readonly onCreateRange: (start: Date, end: Date, drawn: { readonly isEndChosen: boolean }) => void
  readonly onMoveItem: (item: CalendarItem, start: Date) => void
  /**
   * The whole new length, not the difference from the old one.
   */
  readonly onResizeItem: (item: CalendarItem, minutes: number) => void
  readonly onItemClick: (item: CalendarItem, rect: DOMRect) => void
}

/**
 * `startMin` counts from midnight, and `dayIdx` is the place in the connected days.
 */
export type Slot = { readonly dayIdx: number; readonly startMin: number }

type Links = {
  /** The columns of all days, without the hour labels. */
  readonly area: HTMLElement
  /** Scrolls the area. */
  readonly scroller: HTMLElement
  readonly days: readonly Date[]
  readonly callbacks: GridCallbacks
}

type GridState = {
  readonly gesture: GridGesture | null
  readonly hover: Slot | null
}

type BlockPart = 'block' | 'end'

const hoverStep = 30
/** Distance from the edges of the visible hours at which a gesture scrolls them. */
const scrollZone = 36
/** Pixels a second with the pointer on the edge; twice as many beyond it. */
const edgeScroll = 200

const keySteps: Readonly<Record<string, readonly [days: number, minutes: number]>> = {
  ArrowUp: [0, -15],
  ArrowDown: [0, 15],
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
}

/**
 * Turns presses and keys on the time grid into one call at the end of each gesture. It stands outside React, because
 * several pointer events can come before one drawing; only a change of a snapped place draws anything.
 */
export function createGridGestures() {
  let links: Links | null = null
  let state: GridState = { gesture: null, hover: null }
  // The last place in the window, kept so that scrolling can work out the point again while the
  // pointer rests.
  let pointer = { x: 0, y: 0 }
  // While true, moves and releases of the pointer leave the gesture alone.
  let byKeyboard = false
  // Zero while no frame is requested.
  let scrollFrame = 0
  let scrolledAt = 0
  const listeners = new Set<() => void>()

  function set(next: Partial<GridState>): void {
    const { gesture, hover } = { ...state, ...next }
    // Compared by identity: `followPointer` returns the same object while nothing snaps anew, and
    // then no listener is called.
    if (gesture === state.gesture && hover === state.hover) return
    state = { gesture, hover }
    for (const listener of listeners) listener()
  }

  function pointAt({ x, y }: { readonly x: number; readonly y: number }): GridPoint {
    if (!links) return { dayIdx: 0, minute: 0 }
    // The box moves with the scrolling, so no scroll offset has to be added. With seven days on
    // 700 pixels, x 250 gives column 2, and y 480 gives minute 600. Places outside are held to the
    // nearest column and to the day.
    const box = links.area.getBoundingClientRect()
    const dayIdx = Math.floor(((x - box.left) / box.width) * links.days.length)
    return {
      dayIdx: Math.min(links.days.length - 1, Math.max(0, dayIdx)),
      minute: Math.min(dayMinutes, Math.max(0, (y - box.top) / pixelsPerMinute)),
    }
  }

  function follow(): void {
    if (state.gesture) set({ gesture: followPointer(state.gesture, pointAt(pointer), pointer) })
  }

  /** Goes on from frame to frame while the pointer is near an edge, also when it rests there. */
  function scrollNearEdges(time: number): void {
    // Cleared before the early returns, so that the next move of the pointer can start the loop
    // again.
    scrollFrame = 0
    if (!links || !state.gesture?.moved) return
    const { scroller } = links
    const { top, bottom } = scroller.getBoundingClientRect()
    const above = top + scrollZone - pointer.y
    const below = pointer.y - (bottom - scrollZone)
    // Zero at 36 pixels inside the edge, 1 on it and 2 from 36 pixels beyond. At 18 pixels inside
    // it is 0.5, which scrolls 100 pixels a second.
    const depth = Math.min(2, Math.max(above, below) / scrollZone)
    if (depth <= 0) return
    // A frame's time can lie before the `performance.now()` of the move that asked for it, hence
    // the lower limit of 0. The upper one of 50 ms keeps a late frame from jumping more than 20
    // pixels.
    const distance = (depth * edgeScroll * Math.max(0, Math.min(50, time - scrolledAt))) / 1000
    scroller.scrollTop += above > 0 ? -distance : distance
    // The hours have moved under the pointer, so the gesture gets a new minute even though no
    // event came.
    follow()
    scrolledAt = time
    scrollFrame = requestAnimationFrame(scrollNearEdges)
  }

  // Returns the gesture it clears, so that `drop` can still use it. Calling it with nothing
  // running does no harm, as removing an absent listener has no effect.
  function end(): GridGesture | null {
    const { gesture } = state
    cancelAnimationFrame(scrollFrame)
    scrollFrame = 0
    byKeyboard = false
    window.removeEventListener('keyup', dropOnKeyUp)
    window.removeEventListener('blur', end)
    set({ gesture: null })
    return gesture
  }

  function drop(): void {
    const gesture = end()
    // A gesture whose day is no longer connected ends without a call.
    const day = gesture && links?.days[gesture.dayIdx]
    if (!day || !links) return
    const { onCreateRange, onMoveItem, onResizeItem, onItemClick } = links.callbacks
    // A resize is reported even if it never moved; a move that did not leave its press counts as a
    // click.
    if (gesture.mode === 'create') {
      const range = createdRange(gesture, day)
      onCreateRange(range.start, range.end, { isEndChosen: gesture.moved })
    } else if (gesture.mode === 'resize') onResizeItem(gesture.item, gesture.endMin - gesture.startMin)
    else if (gesture.moved) onMoveItem(gesture.item, atMinutes(day, gesture.startMin))
    else onItemClick(gesture.item, gesture.rect)
  }

  function dropOnKeyUp({ key }: globalThis.KeyboardEvent): void {
    if (key !== 'Shift' || state.gesture?.mode === 'create') return
    // Read first, because `drop` clears the gesture.
    const moved = state.gesture?.item.id
    drop()
    // A block that changed its column is a new element: the focus goes with it.
    requestAnimationFrame(() => {
      const block = moved && links?.area.querySelector<HTMLElement>(`[data-item="${CSS.escape(moved)}"]`)
      if (block) block.focus({ preventScroll: true })
    })
  }

  function begin(event: PointerEvent, gesture: GridGesture): void {
    pointer = { x: event.clientX, y: event.clientY }
    // Moves and the release count wherever the pointer is.
    links?.area.setPointerCapture(event.pointerId)
    set({ gesture, hover: null })
  }

  const pointOf = (event: PointerEvent) => pointAt({ x: event.clientX, y: event.clientY })
  const isBackground = (event: PointerEvent) => (event.target as Element).hasAttribute('data-column')

  return {
    getState: () => state,
    subscribe(listener: () => void) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    // New links leave a running gesture as it is, and it ends with the newest callbacks; null
    // stops it and takes the window's listeners away.
    connect(next: Links | null) {
      links = next
      if (!next) end()
    },
    pointAt,
    cancel: () => void end(),

    pressBlock(event: PointerEvent, item: CalendarItem, part: BlockPart) {
      event.stopPropagation()
      if (event.button !== 0 || !item.movable) return
      const point = pointOf(event)
      const origin = { x: event.clientX, y: event.clientY }
      if (part === 'end') begin(event, startResize(item, point.dayIdx, origin))
      else begin(event, startMove(item, point, origin, event.currentTarget.getBoundingClientRect()))
    },

    /** Shift with the arrows moves a block, with Ctrl too it sets its length; letting go of Shift drops it. */
    pressKey(event: KeyboardEvent, item: CalendarItem, dayIdx: number) {
      const step = keySteps[event.key]
      if (!links || !step || !event.shiftKey || event.altKey || event.metaKey || !item.movable) return
      const mode = event.ctrlKey ? 'resize' : 'move'
      // Left and right have no meaning for a length.
      if (mode === 'resize' && step[0] !== 0) return
      event.preventDefault()
      event.stopPropagation()
      // Held keys repeat, but the listeners are added once for each keyboard gesture. A blurred
      // window may never see Shift released, so blur gives the gesture up.
      if (!byKeyboard) {
        byKeyboard = true
        window.addEventListener('keyup', dropOnKeyUp)
        window.addEventListener('blur', end)
      }
      // Further steps add up in the running gesture: two ArrowDown take a block from 10:00 to
      // 10:30. The minute 0 does not matter, as steps do not use the grab offset.
      const started =
        state.gesture?.mode === mode
          ? state.gesture
          : mode === 'resize'
            ? startResize(item, dayIdx, pointer)
            : startMove(item, { dayIdx, minute: 0 }, pointer, event.currentTarget.getBoundingClientRect())
      set({ gesture: stepGesture(started, step[0], step[1], links.days.length), hover: null })
    },

    areaHandlers: {
      onPointerDown(event: PointerEvent) {
        if (event.button === 0 && isBackground(event)) {
          const { clientX: x, clientY: y } = event
          begin(event, startCreate(pointAt({ x, y }), { x, y }))
        }
      },
      onPointerMove(event: PointerEvent) {
        if (state.gesture) {
          if (byKeyboard) return
          pointer = { x: event.clientX, y: event.clientY }
          follow()
          if (scrollFrame === 0) {
            // Starts the clock anew, so that the time since an earlier scroll does not count.
            scrolledAt = performance.now()
            scrollFrame = requestAnimationFrame(scrollNearEdges)
          }
          return
        }
        const { dayIdx, minute } = pointOf(event)
        // Rounded down to the half hour: 10:47 marks 10:30.
        const startMin = floorTo(minute, hoverStep)
        const { hover } = state
        if (!isBackground(event)) set({ hover: null })
        else if (hover?.dayIdx !== dayIdx || hover.startMin !== startMin) set({ hover: { dayIdx, startMin } })
      },
      onPointerUp() {
        if (!byKeyboard) drop()
      },
      onPointerCancel: () => void end(),
      onPointerLeave: () => set({ hover: null }),
    },
  }
}
export type GridGestures = ReturnType<typeof createGridGestures>
