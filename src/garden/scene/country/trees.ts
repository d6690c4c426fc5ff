/*
 * Builds the trees and the bush out of simple solids, each merged into one shape so that it can be
 * drawn as a single geometry. Foliage comes from `crown`, which bends the normals of its balls
 * until they shade as one mass; the spruce has wavy cones instead. Blossoms and petals are set by
 * formulas without chance, so a shape is the same whenever it is made.
 */
import { CylinderGeometry, Vector3 } from 'three'
import { ball, merged, pole, type Shape, type Tint, tinted } from '../shapes/shapes.ts'

/** Soft tiers round a short trunk. */
export function spruce(): Shape {
  const tier = (radius: number, height: number, y: number, tint: readonly [string, string]) => {
    const shape = new CylinderGeometry(0.06, radius, height, 11, 3)
    shape.deleteAttribute('uv')
    const corners = shape.getAttribute('position')
    for (let corner = 0; corner < corners.count; corner += 1) {
      const [x, z] = [corners.getX(corner), corners.getZ(corner)]
      // The rings lie at a half and a sixth of the height above and below the middle, so just the
      // bottom edge counts as low.
      const low = corners.getY(corner) < -height * 0.4 ? 1 : 0
      // Five waves round the tree, up to 7% in or out. Adding `y` shifts them from tier to tier,
      // so the bulges do not sit on top of each other.
      const wave = 1 + 0.07 * Math.sin(Math.atan2(z, x) * 5 + y * 7)
      corners.setXYZ(
        corner,
        x * wave * (1 - low * 0.08),
        corners.getY(corner) + low * 0.05 * Math.sin(Math.atan2(z, x) * 5),
        z * wave * (1 - low * 0.08),
      )
    }
    // The corners have moved, so the normals of the plain cone no longer fit.
    shape.computeVertexNormals()
    return tinted(shape, tint).translate(0, y, 0)
  }
  // The tiers overlap: the lowest spans about 0.48 to 1.63, the next 1.15 to 2.15 and the top 1.75
  // to 2.65. This hides the narrow end of each lower one.
  return merged([
    pole(0.11, 0.16, 0.7, ['#5d3f2b', '#8a6244'], { p: [0, 0.3, 0] }, 8),
    tier(0.95, 1.15, 1.05, ['#3f7d4a', '#7db266']),
    tier(0.74, 1, 1.65, ['#478a4e', '#8cc06d']),
    tier(0.5, 0.9, 2.2, ['#519653', '#a5d07a']),
  ])
}

/** A round tree for the distance. */
export const leafTree = (): Shape =>
  merged([
    pole(0.1, 0.15, 0.8, ['#5d3f2b', '#8a6244'], { p: [0, 0.35, 0] }, 6),
    crown(
      [
        [0, 1.5, 0, 0.72],
        [0.5, 1.15, 0.15, 0.5],
        [-0.42, 1.2, 0.3, 0.5],
        [-0.1, 1.2, -0.48, 0.5],
      ],
      ['#4b8a4c', '#a9cf78'],
      8,
    ),
  ])

/** Balls of leaves or blossoms that the light takes for one soft cloud. */
export function crown(
  puffs: readonly (readonly [x: number, y: number, z: number, size: number])[],
  tint: Tint,
  around = 12,
): Shape {
  // Tinted after merging, so that `tinted` is given the whole cloud and not one ball at a time.
  const cloud = tinted(
    merged(puffs.map(([x, y, z, size]) => ball(size, '#ffffff', { p: [x, y, z] }, around))),
    tint,
  )
  // Needs the bounding box to be there already; without it this line throws.
  const { x, y, z } = cloud.boundingBox!.getCenter(new Vector3())
  const corners = cloud.getAttribute('position')
  const normals = cloud.getAttribute('normal')
  const normal = new Vector3()
  const outwards = new Vector3()
  for (let corner = 0; corner < corners.count; corner += 1) {
    // Measured from 0.3 below the middle, which tips the normals upwards and makes the crown catch
    // more light from above.
    outwards
      .fromBufferAttribute(corners, corner)
      .sub({ x, y: y - 0.3, z })
      .normalize()
    // The direction from the middle outweighs the ball's own normal. Own (1, 0, 0) and outward (0,
    // 1, 0) give about (0.41, 0.91, 0), so single balls show only faintly.
    normal.fromBufferAttribute(normals, corner).multiplyScalar(0.45).add(outwards).normalize()
    normals.setXYZ(corner, normal.x, normal.y, normal.z)
  }
  return cloud
}

/** An old fruit tree in blossom. */
export function blossomTree(): Shape {
  // Petals on the grass. The square root keeps them from crowding at the trunk: they lie from 0.3
  // to about 1.54 away, turned by roughly the golden angle each time.
  const fallen = Array.from({ length: 46 }, (_, index) => {
    const [angle, reach] = [index * 2.4, 0.3 + 1.25 * Math.sqrt(index / 46)]
    return ball(
      0.035,
      '#ffd9e0',
      { p: [reach * Math.cos(angle), 0.02, reach * Math.sin(angle)], scale: [1, 0.25, 0.7] },
      5,
    )
  })
  return merged([
    pole(0.11, 0.2, 1.1, ['#5b4032', '#8d6a52'], { p: [0, 0.5, 0], rot: [0, 0, 0.06] }, 9),
    pole(0.05, 0.1, 0.8, ['#6b4c3b', '#8d6a52'], { p: [0.24, 1.2, 0.02], rot: [0, 0, -0.7] }, 7),
    pole(0.05, 0.09, 0.8, ['#6b4c3b', '#8d6a52'], { p: [-0.26, 1.2, 0.06], rot: [0.15, 0, 0.6] }, 7),
    crown(
      [
        [0, 1.95, 0, 0.62],
        [0.55, 1.62, 0.1, 0.5],
        [-0.55, 1.65, 0.16, 0.52],
        [0.08, 1.6, 0.5, 0.48],
        [0.02, 1.62, -0.5, 0.48],
        [0.36, 2.05, -0.26, 0.4],
        [-0.34, 2.12, -0.1, 0.4],
        [0.24, 2.1, 0.34, 0.36],
        [0.82, 1.5, -0.18, 0.3],
        [-0.84, 1.52, -0.1, 0.3],
        [-0.3, 1.48, 0.58, 0.3],
        [0.1, 2.4, 0.02, 0.34],
        [-0.5, 1.9, 0.4, 0.28],
        [0.62, 1.92, 0.26, 0.26],
      ],
      ['#e08ba3', '#fff0f1'],
    ),
    ...fallen,
  ])
}

/** A round bush with a few blossoms. */
export function bush(): Shape {
  const leaves = crown(
    [
      [0, 0.3, 0, 0.42],
      [0.34, 0.22, 0.1, 0.3],
      [-0.3, 0.24, 0.14, 0.32],
      [0.05, 0.22, -0.3, 0.3],
      [0.06, 0.2, 0.34, 0.28],
      [0.26, 0.42, -0.1, 0.24],
    ],
    ['#3d7a4a', '#9fce74'],
  )
  // Blossoms climb in a spiral that narrows with the curve of the bush, from a reach of about 0.51
  // at the bottom to 0.13 at the top.
  const blossoms = Array.from({ length: 16 }, (_, index) => {
    const angle = index * 2.4
    const rise = 0.25 + 0.035 * index
    // From index 14 on the difference is negative; the floor of 0.02 keeps the root from giving
    // NaN.
    const reach = Math.sqrt(Math.max(0.02, 0.3 - (rise - 0.25) ** 2 * 1.3)) * 0.93
    return ball(
      0.045,
      ['#f2a3b5', '#fff1ee'],
      { p: [reach * Math.cos(angle), rise * 0.95, reach * Math.sin(angle)] },
      6,
    )
  })
  return merged([leaves, ...blossoms])
}
