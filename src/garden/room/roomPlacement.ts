import type { Step } from '../model/steps.ts'
import { findRoomItem, type RoomThing } from './roomCatalogue.ts'
import {
  footprintCells,
  isOpening,
  itemFootprint,
  partitionColumn,
  roomDepth,
  roomWidth,
  type Cell,
  type RoomSpot,
} from './roomGeometry.ts'
import type { RoomItem } from './roomService.ts'

/** What is in the room; rows of unknown things never block. */
type Standing = Pick<RoomItem, 'id' | 'item_id' | 'x' | 'z' | 'rot'>

export type RoomState = {
  readonly placed: readonly Standing[]
  readonly expanded: boolean
  /** The row that is being moved or turned: it never blocks itself. */
  readonly ignoreId?: string | undefined
}

export type Verdict = { readonly ok: boolean; readonly reason: string }

type Other = { readonly item: RoomThing; readonly row: Standing }

const othersOf = ({ placed, ignoreId }: RoomState): Other[] =>
  placed.flatMap((row) => {
    const item = row.id === ignoreId ? null : findRoomItem(row.item_id)
    return item ? [{ item, row }] : []
  })

const isOnLeftWall = ({ rot }: { readonly rot: number }) => rot === 1

function wallProblem({ x, z, rot }: RoomSpot, expanded: boolean, others: readonly Other[]): string {
  const left = isOnLeftWall({ rot })
  const onWall = left
    ? x === 0 && z >= 0 && z < roomDepth
    : z === 0 && x >= 0 && x < roomWidth(expanded) && !(expanded && x === partitionColumn)
  if (!onWall) return 'Paintings hang on a wall'
  if (left && isOpening(z)) return 'That spot is the window'
  const taken = others.some(
    ({ item, row }) =>
      item.layer === 'wall' && isOnLeftWall(row) === left && (left ? row.z === z : row.x === x),
  )
  return taken ? 'Something already hangs there' : ''
}

function floorProblem(
  item: RoomThing,
  { x, z, rot }: RoomSpot,
  expanded: boolean,
  others: readonly Other[],
): string {
  const cells = footprintCells(item, x, z, rot)
  for (const cell of cells) {
    if (cell.x < 0 || cell.x >= roomWidth(expanded) || cell.z < 0 || cell.z >= roomDepth)
      return 'Outside the room'
    if (expanded && cell.x === partitionColumn && !isOpening(cell.z)) return "That's the wall between rooms"
  }
  const key = (cell: Cell) => `${cell.x},${cell.z}`
  const taken = new Set(
    others
      .filter((other) => other.item.layer === item.layer)
      .flatMap((other) => footprintCells(other.item, other.row.x, other.row.z, other.row.rot).map(key)),
  )
  return cells.some((cell) => taken.has(key(cell))) ? 'Something is in the way' : ''
}

/** Whether the thing may stand or hang there; if not, the first reason against it. */
export function checkRoomPlacement({
  item,
  x,
  z,
  rot,
  ...room
}: RoomState & RoomSpot & { readonly item: RoomThing }): Verdict {
  const others = othersOf(room)
  const spot = { x, z, rot }
  const reason =
    item.layer === 'wall'
      ? wallProblem(spot, room.expanded, others)
      : floorProblem(item, spot, room.expanded, others)
  return { ok: reason === '', reason }
}

const range = (from: number, to: number) => Array.from({ length: to - from }, (_, index) => from + index)

function candidates(item: RoomThing, width: number): RoomSpot[] {
  if (item.layer === 'wall')
    return [
      ...range(0, width).map((x) => ({ x, z: 0, rot: 0 })),
      ...range(0, roomDepth).map((z) => ({ x: 0, z, rot: 1 })),
    ]
  return [0, 1].flatMap((rot) =>
    range(1, roomDepth).flatMap((z) => range(1, width).map((x) => ({ x, z, rot }))),
  )
}

/** Where a new thing is offered; the cells along the walls are left for the user to choose. */
export const findFreeSpot = ({ item, ...room }: RoomState & { readonly item: RoomThing }): RoomSpot | null =>
  candidates(item, roomWidth(room.expanded)).find(
    (spot) => checkRoomPlacement({ item, ...spot, ...room }).ok,
  ) ?? null

/** The spot under the pointer: a thing's centre follows it, a painting takes the nearer wall. */
export function snapToCell(item: RoomThing, hit: Cell, rot: number): RoomSpot {
  if (item.layer === 'wall')
    return hit.z < hit.x ? { x: Math.floor(hit.x), z: 0, rot: 0 } : { x: 0, z: Math.floor(hit.z), rot: 1 }
  const { width, depth } = itemFootprint(item, rot)
  return { x: Math.round(hit.x - width / 2), z: Math.round(hit.z - depth / 2), rot }
}

/** One cell further, as the arrow keys ask, and never out of the room. A painting goes along the walls. */
export function stepSpot(item: RoomThing, spot: RoomSpot, step: Step, expanded: boolean): RoomSpot {
  const width = roomWidth(expanded)
  const by = step === 'right' || step === 'down' ? 1 : -1
  if (item.layer === 'wall') {
    // From the front of the left wall to its back, and on along the back wall.
    const place = isOnLeftWall(spot) ? roomDepth - 1 - spot.z : roomDepth + spot.x
    const next = clamp(place + by, roomDepth + width - 1)
    return next < roomDepth
      ? { x: 0, z: roomDepth - 1 - next, rot: 1 }
      : { x: next - roomDepth, z: 0, rot: 0 }
  }
  const footprint = itemFootprint(item, spot.rot)
  return step === 'left' || step === 'right'
    ? { ...spot, x: clamp(spot.x + by, width - footprint.width) }
    : { ...spot, z: clamp(spot.z + by, roomDepth - footprint.depth) }
}

const clamp = (value: number, max: number) => Math.min(Math.max(value, 0), max)
