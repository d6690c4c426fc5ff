import { expect, test } from 'vitest'
import { safeName } from './pdf.ts'

test.each([
  ['Notes: week 1/2', 'Notes week 1 2.pdf'],
  ['Report.PDF', 'Report.PDF'],
  [undefined, 'export.pdf'],
  ['  \u0000/\\ ', 'export.pdf'],
  ['x'.repeat(100), `${'x'.repeat(80)}.pdf`],
])('the file name for %j', (suggested, expected) => {
  expect(safeName(suggested)).toBe(expected)
})
