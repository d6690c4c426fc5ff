import { existsSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { createServer, type AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, removeFolder, type RunningApp } from './launchApp.ts'
import { pdfText } from './pdfText.ts'

let app: RunningApp
let folder: string

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'pellmora-files-'))
  app = await launchApp()
})
afterAll(async () => {
  await app?.close()
  removeFolder(folder)
})

const run = (sql: string) => app.page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)
const answerDialog = (path: string | null) =>
  app.page.evaluate((chosen) => window.AppBridge!.invoke('test-dialog-answer', chosen), path)

test('a PDF holds its text, and making it asks nothing of the network', async () => {
  let connections = 0
  const server = createServer((socket) => {
    connections++
    socket.destroy()
  }).listen(0, '127.0.0.1')
  await new Promise((resolve) => server.once('listening', resolve))
  const outside = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const html = `<!doctype html><link rel="stylesheet" href="${outside}/a.css"><img src="${outside}/b.png">
    <p id="text">Quiet</p>
    <script>
      fetch('${outside}/c').catch(() => {})
      new WebSocket('${outside.replace('http', 'ws')}/d')
      async function __pdfReady() { document.getElementById('text').append(' harbour') }
    </script>`
  const answer = await app.page.evaluate(
    (document) => window.AppBridge!.exportPdf({ html: document, suggestedName: 'Notes: week 1/2' }),
    html,
  )
  server.close()
  const path = join(app.userData, 'pdf-exports', 'Notes week 1 2.pdf')
  expect(answer).toEqual({ ok: true, path })
  expect(pdfText(readFileSync(path))).toContain('Quiet harbour')
  expect(connections).toBe(0)
})

test('a backup brings the data back, page values included', async () => {
  const file = join(folder, 'backup.json')
  await run("INSERT INTO notes (id, title) VALUES ('n1', 'Kept')")
  await answerDialog(file)
  const saved = await app.page.evaluate(() => window.AppBridge!.backupData({ local: { theme: 'light' } }))
  expect(saved).toMatchObject({ saved: true, filePath: file, missing: [] })

  await run("UPDATE notes SET title = 'Lost'")
  await answerDialog(file)
  const restored = await app.page.evaluate(() => window.AppBridge!.restoreData())
  expect(restored).toMatchObject({ restored: true, local: { theme: 'light' } })
  expect(restored.restored && existsSync(restored.safetyCopy!)).toBe(true)
  expect(await run('SELECT title FROM notes')).toEqual([{ title: 'Kept' }])
})

test.each([
  ['not json', 'That file could not be read as a backup.'],
  ['{"tables":{"alarms":[]}}', 'This file is not a Pellmora backup (no known data found).'],
  ['null', 'This file is not a Pellmora backup.'],
])('the file %s is refused', async (content, error) => {
  const file = join(folder, 'other.json')
  writeFileSync(file, content)
  await answerDialog(file)
  expect(await app.page.evaluate(() => window.AppBridge!.restoreData())).toEqual({ restored: false, error })
})

test('a cancelled dialog writes nothing', async () => {
  await answerDialog(null)
  expect(await app.page.evaluate(() => window.AppBridge!.saveTextFile({ content: 'x' }))).toEqual({
    saved: false,
  })
})
