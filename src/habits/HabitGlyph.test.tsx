import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { HabitGlyph } from './HabitGlyph.tsx'

const draw = (emoji: string | null, progress?: number) =>
  renderToStaticMarkup(<HabitGlyph emoji={emoji} {...(progress === undefined ? {} : { progress })} />)

test.each([
  [undefined, 0],
  [-2, 0],
  [Number.NaN, 0],
  [0.01, 1],
  [0.99, 1],
  [1, 2],
  [7, 2],
])('a sprout at %s has %i filled leaves', (progress, filled) => {
  expect(draw('🌱', progress).match(/fill="currentColor"/g) ?? []).toHaveLength(filled)
})

test('only a habit with an emoji of its own shows it', () => {
  expect(draw(null)).toBe(draw('🌱'))
  expect(draw('📚')).not.toBe(draw('🌱'))
})
