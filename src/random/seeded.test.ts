import { expect, test } from 'vitest'
import { fnv1a, seededRandom } from './seeded.ts'

test('hashes like every other FNV-1a', () => {
  expect(['', 'a', 'abc'].map(fnv1a)).toEqual([0x811c9dc5, 0xe40c292c, 0x1a47e90b])
})

test('draws like every other Mulberry32', () => {
  const draw = seededRandom(1)
  expect([draw(), draw(), draw()]).toEqual([0.6270739405881613, 0.002735721180215478, 0.5274470399599522])
})
