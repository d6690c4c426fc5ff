import { readFileSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { eventually } from './eventually.ts'
import { launchApp, type RunningApp } from './launchApp.ts'
import { pdfText } from './pdfText.ts'

/** As a restored backup or another PC may bring it. Whatever runs writes "Ran" where it stands. */
const ran = `document.documentElement.dataset.ran=1;document.body.prepend('Ran')`
const foreign = `<p>Calm words</p><img src="x" onerror="${ran}"><svg onload="${ran}"></svg><script>${ran}</script>
  <iframe srcdoc="<script>parent.${ran}</script>"></iframe><details open ontoggle="${ran}">more</details>
  <math><mtext><table><mglyph><xmp><meta http-equiv="refresh" content="0;url=data:,"><form><input></form></xmp></table></mtext></math>
  <noscript><p title="</noscript><img src=x onerror=${ran}>"></p></noscript>
  <a href="javascript:${ran}">Tempting link</a><p>Last words</p>`

let app: RunningApp
beforeAll(async () => {
  app = await launchApp()
  await app.page.evaluate(async (html) => {
    const { dbQuery } = window.AppBridge!
    await dbQuery(
      `INSERT INTO notes (id, title, content, created_at, updated_at) VALUES ('n', 'From afar', ?, '2026-01-01', '2026-01-01')`,
      [html],
    )
    await dbQuery(
      `INSERT INTO diary_entries (id, title, content, entry_date, entry_type, created_at, updated_at)
       VALUES ('d', 'From afar', ?, '2026-01-01', 'free', '2026-01-01', '2026-01-01')`,
      [html],
    )
  }, foreign)
})
afterAll(() => app?.close())

const press = (name: string) => app.page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
const hasRun = () => app.page.evaluate(() => 'ran' in document.documentElement.dataset)
const printed = (name: RegExp) =>
  eventually(async () => {
    const folder = join(app.userData, 'pdf-exports')
    const file = readdirSync(folder).find((entry) => name.test(entry))
    const text = pdfText(readFileSync(join(folder, file!)))
    expect(text).toContain('Last words')
    return text
  })

test.each([
  { screen: 'notes', landmark: 'Quick capture', file: /^From afar/ },
  { screen: 'diary', landmark: 'Export', file: /^My diary/ },
])(
  'a text from elsewhere runs nothing in the $screen, on screen or on paper',
  async ({ screen, landmark, file }) => {
    const { page } = app
    await page.evaluate((to) => void (location.hash = `#/${to}`), screen)
    await page.waitForSelector(`::-p-aria([name="${landmark}"])`)
    await page.locator('main ::-p-text(From afar)').click()
    await page.waitForSelector('.ProseMirror ::-p-text(Last words)')
    await page.locator('.ProseMirror ::-p-text(Tempting link)').click()
    if (screen === 'notes') await press('Export as PDF')
    else {
      await press('Export')
      await press('Save PDF')
    }
    const text = await printed(file)
    expect(text).not.toContain('Ran')
    expect(await hasRun()).toBe(false)
  },
)

test('nor does it in the web page that the diary leaves as, or send it away', async () => {
  const path = join(app.userData, 'diary.html')
  await app.page.evaluate((chosen) => window.AppBridge!.invoke('test-dialog-answer', chosen), path)
  await app.page.evaluate(() => void (location.hash = '#/diary'))
  await press('Export')
  await app.page.locator('[role=dialog] ::-p-text(Web page)').click()
  await press('Save file')
  const html = await eventually(async () => readFileSync(path, 'utf8'))
  const reader = await app.browser.newPage()
  await reader.setContent(html)
  expect(await reader.$$('[http-equiv=refresh], form')).toEqual([])
  await reader.$$eval('a', (links) => links.forEach((link) => link.click()))
  const text = await reader.evaluate(() => document.body.innerText)
  expect(text).toContain('Last words')
  expect(text).not.toContain('Ran')
})
