import { Spherical, Vector3 } from 'three'
import { isRecord, readStoredJson, writeStored } from '@/platform/pageStorage.ts'

export type Point = readonly [x: number, y: number, z: number]

/** Where the camera stands and what it looks at. */
export type CameraView = { readonly pos: Point; readonly target: Point }

export type CameraLimits = {
  /** Between the camera and its target. */
  readonly minDistance: number
  readonly maxDistance: number
  /** Angles from the upward vertical through the target. */
  readonly minPolar: number
  readonly maxPolar: number
  /** How far the target may move along x and z when no bounds are given. */
  readonly panPad: number
}

/** The part of the ground that the target may not leave. */
export type GroundBounds = {
  readonly minX: number
  readonly maxX: number
  readonly minZ: number
  readonly maxZ: number
}

export const cameraLimits: CameraLimits = {
  minDistance: 4,
  maxDistance: 26,
  minPolar: 0.2,
  // A little above the ground, so that nothing is ever seen from below.
  maxPolar: 1.43,
  panPad: 4,
}

/** From the front right, a third of the way up: both walls of a room at x = 0 and z = 0 stay behind what stands in it. */
const homeDirection = new Vector3(0.68, 0.7, 0.86).normalize()

export function homeCameraPosition(target: Point, distance: number): Point {
  const [x, y, z] = homeDirection.toArray().map((part, axis) => target[axis]! + part * distance)
  return [x!, y!, z!]
}

const clamp = (value: number, min: number, max: number): number => Math.min(max, Math.max(min, value))

export const clampToBounds = ([x, y, z]: Point, { minX, maxX, minZ, maxZ }: GroundBounds): Point => [
  clamp(x, minX, maxX),
  y,
  clamp(z, minZ, maxZ),
]

/** A remembered view as it may be shown now: its target inside the bounds, its distance and angle inside the limits. */
export function clampCameraView(
  view: CameraView | null,
  limits: Omit<CameraLimits, 'panPad'>,
  bounds: GroundBounds,
): CameraView | null {
  if (!view) return null
  const offset = new Vector3(...view.pos).sub(new Vector3(...view.target))
  if (offset.lengthSq() < 0.000001) return null
  const ball = new Spherical().setFromVector3(offset)
  ball.radius = clamp(ball.radius, limits.minDistance, limits.maxDistance)
  ball.phi = clamp(ball.phi, limits.minPolar, limits.maxPolar)
  const target = clampToBounds(view.target, bounds)
  const pos = new Vector3(...target).add(offset.setFromSpherical(ball)).toArray()
  return [...pos, ...target].every(Number.isFinite) ? { pos, target } : null
}

const storageKey = (key: string) => `game_camera_${key}`

const isPoint = (value: unknown): value is Point =>
  Array.isArray(value) && value.length === 3 && value.every(Number.isFinite)

export function loadCameraView(key: string | undefined): CameraView | null {
  const stored = key ? readStoredJson(storageKey(key)) : undefined
  if (!isRecord(stored) || stored.v !== 1 || !isPoint(stored.pos) || !isPoint(stored.target)) return null
  return { pos: stored.pos, target: stored.target }
}

const rounded = (point: Point) => point.map((part) => Math.round(part * 1000) / 1000)

export function saveCameraView(key: string | undefined, pos: Point, target: Point): void {
  if (!key || ![...pos, ...target].every(Number.isFinite)) return
  writeStored(storageKey(key), JSON.stringify({ v: 1, pos: rounded(pos), target: rounded(target) }))
}
