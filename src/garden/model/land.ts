/** The ground is a grid of tiles; land comes in blocks of four by four tiles. */
export type LandBlock = { readonly bx: number; readonly bz: number }
export type LandSide = 'east' | 'west' | 'south' | 'north'
/** A free block beside the garden, and the owned block that it extends. */
export type LandSite = LandBlock & { readonly side: LandSide; readonly from: LandBlock }
/** A row of `garden_land`. */
export type GardenLandRow = { readonly patch_id: string; readonly bought_at: string | null }
export type TileBounds = {
  readonly minX: number
  readonly maxX: number
  readonly minZ: number
  readonly maxZ: number
}

export const landBlockSize = 4
/** How many blocks the land may reach from the first one, on each axis. */
export const landBlockReach = 2
export const startLandBlock: LandBlock = { bx: 0, bz: 0 }

const sides: readonly (readonly [LandSide, number, number])[] = [
  ['east', 1, 0],
  ['west', -1, 0],
  ['south', 0, 1],
  ['north', 0, -1],
]

export const tileKey = (x: number, z: number): string => `${x},${z}`

export const landPatchId = (n: number, bx: number, bz: number): string => `p${n}@${bx},${bz}`

export function parseLandPatchId(id: string): (LandBlock & { readonly n: number }) | null {
  const [, n, bx, bz] = /^p(\d+)@(-?\d+),(-?\d+)$/.exec(id) ?? []
  return n ? { n: Number(n), bx: Number(bx), bz: Number(bz) } : null
}

export function ownedLandBlocks(landRows: readonly GardenLandRow[] = []): LandBlock[] {
  const bought = landRows.flatMap(({ patch_id }) => {
    const patch = parseLandPatchId(patch_id)
    return patch ? [{ bx: patch.bx, bz: patch.bz }] : []
  })
  return [startLandBlock, ...bought]
}

export function landTiles(blocks: readonly LandBlock[]): Set<string> {
  const tiles = new Set<string>()
  for (const { bx, bz } of blocks)
    for (let x = 0; x < landBlockSize; x += 1)
      for (let z = 0; z < landBlockSize; z += 1)
        tiles.add(tileKey(bx * landBlockSize + x, bz * landBlockSize + z))
  return tiles
}

/** Where the garden can grow; the first site is the one to offer. */
export function landExpansionSites(blocks: readonly LandBlock[]): LandSite[] {
  const taken = new Set(blocks.map(({ bx, bz }) => tileKey(bx, bz)))
  const sites: LandSite[] = []
  for (const from of blocks)
    for (const [side, dx, dz] of sides) {
      const [bx, bz] = [from.bx + dx, from.bz + dz]
      if (Math.abs(bx) > landBlockReach || Math.abs(bz) > landBlockReach || taken.has(tileKey(bx, bz)))
        continue
      taken.add(tileKey(bx, bz))
      sites.push({ bx, bz, side, from })
    }
  return sites
}

export const isExpansionSite = (blocks: readonly LandBlock[], bx: number, bz: number): boolean =>
  landExpansionSites(blocks).some((site) => site.bx === bx && site.bz === bz)

export const nextLandPatchNumber = (landRows: readonly GardenLandRow[] = []): number => landRows.length + 1

export function landBlockBounds(blocks: readonly LandBlock[]): TileBounds {
  const xs = blocks.map(({ bx }) => bx * landBlockSize)
  const zs = blocks.map(({ bz }) => bz * landBlockSize)
  return {
    minX: Math.min(...xs),
    maxX: Math.max(...xs) + landBlockSize - 1,
    minZ: Math.min(...zs),
    maxZ: Math.max(...zs) + landBlockSize - 1,
  }
}

type PlantSite = {
  readonly x: number
  readonly z: number
  readonly plants: readonly { readonly id: string; readonly x: number; readonly z: number }[]
  readonly tiles: ReadonlySet<string>
  /** A plant that is no obstacle. */
  readonly ignoreId?: string
}

/** Whether something can be planted there, and the sentence to show when not. */
export function checkPlantSite({ x, z, plants, tiles, ignoreId }: PlantSite): {
  readonly ok: boolean
  readonly reason: string
} {
  if (!tiles.has(tileKey(x, z))) return { ok: false, reason: 'That ground is not yours yet' }
  if (plants.some((plant) => plant.x === x && plant.z === z && plant.id !== ignoreId))
    return { ok: false, reason: 'Something is already growing here' }
  return { ok: true, reason: '' }
}

/**
 * Two PCs that were apart may have planted on the same tile. The later plants of such a tile, each with the nearest free
 * one; every PC comes to the same answer.
 */
export function crowdedPlants<Plant extends { readonly id: string; readonly x: number; readonly z: number }>(
  oldestFirst: readonly Plant[],
  tiles: ReadonlySet<string>,
): readonly Pick<Plant, 'id' | 'x' | 'z'>[] {
  const taken = new Set(oldestFirst.map(({ x, z }) => tileKey(x, z)))
  const seen = new Set<string>()
  return oldestFirst.flatMap(({ id, x, z }) => {
    const here = tileKey(x, z)
    if (!seen.has(here)) {
      seen.add(here)
      return []
    }
    const free = [...tiles]
      .filter((tile) => !taken.has(tile))
      .map((tile) => {
        const [tileX = 0, tileZ = 0] = tile.split(',').map(Number)
        return { tile, x: tileX, z: tileZ, distance: Math.hypot(tileX - x, tileZ - z) }
      })
      .sort((a, b) => a.distance - b.distance)[0]
    if (!free) return []
    taken.add(free.tile)
    return [{ id, x: free.x, z: free.z }]
  })
}
