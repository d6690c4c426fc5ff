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

test('a page that is left, killed and opened again is letter by letter what was typed', async () => {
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
  /** "{Tab}" is a key, all else is typed. */
  const write = async (keys: string) => {
    for (const part of keys.split(/({[^}]+})/))
      await (part.startsWith('{') ? keyboard.press(part.slice(1, -1) as 'Tab') : keyboard.type(part))
  }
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
  await first.page.focus('[aria-label="Title"]')
  await write('{Enter}    O  rose, {Enter}{Tab}thou art sick.{Enter}')
  await write('27. December{Enter}1986. A good year{Enter}')
  await write('- milk{Enter}{Tab}full  fat{Enter}{Enter}{Enter}1. pack{Enter}go{Enter}{Enter}')
  await first.page.$eval('.ProseMirror', (text) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', 'O worm\r\n\r\nIncome\tSpent\nRent\t\t80')
    text.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  })
  await write('{Enter}I thought ')
  await open(first, 'Older')
  expect(await linesOf(first)).toEqual(['Older', 'a  b', 'c'])
  await open(first, 'Mine')
  await first.page.click('.ProseMirror > p:last-child')
  await write('{End}of her')
  const written = [
    '<p>    O  rose, </p><p>\tthou art sick.</p><p>27. December</p><p>1986. A good year</p>',
    '<ul><li><p>milk</p><ul><li><p>full  fat</p></li></ul></li></ul><ol><li><p>pack</p></li><li><p>go</p></li></ol>',
    '<p>O worm</p><p></p><p>Income\tSpent</p><p>Rent\t\t80</p><p>I thought of her</p>',
  ]
  const rows = [
    { id: 'Mine', content: written.join('') },
    { id: 'Older', content: older, updated_at: '2026-01-01T08:00:00.000Z' },
  ]
  await eventually(async () => expect(await stored(first)).toMatchObject(rows))
  const lines = await linesOf(first)
  for (const id of [browserOf(first), first.processId]) process.kill(id, 'SIGKILL')
  await first.close()

  const second = await start()
  await open(second, 'Mine')
  expect(await linesOf(second)).toEqual(lines)
  await second.page.locator('::-p-aria([name="Export as PDF"][role="button"])').click()
  const pdf = await eventually(() => readFileSync(join(userData, 'pdf-exports', 'Mine.pdf')))
  // A PDF has no letters for a dot, and for what only moves the words on.
  expect(pdfText(pdf)).toContain(
    'O  rose, thou art sick.27. December1986. A good yearmilkfull  fat1. pack2. goO wormIncomeSpentRent80I thought of her',
  )

  await second.page.focus('.ProseMirror')
  await second.page.keyboard.down('Control')
  await second.page.keyboard.press('KeyA')
  await second.page.keyboard.up('Control')
  const copied = await second.page.$eval('.ProseMirror', (text) => {
    const clipboardData = new DataTransfer()
    text.dispatchEvent(new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true }))
    return clipboardData.getData('text/plain')
  })
  expect(copied).toContain('\n- milk\n  - full  fat\n1. pack\n2. go\nO worm\n\nIncome\tSpent\nRent\t\t80\n')
  expect(await stored(second)).toMatchObject(rows)
})
