import { renderToStaticMarkup } from 'react-dom/server'
import { expect, it } from 'vitest'
import { badges } from '../badges/badges.ts'
import { BadgeEmblem } from './BadgeEmblem.tsx'
import { emblemPaths } from './emblemPaths.ts'
import { rayPaths, starPath } from './motifs/shapes.ts'

it('draws every badge of the catalogue, and no two alike', () => {
  expect(Object.keys(emblemPaths).sort()).toEqual(badges.map(({ id }) => id).sort())
  const drawings = Object.values(emblemPaths).map((motif) => motif.join(' '))
  expect(new Set(drawings).size).toBe(badges.length)
  expect(drawings.filter((drawing) => /NaN|undefined/.test(drawing))).toEqual([])
})

it('keeps the place of an unknown badge free', () => {
  expect(renderToStaticMarkup(<BadgeEmblem id="constructor" />)).toMatch(
    /width="34" height="34"[^>]*><\/svg>/,
  )
})

it('builds stars and rays from their first corner on', () => {
  expect(starPath(24, 24, 8)).toMatch(/^M24\.0 16\.0L26\.1 21\.1L/)
  const rays = rayPaths(24, 24, 13, 19, 8)
  expect(rays).toHaveLength(8)
  expect(rays[0]).toBe('M37.0 24.0L43.0 24.0')
})
