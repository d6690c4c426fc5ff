import { Matrix4, Vector3 } from 'three'
import type { GroundBounds, Point } from './cameraView.ts'

/** The corners of a box that stands on the ground. */
export const cornersOf = ({ minX, maxX, minZ, maxZ }: GroundBounds, height: number): readonly Point[] =>
  [minX, maxX].flatMap((x) => [minZ, maxZ].flatMap((z) => [0, height].map((y): Point => [x, y, z])))

/** Between the outermost point and the edge of the picture. */
const air = 1.04

/**
 * How wide the camera has to open, in degrees from top to bottom, to see all the points in a picture of this shape; never
 * less than `least`.
 */
export function fieldOfView(
  position: Point,
  target: Point,
  points: readonly Point[],
  aspect: number,
  least: number,
): number {
  const eye = new Vector3(...position)
  const turn = new Matrix4().lookAt(eye, new Vector3(...target), new Vector3(0, 1, 0)).invert()
  const tangents = points.map((point) => {
    const { x, y, z } = new Vector3(...point).sub(eye).applyMatrix4(turn)
    return Math.max(Math.abs(y), Math.abs(x) / aspect) / -z
  })
  return Math.max(least, (2 * Math.atan(air * Math.max(...tangents)) * 180) / Math.PI)
}
