/*
 * Makes the small things of the meadow and says how bright the meadow is at a place. Grass and
 * flowers are bare triangles built by `groundLit`, with normals straight up, so light falls on
 * them as on level ground. Their whitish vertex colours leave room for the tint that each copy
 * brings. The rock is a ball pushed out of shape by the same noise that shades the meadow, so it
 * comes out alike each time.
 */
import { BufferAttribute, BufferGeometry, Color, IcosahedronGeometry } from 'three'
import { mergeGeometries, mergeVertices } from 'three/examples/jsm/utils/BufferGeometryUtils.js'
import { ball, placed, type Shape, tinted, type Triple } from '../shapes/shapes.ts'
import { noise } from './noise.ts'

/** How bright the meadow is at a place, about 1. */
export const meadowLight = (x: number, z: number): number =>
  0.8 + 0.22 * noise(x / 3.1 + 9, z / 3.1) + 0.1 * noise(x * 1.7, z * 1.7 + 30)

/**
 * Triangles that take the light of the ground below them, so that grass and meadow are one. White, or nearly: each copy
 * brings its own colour.
 */
function groundLit(
  triangles: readonly (readonly [Triple, Triple, Triple])[],
  tints: readonly string[],
): Shape {
  const shape = new BufferGeometry()
  const corners = triangles.flat()
  shape.setAttribute('position', new BufferAttribute(new Float32Array(corners.flat()), 3))
  shape.setAttribute('normal', new BufferAttribute(new Float32Array(corners.flatMap(() => [0, 1, 0])), 3))
  // Tints go round by corner. Three of them colour the corners of each triangle in order, as with
  // the dark feet and white tip of a blade; a single one colours everything.
  const colours = corners.flatMap((_, corner) => new Color(tints[corner % tints.length]).toArray())
  shape.setAttribute('color', new BufferAttribute(new Float32Array(colours), 3))
  return shape
}

/** A handful of grass. */
export function tuft(): Shape {
  const blades = Array.from({ length: 8 }, (_, index) => {
    // 2.4 radians is close to the golden angle, so blades do not line up in rows.
    const angle = index * 2.4
    const [x, z] = [Math.cos(angle), Math.sin(angle)]
    const foot = 0.03 + 0.012 * index
    // Outer blades are shorter: the first stands at 0.03 and is 0.2 tall, the last at 0.114 and
    // 0.123.
    const tall = 0.2 - 0.011 * index
    const [left, right, tip]: readonly Triple[] = [
      [foot * x - 0.017 * z, 0, foot * z + 0.017 * x],
      [foot * x + 0.017 * z, 0, foot * z - 0.017 * x],
      [(foot + 0.07) * x, tall, (foot + 0.07) * z],
    ]
    // Each blade is there twice, wound both ways, because the material draws front faces only.
    return [
      [left!, right!, tip!],
      [right!, left!, tip!],
    ] as const
  })
  return groundLit(blades.flat(), ['#eef1e8', '#eef1e8', '#ffffff'])
}

/** A small flower of the meadow, seen from above. */
export function wildflower(): Shape {
  const height = 0.15
  const petals = Array.from({ length: 6 }, (_, index) => {
    // A petal fills 0.86 of its sixth: about 52 of 60 degrees, which leaves a gap of 8.
    const [from, to] = [index, index + 0.86].map((step) => (step / 6) * Math.PI * 2)
    // `to` comes before `from` so that the triangle faces up; the other way round it would be
    // invisible from above.
    return [
      [0, height, 0],
      [0.075 * Math.cos(to!), height + 0.018, 0.075 * Math.sin(to!)],
      [0.075 * Math.cos(from!), height + 0.018, 0.075 * Math.sin(from!)],
    ] as const
  })
  const heart = Array.from({ length: 5 }, (_, index) => {
    const [from, to] = [index, index + 1].map((step) => (step / 5) * Math.PI * 2)
    return [
      [0, height + 0.04, 0],
      [0.024 * Math.cos(to!), height + 0.024, 0.024 * Math.sin(to!)],
      [0.024 * Math.cos(from!), height + 0.024, 0.024 * Math.sin(from!)],
    ] as const
  })
  return mergeGeometries([
    groundLit(petals, ['#e9e3ea', '#ffffff', '#ffffff']),
    groundLit(heart, ['#f3b62c']),
  ])
}

export function rock(): Shape {
  const shape = new IcosahedronGeometry(0.36, 1)
  // Corners can merge only if all their attributes agree. Without `uv` and `normal` the faces
  // share corners, which keeps the rock closed and its shading smooth.
  shape.deleteAttribute('uv')
  shape.deleteAttribute('normal')
  const joined = mergeVertices(shape)
  const corners = joined.getAttribute('position')
  for (let corner = 0; corner < corners.count; corner += 1) {
    // Between 0.82 and 1.18, so a corner ends 0.30 to 0.42 from the middle before the height is
    // flattened to 0.7.
    const push =
      0.82 + 0.36 * noise(corners.getX(corner) * 5 + 7, corners.getZ(corner) * 5 + corners.getY(corner) * 3)
    corners.setXYZ(
      corner,
      corners.getX(corner) * push,
      corners.getY(corner) * push * 0.7,
      corners.getZ(corner) * push,
    )
  }
  joined.computeVertexNormals()
  return tinted(joined, ['#a08f7f', '#e6dac6']).translate(0, 0.08, 0)
}

/** A flat stone to step on. */
export const steppingStone = (): Shape =>
  placed(ball(0.36, ['#a79c8b', '#ddd2bf'], {}, 11), { scale: [1, 0.16, 0.82], p: [0, 0.01, 0] })
