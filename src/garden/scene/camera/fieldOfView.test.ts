/*
 * Computes the opening angle for a box on the ground at three picture shapes and allows two
 * degrees of play. It then projects the corners through a real camera with that angle, so the
 * formula is checked against three.js itself.
 */
import { PerspectiveCamera, Vector3 } from 'three'
import { expect, test } from 'vitest'
import { homeCameraPosition, type Point } from './cameraView.ts'
import { cornersOf, fieldOfView } from './fieldOfView.ts'

test.each([
  ['a wide picture keeps its angle', 2.1, 36],
  ['a square one opens up', 1, 46],
  ['a tall one opens further', 0.7, 62],
])('%s, and every corner is seen', (_, aspect, expected) => {
  const target: Point = [5.5, 0.6, 3]
  const position = homeCameraPosition(target, 17)
  const corners = cornersOf({ minX: 0, maxX: 11, minZ: 0, maxZ: 6 }, 3)
  const angle = fieldOfView(position, target, corners, aspect, 36)
  expect(Math.abs(angle - expected)).toBeLessThan(2)

  const camera = new PerspectiveCamera(angle, aspect)
  camera.position.set(...position)
  camera.lookAt(...target)
  camera.updateMatrixWorld()
  for (const corner of corners) {
    // Projected x and y run from -1 to 1 across the picture, so below 1 is inside its edges.
    const { x, y } = new Vector3(...corner).project(camera)
    expect(Math.max(Math.abs(x), Math.abs(y))).toBeLessThan(1)
  }
})
