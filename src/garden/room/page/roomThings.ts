import { secondRoomId } from '@/rewards/reconcile/ownedOnce.ts'
import { findRoomItem, type RoomThing } from '../roomCatalogue.ts'
import type { RoomState } from '../roomPlacement.ts'
import type { RoomItem } from '../roomService.ts'

/** Things of one kind in storage. */
export type StoredThings = {
  readonly item: RoomThing
  /** Oldest first, and never empty. */
  readonly rows: readonly RoomItem[]
}

export const isExpanded = (rows: readonly RoomItem[]): boolean =>
  rows.some((row) => row.item_id === secondRoomId)

/** The second room is owned, but never a thing in a room. */
export const placedThings = (rows: readonly RoomItem[]): readonly RoomItem[] =>
  rows.filter((row) => row.placed && row.item_id !== secondRoomId)

export const roomState = (rows: readonly RoomItem[], ignoreId?: string): RoomState => ({
  placed: placedThings(rows),
  expanded: isExpanded(rows),
  ignoreId,
})

/** In the order in which the first of each kind was acquired. */
export function storedThings(rows: readonly RoomItem[]): readonly StoredThings[] {
  const stored = rows.filter((row) => !row.placed && row.item_id !== secondRoomId)
  return [...new Set(stored.map((row) => row.item_id))].flatMap((itemId) => {
    const item = findRoomItem(itemId)
    return item ? [{ item, rows: stored.filter((row) => row.item_id === itemId) }] : []
  })
}

export function roomStatus(rows: readonly RoomItem[]): string {
  const count = placedThings(rows).length
  if (count === 0) return 'An empty room, waiting for you.'
  return `${count} ${count === 1 ? 'thing' : 'things'} placed. Drag to look around, scroll to zoom.`
}
