/*
 * Tries the edges of the night: 20 is still evening, 21 and 3 are night, 4 is morning.
 */
import { expect, test } from 'vitest'
import { sceneHour } from './sceneHour.ts'

test.each([
  [8, 'morning'],
  [14, 'day'],
  [18, 'evening'],
  [20, 'evening'],
  [21, 'night'],
  [3, 'night'],
  [4, 'morning'],
] as const)('at %i o’clock it is %s in the garden', (hour, expected) => {
  expect(sceneHour({ now: new Date(2026, 2, 11, hour) })).toBe(expected)
})
