import type { RoomLayer } from './roomCatalogue.ts'

/**
 * The room is a grid of cells, one unit each: the back wall runs along z = 0, the left wall along x = 0. `x` and `z` of
 * a thing name the corner of its footprint with the smallest x and z; a thing on a wall has the cell along its wall.
 */
export type Cell = { readonly x: number; readonly z: number }

/** `rot` counts quarter turns. For a thing on a wall 0 is the back wall and 1 the left one. */
export type RoomSpot = Cell & { readonly rot: number }

type Sized = { readonly w: number; readonly d: number; readonly layer: RoomLayer }

export const roomDepth = 6
export const roomWidth = (expanded: boolean): number => (expanded ? 11 : 6)

/** The column of the wall between the two rooms. */
export const partitionColumn = 6
/** Where the left wall has its window and the wall between the rooms its doorway. */
export const isOpening = (z: number): boolean => z === 2 || z === 3

export const itemFootprint = (
  item: Sized,
  rot: number,
): { readonly width: number; readonly depth: number } =>
  rot % 2 === 0 ? { width: item.w, depth: item.d } : { width: item.d, depth: item.w }

export function footprintCells(item: Sized, x: number, z: number, rot: number): Cell[] {
  const { width, depth } = itemFootprint(item, rot)
  return Array.from({ length: width * depth }, (_, index) => ({
    x: x + Math.floor(index / depth),
    z: z + (index % depth),
  }))
}

type ItemPose = {
  readonly position: readonly [x: number, y: number, z: number]
  /** About the vertical, in radians. */
  readonly rotation: number
}

/** Where a model stands that is built round its own centre, with its front towards +z. */
export function itemPose(item: Sized, x: number, z: number, rot: number): ItemPose {
  if (item.layer === 'wall')
    return rot === 1
      ? { position: [0.02, 0, z + 0.5], rotation: Math.PI / 2 }
      : { position: [x + 0.5, 0, 0.02], rotation: 0 }
  const { width, depth } = itemFootprint(item, rot)
  return { position: [x + width / 2, 0, z + depth / 2], rotation: (-rot * Math.PI) / 2 }
}
