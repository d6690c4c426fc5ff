import { BoxGeometry } from 'three'
import { mergeVertices } from 'three/examples/jsm/utils/BufferGeometryUtils.js'
import { box } from '../../../scene/shapes/box.ts'
import { type LandBlock, landBlockSize, tileKey } from '../../../model/land.ts'
import { ball, merged, type Shape, tinted } from '../../../scene/shapes/shapes.ts'
import { noise } from '../../../scene/country/noise.ts'
import { wood } from './woodTints.ts'

const side = 0.94
const height = 0.12
const cells = 10
export const soilTop = 0.09

/** A raked tile: furrows with soft shoulders, and a few crumbs. Nearly white, so that each tile brings its own brown. */
export function soilTile(): Shape {
  const slab = new BoxGeometry(side, height, side, cells, 1, cells)
  slab.deleteAttribute('uv')
  slab.deleteAttribute('normal')
  const shape = mergeVertices(slab)
  const corners = shape.getAttribute('position')
  for (let corner = 0; corner < corners.count; corner += 1) {
    if (corners.getY(corner) < 0) continue
    const [x, z] = [corners.getX(corner), corners.getZ(corner)]
    const rim = Math.max(Math.abs(x), Math.abs(z)) > side * 0.49 ? 1 : 0
    const furrow = Math.cos((z / side) * Math.PI * 2 * 3) * 0.016
    const clod = (noise(x * 9 + 40, z * 9 + 40) - 0.5) * 0.03
    corners.setY(corner, height / 2 + (rim ? -0.035 : furrow + clod))
    corners.setX(corner, x * (1 - rim * 0.02))
    corners.setZ(corner, z * (1 - rim * 0.02))
  }
  shape.computeVertexNormals()
  const crumbs = [
    [-0.3, 0.16, 0.03],
    [0.12, -0.33, 0.026],
    [0.34, 0.02, 0.022],
    [-0.1, 0.36, 0.03],
    [-0.36, -0.2, 0.02],
    [0.27, 0.31, 0.024],
  ].map(([x, z, size]) =>
    ball(size!, ['#b5aaa0', '#ffffff'], { p: [x!, height / 2 + 0.008, z!], scale: [1, 0.7, 1.2] }, 6),
  )
  return merged([tinted(shape, ['#8d8580', '#ffffff']), ...crumbs])
}

const board = 0.1

/** The boards that hold the bed together, with a post at every corner. */
export function bedFrame(blocks: readonly LandBlock[]): Shape {
  const owned = new Set(blocks.map(({ bx, bz }) => tileKey(bx, bz)))
  const posts = new Map<string, readonly [number, number]>()
  const parts: Shape[] = []
  for (const { bx, bz } of blocks) {
    const [x, z] = [bx * landBlockSize, bz * landBlockSize]
    const middle = landBlockSize / 2
    parts.push(
      box([landBlockSize, 0.04, landBlockSize], '#3f2a1d', {
        p: [x + middle, -0.015, z + middle],
        edge: 0.01,
      }),
    )
    for (const [dx, dz] of [
      [1, 0],
      [-1, 0],
      [0, 1],
      [0, -1],
    ] as const) {
      if (owned.has(tileKey(bx + dx, bz + dz))) continue
      const [edgeX, edgeZ] = [x + middle + dx * (middle + 0.03), z + middle + dz * (middle + 0.03)]
      // Two boards to a side, since nobody has one that long.
      for (const half of [-1, 1]) {
        const along = (half * landBlockSize) / 4
        const size = landBlockSize / 2 - 0.02
        const lift = noise(edgeX + half, edgeZ) * 0.025
        parts.push(
          box(dx === 0 ? [size, 0.17 + lift, board] : [board, 0.17 + lift, size], wood.bed, {
            p: dx === 0 ? [edgeX + along, 0, edgeZ] : [edgeX, 0, edgeZ + along],
          }),
        )
      }
      for (const end of [-1, 1]) {
        const [postX, postZ] =
          dx === 0 ? [edgeX + end * (middle + 0.03), edgeZ] : [edgeX, edgeZ + end * (middle + 0.03)]
        posts.set(`${Math.round(postX)},${Math.round(postZ)}`, [postX, postZ])
      }
    }
  }
  for (const [x, z] of posts.values())
    parts.push(box([0.15, 0.25, 0.15], wood.post, { p: [x, 0, z], edge: 0.03 }))
  return merged(parts)
}
