import { Box3, BufferAttribute, BufferGeometry, MeshBasicMaterial, PlaneGeometry, Vector3 } from 'three'
import { merged, type Shape, type Triple } from '@/garden/scene/shapes/shapes.ts'
import { shared } from '@/garden/scene/shapes/shared.ts'

export const shadeMaterial = (): MeshBasicMaterial =>
  shared(
    'room shade',
    () => new MeshBasicMaterial({ vertexColors: true, transparent: true, opacity: 0.28, depthWrite: false }),
  )

const steps = 12
const aboveRugs = 0.032

/** A patch of shade that fades out towards its edges. */
function patchOf(width: number, depth: number): Shape {
  const patch = new PlaneGeometry(width, depth, steps, steps).rotateX(-Math.PI / 2)
  const corners = patch.getAttribute('position')
  const colours = new Float32Array(corners.count * 4)
  const fade = (share: number) => 1 - Math.abs(share) ** 3
  for (let corner = 0; corner < corners.count; corner += 1)
    colours[corner * 4 + 3] =
      (fade((corners.getX(corner) * 2) / width) * fade((corners.getZ(corner) * 2) / depth)) ** 1.5
  return patch.setAttribute('color', new BufferAttribute(colours, 4))
}

/** The soft dark on the floor under a model, without which it would seem to float. */
export function groundShade(model: Shape): Shape {
  const corners = model.getAttribute('position')
  const feet = new Box3()
  const corner = new Vector3()
  for (let index = 0; index < corners.count; index += 1) {
    corner.fromBufferAttribute(corners, index)
    if (corner.y < 0.2) feet.expandByPoint(corner)
  }
  const { x, z } = feet.getCenter(corner)
  const size = feet.getSize(new Vector3())
  return patchOf(size.x * 1.35 + 0.12, size.z * 1.35 + 0.12).translate(x, aboveRugs, z)
}

/** Shade along `edge` that fades out on its way `inwards`; seen from the side where edge x inwards points. */
function strip([x, y, z]: Triple, edge: Triple, inwards: Triple): Shape {
  const point = (along: number, away: number) =>
    [x, y, z].map((from, axis) => from + edge[axis]! * along + inwards[axis]! * away)
  const shape = new BufferGeometry()
  const corners = [point(0, 0), point(1, 0), point(0, 1), point(1, 1)]
  shape.setAttribute('position', new BufferAttribute(new Float32Array(corners.flat()), 3))
  const dark = [0.45, 0.45, 0, 0].flatMap((alpha) => [0, 0, 0, alpha])
  shape.setAttribute('color', new BufferAttribute(new Float32Array(dark), 4))
  return shape.setIndex([0, 1, 2, 1, 3, 2])
}

/** The dark that gathers where the floor and the two walls meet. */
export function cornerShade(width: number, depth: number, height: number): Shape {
  const reach = 0.8
  const near = 0.004
  return merged([
    strip([0, near, 0], [0, 0, depth], [reach, 0, 0]),
    strip([width, near, 0], [-width, 0, 0], [0, 0, reach]),
    strip([0, height, near], [0, -height, 0], [reach, 0, 0]),
    strip([near, 0, 0], [0, height, 0], [0, 0, reach]),
  ])
}
