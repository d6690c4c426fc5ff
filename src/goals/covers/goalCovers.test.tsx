/*
 * Pins down how a stored cover becomes a picture or a scene, and what the scenes draw. The first
 * tests call `resolveGoalCover` directly; the others render to static markup and compare texts, so
 * no browser is needed. Many expected values are exact, and a change to the preset order, the
 * random numbers or the rounding shows up here.
 */
import { renderToStaticMarkup } from 'react-dom/server'
import { describe, expect, it, test } from 'vitest'
import { goalCoverPresets, resolveGoalCover, type CoverValue } from './coverPresets.ts'
import { GoalCover } from './GoalCover.tsx'
import { GoalCoverArt } from './GoalCoverArt.tsx'
import { ridgePath } from './landforms.ts'

const picture = 'data:image/webp;base64,UklGRg=='
/**
 * The hash of "abc" leaves 11 when divided by the 12 presets, and the sea stands at index 11.
 * Adding or moving presets changes this.
 */
const byDefault = { kind: 'preset', id: 'sea', chosen: false }

test.each<[CoverValue, unknown]>([
  [{ cover: 'preset:lake' }, { kind: 'preset', id: 'lake', chosen: true }],
  [{ cover: null }, byDefault],
  [{ cover: '' }, byDefault],
  [{ cover: 'preset:volcano' }, byDefault],
  [{ cover: 'preset:constructor' }, byDefault],
  [{ cover: 'data:image/gif;base64,R0lGOD==' }, byDefault],
  [{ cover: 'data:image/svg+xml;base64,PHN2Zz4=' }, byDefault],
  [{ cover: `${picture}"onload="` }, byDefault],
  [{ cover: `${picture}\n` }, byDefault],
  [{ cover: 'data:image/png;base64,' }, byDefault],
  [{ cover: picture }, { kind: 'image', src: picture, pos: 50 }],
  [
    { cover: picture, cover_pos: null },
    { kind: 'image', src: picture, pos: 50 },
  ],
  [
    { cover: picture, cover_pos: 140 },
    { kind: 'image', src: picture, pos: 100 },
  ],
  [
    { cover: picture, cover_pos: -5 },
    { kind: 'image', src: picture, pos: 0 },
  ],
  [
    { cover: picture, cover_pos: 33.6 },
    { kind: 'image', src: picture, pos: 34 },
  ],
])('the cover %o', (value, drawn) => {
  // Whatever is no known preset and no well-formed JPEG, WebP or PNG data URL falls back to the
  // default with `chosen` false. Positions are rounded and held within 0 to 100: 33.6 gives 34,
  // 140 gives 100 and -5 gives 0.
  expect(resolveGoalCover({ id: 'abc', title: 'Sail', ...value })).toEqual(drawn)
})

test('the default scene follows the id, then the title', () => {
  const sceneOf = (goal: object) => resolveGoalCover(goal)
  // With an id the title has no say; without one, the same text as a title leads to the same
  // scene.
  expect(sceneOf({ id: 'abc', title: 'Renamed' })).toEqual(byDefault)
  expect(sceneOf({ title: 'abc' })).toEqual(byDefault)
  expect(sceneOf({})).toEqual({ ...byDefault, id: 'sunrise' })
})

describe('the scenes', () => {
  const draw = (id: string) => renderToStaticMarkup(<GoalCoverArt id={id} />)

  it('draws the mountains for an unknown scene', () => {
    expect(draw('constructor')).toBe(draw('mountain'))
    // Twelve different drawings for twelve presets: no two ids may share a scene, and a new preset
    // raises the number.
    expect(new Set(goalCoverPresets.map(({ id }) => draw(id))).size).toBe(12)
  })

  // A number drawn more or in another order would move every star and tree after it.
  it('keeps each star, speck and tree in its place', () => {
    const night = draw('night')
    // Only circles with these attributes in this order are counted. The first and the last are
    // compared in full, so a shift anywhere in the sequence shows at the end.
    const stars = night.match(/<circle cx="[\d.]+" cy="[\d.]+" r="[\d.]+" opacity="[\d.]+"/g)!
    expect(stars).toHaveLength(90)
    expect(stars[0]).toBe('<circle cx="518.7" cy="67.1" r="0.9" opacity="0.52"')
    expect(stars[89]).toBe('<circle cx="1088.7" cy="123.1" r="0.6" opacity="0.28"')
    expect(draw('sprout')).toContain('<circle cx="821.1" cy="168.2" r="2.4"')
    expect(draw('pines')).toContain('M1138.4 118.9L')
  })

  it.each(goalCoverPresets)('two covers of $id on one page share no gradient or mask', ({ id }) => {
    // Both covers are rendered into one page because SVG ids count for the whole document: a
    // repeated one would make the second cover use the gradient of the first.
    const page = renderToStaticMarkup(
      <>
        <GoalCoverArt id={id} />
        <GoalCover goal={{ cover: `preset:${id}` }} />
      </>,
    )
    const ids = [...page.matchAll(/ id="([^"]+)"/g)].map((match) => match[1]!)
    const used = [...page.matchAll(/url\(#([^)]+)\)/g)].map((match) => match[1]!)
    expect(new Set(ids).size).toBe(ids.length)
    // Compared both ways: each reference finds its definition, and no definition is left unused. A
    // scene with neither gives two empty sets.
    expect(new Set(used)).toEqual(new Set(ids))
  })
})

test('bumps lift a ridge, waves ripple it, and its area reaches the floor', () => {
  // A phase of a quarter turn makes the wave a cosine. At x 0 it lifts the base by 5, from 150 to
  // 145; at 300 it is zero and the hill is too far off to count; at 600 the hill takes 40 and the
  // wave gives back 5, which leaves 115.
  const { line, area } = ridgePath(150, [[600, 40, 100]], [[5, 1200, Math.PI / 2]], 200)
  const points = line.slice(1).split('L')
  // One point every 10 units from 0 to 1200, both ends included.
  expect(points).toHaveLength(121)
  expect([points[0], points[30], points[60]]).toEqual(['0 145', '300 150', '600 115'])
  expect(area).toBe(`${line}L1200 200L0 200Z`)
})
