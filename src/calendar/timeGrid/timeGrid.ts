import { atMinutes, dayMinutes, minutesOfDay, snapToSlot } from '@/dates/dates.ts'
import { slotMinutes } from '@/dates/planOptions.ts'
import type { CalendarItem } from '../days/calendarItem.ts'
import { layoutOverlaps } from './overlap.ts'

export const hourHeight = 48
export const pixelsPerMinute = hourHeight / 60
/** Shorter items are laid out as if they were this long, as their blocks would touch otherwise. */
const overlapMinutes = 30
const minColumnWidth = 44
const clickMinutes = 60

export const lengthOf = ({ start, end }: Pick<CalendarItem, 'start' | 'end'>): number =>
  Math.max(slotMinutes, Math.trunc((end.getTime() - start.getTime()) / 60_000))

type Cluster = readonly (CalendarItem & { readonly col: number; readonly cols: number })[]

function overflowOf(all: Cluster, hidden: Cluster, day: Date, columns: number): CalendarItem {
  const end = Math.max(
    ...hidden.map((item) => Math.max(item.end.getTime(), item.start.getTime() + overlapMinutes * 60_000)),
  )
  return {
    id: `more-${day.getTime()}-${all[0]?.cluster ?? 0}`,
    kind: 'more',
    title: `+${hidden.length}`,
    start: new Date(Math.min(...hidden.map((item) => item.start.getTime()))),
    end: new Date(end),
    col: columns - 1,
    cols: columns,
    hidden,
    all,
  }
}

/** Places the timed items of a day side by side; what does not fit stands behind one "+3" in the last column. */
export function layoutDay(items: readonly CalendarItem[], day: Date, columnWidth: number): CalendarItem[] {
  const columns = Math.max(1, Math.floor((columnWidth - 8) / minColumnWidth))
  const clusters: (Cluster[number] & { readonly cluster: number })[][] = []
  for (const item of layoutOverlaps(items, overlapMinutes)) (clusters[item.cluster] ??= []).push(item)
  return clusters.flatMap((cluster) => {
    if ((cluster[0]?.cols ?? 1) <= columns) return cluster
    const shown = cluster.filter((item) => item.col < columns - 1)
    const hidden = cluster.filter((item) => item.col >= columns - 1)
    return [...shown.map((item) => ({ ...item, cols: columns })), overflowOf(cluster, hidden, day, columns)]
  })
}

/** Where the pointer is: the column, and the minutes after midnight with their fraction. */
export type GridPoint = { readonly dayIdx: number; readonly minute: number }

type ScreenPoint = { readonly x: number; readonly y: number }
/** A hand that presses is not quite still. */
const tremor = 4
const hasLeft = (origin: ScreenPoint, pointer: ScreenPoint) =>
  Math.hypot(pointer.x - origin.x, pointer.y - origin.y) > tremor

type Span = { readonly dayIdx: number; readonly startMin: number; readonly endMin: number }
export type GridGesture = Span & { readonly moved: boolean } & (
    | { readonly mode: 'create'; readonly anchor: number; readonly origin: ScreenPoint }
    | {
        readonly mode: 'move'
        readonly item: CalendarItem
        readonly rect: DOMRect
        /** Minutes between the item's start and the point that was pressed. */
        readonly grabOffset: number
        readonly origin: ScreenPoint
      }
    | { readonly mode: 'resize'; readonly item: CalendarItem; readonly origin: ScreenPoint }
  )

const clamp = (value: number, low: number, high: number) => Math.min(high, Math.max(low, value))

export const floorTo = (minute: number, step: number): number =>
  Math.min(dayMinutes - slotMinutes, Math.floor(minute / step) * step)

export function startCreate({ dayIdx, minute }: GridPoint, origin: ScreenPoint): GridGesture {
  const anchor = floorTo(minute, slotMinutes)
  return {
    mode: 'create',
    origin,
    dayIdx,
    anchor,
    startMin: anchor,
    endMin: anchor + slotMinutes,
    moved: false,
  }
}

export function startMove(
  item: CalendarItem,
  { dayIdx, minute }: GridPoint,
  origin: ScreenPoint,
  rect: DOMRect,
): GridGesture {
  const startMin = minutesOfDay(item.start)
  return {
    mode: 'move',
    item,
    rect,
    origin,
    dayIdx,
    startMin,
    endMin: startMin + lengthOf(item),
    grabOffset: minute - startMin,
    moved: false,
  }
}

export function startResize(item: CalendarItem, dayIdx: number, origin: ScreenPoint): GridGesture {
  const startMin = minutesOfDay(item.start)
  return { mode: 'resize', item, origin, dayIdx, startMin, endMin: startMin + lengthOf(item), moved: false }
}

/** Blocks end by midnight. What ran past it before may do so on another day too. */
function latestStart(gesture: GridGesture): number {
  const length = gesture.endMin - gesture.startMin
  const runsOver = gesture.mode === 'move' && minutesOfDay(gesture.item.start) + length > dayMinutes
  return dayMinutes - (runsOver ? slotMinutes : length)
}

/** The pixels that a span takes of its day. */
export const heightOf = (startMin: number, endMin: number): number =>
  (Math.min(dayMinutes, endMin) - startMin) * pixelsPerMinute

/** The gesture with the pointer somewhere else; the same object while nothing snaps to a new place. */
export function followPointer(
  gesture: GridGesture,
  { dayIdx, minute }: GridPoint,
  pointer: ScreenPoint,
): GridGesture {
  const snapped = snapToSlot(minute)
  let next: GridGesture
  if (gesture.mode === 'create') {
    const { anchor, origin } = gesture
    next = {
      ...gesture,
      startMin: Math.min(anchor, snapped),
      endMin: Math.max(anchor + slotMinutes, snapped),
      moved: gesture.moved || (Math.abs(snapped - anchor) >= slotMinutes && hasLeft(origin, pointer)),
    }
  } else if (gesture.mode === 'resize') {
    const { item, origin, startMin } = gesture
    const end = startMin + lengthOf(item)
    const moved = gesture.moved || Math.abs(pointer.y - origin.y) > tremor
    // Only a pointer that has gone above the edge shortens. What ends after midnight has its edge there.
    const isAbove = moved && snapped < Math.min(dayMinutes, end)
    next = { ...gesture, endMin: Math.max(isAbove ? startMin + slotMinutes : end, snapped), moved }
  } else {
    const length = gesture.endMin - gesture.startMin
    const startMin = clamp(snapToSlot(minute - gesture.grabOffset), 0, latestStart(gesture))
    const moved = gesture.moved || hasLeft(gesture.origin, pointer)
    next = { ...gesture, dayIdx, startMin, endMin: startMin + length, moved }
  }
  const same =
    next.dayIdx === gesture.dayIdx &&
    next.startMin === gesture.startMin &&
    next.endMin === gesture.endMin &&
    next.moved === gesture.moved
  return same ? gesture : next
}

/** The same gestures by keyboard: whole steps of a day or a quarter of an hour. */
export function stepGesture(
  gesture: GridGesture,
  days: number,
  minutes: number,
  dayCount: number,
): GridGesture {
  if (gesture.mode === 'resize') {
    const endMin = clamp(
      gesture.endMin + minutes,
      gesture.startMin + slotMinutes,
      Math.max(dayMinutes, gesture.endMin),
    )
    return { ...gesture, endMin, moved: true }
  }
  const length = gesture.endMin - gesture.startMin
  const startMin = clamp(gesture.startMin + minutes, 0, latestStart(gesture))
  const dayIdx = clamp(gesture.dayIdx + days, 0, dayCount - 1)
  return { ...gesture, dayIdx, startMin, endMin: startMin + length, moved: true }
}

/** The range that a finished drawing gives: an hour for a mere press. */
export function createdRange(
  gesture: GridGesture & { readonly mode: 'create' },
  day: Date,
): { readonly start: Date; readonly end: Date } {
  const { moved, anchor } = gesture
  const from = moved ? gesture.startMin : anchor
  const to = moved ? gesture.endMin : anchor + clickMinutes
  return { start: atMinutes(day, from), end: atMinutes(day, Math.min(dayMinutes, to)) }
}
