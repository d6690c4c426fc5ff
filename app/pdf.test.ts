import { expect, test, vi } from 'vitest'
import { exportPdf, safeName } from './pdf.ts'
import type { Shell } from './shell/Shell.ts'

test.each([
  ['Notes: week 1/2', 'Notes week 1 2.pdf'],
  ['Report.PDF', 'Report.PDF'],
  [undefined, 'export.pdf'],
  ['  \u0000/\\ ', 'export.pdf'],
  ['x'.repeat(100), `${'x'.repeat(80)}.pdf`],
])('the file name for %j', (suggested, expected) => {
  expect(safeName(suggested)).toBe(expected)
})

test('a PDF that no browser could print blames no folder', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const gone = Object.assign(new Error('spawn chromium'), { code: 'ENOENT' })
  const shell = { printToPdf: () => Promise.reject(gone) } as unknown as Shell
  expect(await exportPdf(shell, { html: '<p>' }, { parent: null, simulated: false })).toEqual({
    ok: false,
    error: 'Could not create the PDF.',
  })
})
