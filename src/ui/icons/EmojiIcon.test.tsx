import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { EmojiIcon } from './EmojiIcon.tsx'
import { Check } from './icons.tsx'

test.each([
  ['🎯', 'Target'],
  ['❤', 'Heart'],
  ['❤\uFE0F', 'Heart'],
  [' 📚 ', 'BookOpen'],
  ['🚶\u200D♂', 'Footprints'],
  ['🚶\u200D♂\uFE0F', 'Footprints'],
  ['🚶♂\uFE0F', 'Footprints'],
  ['👨\u200D👩\u200D👧', 'Users'],
  ['🦖', 'Sparkles'],
  ['reading', 'Sparkles'],
  ['constructor', 'Sparkles'],
])('%j is drawn as %s', (emoji, name) => {
  expect(renderToStaticMarkup(<EmojiIcon e={emoji} />)).toContain(
    `class="app-icon app-icon-${name} app-emoji"`,
  )
})

test.each(['', null, undefined])('nothing is drawn for %j', (emoji) => {
  expect(renderToStaticMarkup(<EmojiIcon e={emoji} />)).toBe('')
})

test.each([
  [{}, 'aria-hidden="true"', 'role='],
  [{ 'aria-label': 'Done' }, 'aria-label="Done"', 'aria-hidden'],
  [{ title: 'Done' }, 'aria-label="Done"', 'aria-hidden'],
  [{ size: 48, strokeWidth: 2 }, 'stroke-width="2"', 'NaN'],
  [{ size: 48, strokeWidth: 2, absoluteStrokeWidth: true }, 'stroke-width="1"', 'NaN'],
  [{ size: '2em', strokeWidth: 2, absoluteStrokeWidth: true }, 'stroke-width="2"', 'NaN'],
])('an icon with %j has %s', (props, present, absent) => {
  const markup = renderToStaticMarkup(<Check {...props} />)
  expect(markup).toContain(present)
  expect(markup).not.toContain(absent)
})
