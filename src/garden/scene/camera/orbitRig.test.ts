// @vitest-environment happy-dom
import { PerspectiveCamera } from 'three'
import { beforeEach, expect, test, vi } from 'vitest'
import { startOrbitRig, type OrbitRigSetup } from './orbitRig.ts'

// Vitest runs the function returned here after the test, so the stubbed `matchMedia` does not
// outlive it.
beforeEach(() => {
  // Views are remembered in `localStorage`; one left by an earlier test would change where the
  // next rig starts.
  localStorage.clear()
  // Moves then jump to their end.
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  return () => vi.unstubAllGlobals()
})

function start(changes: Partial<OrbitRigSetup> = {}) {
  const camera = new PerspectiveCamera()
  camera.position.set(0, 3, 8)
  const requestFrame = vi.fn()
  const rig = startOrbitRig({
    camera,
    element: document.createElement('div'),
    requestFrame,
    target: [0, 0, 0],
    homePos: [0, 3, 8],
    limits: { minDistance: 4, maxDistance: 12, minPolar: 0.2, maxPolar: 1.4 },
    bounds: { minX: -2, maxX: 2, minZ: -2, maxZ: 2 },
    enabled: true,
    persistKey: 'garden',
    ...changes,
  })
  // Adding 0 turns -0 into 0, which `toEqual` would otherwise tell apart.
  const place = () => camera.position.toArray().map((part) => Math.round(part * 100) / 100 + 0)
  return { ...rig, camera, requestFrame, place }
}

test('turns in quarters to either side, and home again', () => {
  const { api, place, requestFrame } = start()
  // The rig already asks for a frame while starting; forgetting that call makes the check below
  // count the turn alone.
  requestFrame.mockClear()
  api.rotate(Math.PI / 2)
  expect(place()).toEqual([8, 3, 0])
  expect(requestFrame).toHaveBeenCalled()
  api.rotate(-Math.PI)
  expect(place()).toEqual([-8, 3, 0])
  api.reset()
  expect(place()).toEqual([0, 3, 8])
})

test('zooms as far as the limits', () => {
  const { api, camera } = start()
  // The start is about 8.54 from the target. Twelve steps of 0.8 would lead to about 0.59, far
  // below the limit of 4.
  for (let press = 0; press < 12; press++) api.zoom(0.8)
  expect(camera.position.length()).toBeCloseTo(4)
  for (let press = 0; press < 12; press++) api.zoom(1.25)
  expect(camera.position.length()).toBeCloseTo(12)
})

test('a view that was just changed is kept when the page is left, and shown at the next visit', () => {
  const first = start()
  first.api.rotate(Math.PI / 2)
  // The save is still waiting for its timer, so `stop` is what writes the view.
  expect(localStorage.getItem('game_camera_garden')).toBeNull()
  first.stop()
  const second = start()
  expect(second.place()).toEqual([8, 3, 0])
  // Home is `homePos`, not the remembered view this rig started with.
  second.api.reset()
  expect(second.place()).toEqual([0, 3, 8])
})
