import { expect, test } from 'vitest'
import { parseVaseId, rareTint, vaseItemId, vaseVariant } from './vases.ts'

test('the rare picks of a plant are the same everywhere', () => {
  const picks = [1, 2, 3, 4, 5, 6, 7, 8]
  expect(picks.filter((pick) => vaseVariant('starter-sunflower', pick) === 'rare')).toEqual([2, 8])
})

test('a vase is read back from its id', () => {
  expect(parseVaseId(vaseItemId('tulip', 'rare'))).toEqual({ species: 'tulip', variant: 'rare' })
  expect(parseVaseId('vase:tulip:other')).toEqual({ species: 'tulip', variant: 'common' })
  expect(['vase:', 'room-lamp', null].map(parseVaseId)).toEqual([null, null, null])
})

test.each([
  ['#f4c430', '#ff563f'],
  ['#6f9be0', '#7cedea'],
  ['#FFFFFF', '#ebeaeb'],
  ['abc', 'abc'],
])('the rare colour of %s is %s', (colour, rare) => {
  expect(rareTint(colour)).toBe(rare)
})
