/*
 * Checks how a camera view is clamped, where the home position lies, and how views are stored and
 * read back. The clamping tests share one set of limits and bounds and need no browser. The
 * storage tests run against a map that stands in for localStorage and is emptied before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import {
  clampCameraView,
  homeCameraPosition,
  loadCameraView,
  saveCameraView,
  type Point,
} from './cameraView.ts'

const limits = { minDistance: 4, maxDistance: 10, minPolar: 0.2, maxPolar: 1.4 }
const bounds = { minX: 0, maxX: 6, minZ: 0, maxZ: 6 }
const near = (point: Point | undefined, expected: Point) =>
  expected.forEach((part, axis) => expect(point?.[axis]).toBeCloseTo(part, 5))

// In the third row the offset (0, 12, 16) is 20 long and shrinks to 10, giving (0, 6, 8). In the
// last, (0, 0.6, 0.8) is 1 long and grows to 4, giving (0, 2.4, 3.2).
test.each<[name: string, pos: Point, target: Point, newPos: Point, newTarget: Point]>([
  ['inside stays', [3, 4, 8], [3, 0, 3], [3, 4, 8], [3, 0, 3]],
  ['a target outside comes back and takes the camera along', [12, 4, 8], [9, 0, 3], [9, 4, 8], [6, 0, 3]],
  ['too far comes nearer on the same line', [3, 12, 19], [3, 0, 3], [3, 6, 11], [3, 0, 3]],
  ['too near goes back', [3, 0.6, 3.8], [3, 0, 3], [3, 2.4, 6.2], [3, 0, 3]],
])('a remembered view: %s', (_name, pos, target, newPos, newTarget) => {
  const view = clampCameraView({ pos, target }, limits, bounds)
  near(view?.pos, newPos)
  near(view?.target, newTarget)
})

test('a view from below the ground is lifted, one without a direction is forgotten', () => {
  // The offset (0, -3, 5) has a polar angle of about 2.11, which is cut to 1.4 and puts the camera
  // about 1 above the ground.
  const lifted = clampCameraView({ pos: [3, -3, 8], target: [3, 0, 3] }, limits, bounds)
  expect(lifted!.pos[1]).toBeGreaterThan(0)
  expect(clampCameraView({ pos: [3, 0, 3], target: [3, 0, 3] }, limits, bounds)).toBeNull()
  expect(clampCameraView(null, limits, bounds)).toBeNull()
})

test('home lies at its distance, above and in front of the walls at x = 0 and z = 0', () => {
  const target: Point = [3, 0.6, 3]
  // Comes to about (10.1, 7.9, 11.9).
  const [x, y, z] = homeCameraPosition(target, 13.5)
  expect(Math.hypot(x - 3, y - 0.6, z - 3)).toBeCloseTo(13.5)
  expect([x > 6, y > 3, z > 6]).toEqual([true, true, true])
})

const stored = new Map<string, string>()
beforeEach(() => {
  stored.clear()
  const localStorage = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => void stored.set(key, text),
  }
  vi.stubGlobal('window', { localStorage })
  // Vitest runs the returned function after each test, which takes the stubbed window away again.
  return () => vi.unstubAllGlobals()
})

test('a view is kept for its game, to the thousandth', () => {
  saveCameraView('room', [1.23456, 2, 3], [0, 0.5, 0])
  // Neither a coordinate that is not finite nor a missing key may write anything, so one entry is
  // left.
  saveCameraView('garden', [Number.NaN, 2, 3], [0, 0, 0])
  saveCameraView(undefined, [1, 2, 3], [0, 0, 0])
  expect([...stored]).toEqual([['game_camera_room', '{"v":1,"pos":[1.235,2,3],"target":[0,0.5,0]}']])
  expect(loadCameraView('room')).toEqual({ pos: [1.235, 2, 3], target: [0, 0.5, 0] })
})

test.each([
  '',
  '{',
  'null',
  '{"v":2,"pos":[1,2,3],"target":[0,0,0]}',
  '{"v":1,"pos":[1,"2",3],"target":[0,0,0]}',
])('what is no view is ignored: %s', (text) => {
  // Written past saveCameraView, which could not produce such texts.
  stored.set('game_camera_room', text)
  expect(loadCameraView('room')).toBeNull()
})
