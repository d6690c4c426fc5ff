import { mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { eventually } from './eventually.ts'
import { launchApp, removeFolder, type RunningApp } from './launchApp.ts'
import { pdfText } from './pdfText.ts'
import { browserOf } from './processes.ts'

const open = async ({ page }: RunningApp, id: string) => {
  await page.evaluate((note) => void (location.hash = `#/notes?note=${note}`), id)
  await page.waitForSelector(`article[aria-label="${id}"] .ProseMirror`)
}
const linesOf = ({ page }: RunningApp) =>
  page.$$eval('.ProseMirror :is(p,h1,h2,h3,pre)', (lines) => lines.map((line) => line.textContent))

test('a page that is left, killed and opened again has every space that was typed', async () => {
  const userData = mkdtempSync(join(tmpdir(), 'pellmora-pages-'))
  onTestFinished(() => removeFolder(userData))
  const start = async () => {
    const app = await launchApp({ userData })
    onTestFinished(() => app.close())
    return app
  }
  const stored = ({ page }: RunningApp) =>
    page.evaluate(() => window.AppBridge!.dbQuery('SELECT id, content, updated_at FROM notes ORDER BY id'))

  const first = await start()
  const { keyboard } = first.page
  // Other versions and other hands have written lines and steps between the blocks.
  const older = '\n<h2>Older</h2>\n\n<ul>\n  <li>\n    <p>a  b</p>\n  </li>\n</ul>\n<p>c</p>\n'
  await first.page.evaluate(async (html) => {
    for (const [id, content] of [
      ['Mine', ''],
      ['Older', html],
    ])
      await window.AppBridge!.dbQuery(
        "INSERT INTO notes (id, title, content, updated_at) VALUES (?, ?, ?, '2026-01-01T08:00:00.000Z')",
        [id!, id!, content!],
      )
  }, older)
  await open(first, 'Mine')
  await first.page.click('.ProseMirror')
  await keyboard.type('    O  rose, ')
  await keyboard.press('Enter')
  await first.page.$eval('.ProseMirror', (text) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', 'Income\tSpent\nRent\t\t80')
    text.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  })
  await keyboard.press('Enter')
  await keyboard.type('I thought ')
  await open(first, 'Older')
  expect(await linesOf(first)).toEqual(['Older', 'a  b', 'c'])
  await open(first, 'Mine')
  await first.page.click('.ProseMirror p:last-child')
  await keyboard.press('End')
  await keyboard.type('of her')
  const written = ['    O  rose, ', 'Income\tSpent', 'Rent\t\t80', 'I thought of her']
  const rows = [
    { id: 'Mine', content: written.map((line) => `<p>${line}</p>`).join('') },
    { id: 'Older', content: older, updated_at: '2026-01-01T08:00:00.000Z' },
  ]
  await eventually(async () => expect(await stored(first)).toMatchObject(rows))
  for (const id of [browserOf(first), first.processId]) process.kill(id, 'SIGKILL')
  await first.close()

  const second = await start()
  await open(second, 'Mine')
  expect(await linesOf(second)).toEqual(written)
  await second.page.locator('::-p-aria([name="Export as PDF"][role="button"])').click()
  const pdf = await eventually(() => readFileSync(join(userData, 'pdf-exports', 'Mine.pdf')))
  // What only moves the words on is no letter in a PDF.
  const printed = written.map((line) => line.trimStart().replaceAll('\t', ''))
  expect(pdfText(pdf)).toContain(printed.join(''))
  expect(await stored(second)).toMatchObject(rows)
})
