import { expect, it } from 'vitest'
import { parkThought, unparkUndone } from './parkedThoughts.ts'

const thought = (id: string) => ({ id, text: id, at: '2026-03-04T09:00:00.000Z' })
const [a, b, c] = [thought('a'), thought('b'), thought('c')]

it('parks trimmed text and ignores blanks', () => {
  const at = { now: 0, newId: () => 'x' }
  expect(parkThought([], '  call Ada ', at)).toEqual([
    { id: 'x', text: 'call Ada', at: '1970-01-01T00:00:00.000Z' },
  ])
  expect(parkThought([a], '  ', at)).toEqual([a])
})

it.each([
  { index: 0, ids: 'bac' },
  { index: 1, ids: 'abc' },
  { index: 99, ids: 'acb' },
  { index: -3, ids: 'bac' },
  { index: undefined, ids: 'acb' },
])('puts a thought back at $index', ({ index, ids }) => {
  expect(
    unparkUndone([a, c], b, index)
      .map(({ id }) => id)
      .join(''),
  ).toBe(ids)
})

it('never holds a thought twice', () => {
  expect(unparkUndone([a, b], b, 0)).toEqual([a, b])
})
