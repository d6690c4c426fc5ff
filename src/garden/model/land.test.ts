import { expect, test } from 'vitest'
import {
  checkPlantSite,
  isExpansionSite,
  landBlockBounds,
  landExpansionSites,
  landTiles,
  ownedLandBlocks,
  parseLandPatchId,
} from './land.ts'

const land = (...ids: string[]) => ids.map((patch_id) => ({ patch_id, bought_at: null }))

test('the garden can grow on every side, up to its reach', () => {
  expect(landExpansionSites(ownedLandBlocks()).map(({ bx, bz, side }) => [bx, bz, side])).toEqual([
    [1, 0, 'east'],
    [-1, 0, 'west'],
    [0, 1, 'south'],
    [0, -1, 'north'],
  ])
  const long = ownedLandBlocks(land('p1@1,0', 'broken', 'p2@2,0'))
  expect(long).toHaveLength(3)
  expect(isExpansionSite(long, 3, 0)).toBe(false)
  expect(landBlockBounds(long)).toEqual({ minX: 0, maxX: 11, minZ: 0, maxZ: 3 })
})

test('only well-formed patch ids are land', () => {
  expect(parseLandPatchId('p1@-1,0')).toEqual({ n: 1, bx: -1, bz: 0 })
  expect(['p1@1', 'p@1,0', 'xp1@1,0'].map(parseLandPatchId)).toEqual([null, null, null])
})

test('planting needs own, free ground', () => {
  const tiles = landTiles(ownedLandBlocks())
  const plants = [{ id: 'a', x: 1, z: 1 }]
  expect(checkPlantSite({ x: 4, z: 0, plants, tiles }).reason).toBe('That ground is not yours yet')
  expect(checkPlantSite({ x: 1, z: 1, plants, tiles }).reason).toBe('Something is already growing here')
  expect(checkPlantSite({ x: 1, z: 1, plants, tiles, ignoreId: 'a' }).ok).toBe(true)
})
