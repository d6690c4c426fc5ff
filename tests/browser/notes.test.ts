import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import Database from 'better-sqlite3'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { launchApp, removeFolder, type RunningApp } from './launchApp.ts'
import { browserOf } from './processes.ts'
import { seriousFindings } from './seriousFindings.ts'

let app: RunningApp

const query = (sql: string) => app.page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)
/** Writes end a moment after the screen has answered. */
const expectRows = (sql: string) => expect.poll(() => query(sql))
const button = (name: string, inside = '') =>
  app.page.locator(`${inside} ::-p-aria([name='${name}'][role="button"])`.trim()).click()
const text = (words: string, inside = '') => app.page.locator(`${inside} ::-p-text(${words})`.trim()).click()
const seen = (selector: string) => app.page.waitForSelector(selector)
const type = (words: string) => app.page.keyboard.type(words)
const press = async (...keys: readonly string[]) => {
  for (const key of keys) await app.page.keyboard.press(key as 'Enter')
}
const undo = async () => {
  await app.page.keyboard.down('Control')
  await press('z')
  await app.page.keyboard.up('Control')
}
const editor = '.ProseMirror'
const dialog = '[role=dialog]'

beforeAll(async () => {
  app = await launchApp()
  await app.page.evaluate(() => void (location.hash = '#/notes'))
  await seen('[aria-label="Quick capture"]')
})
afterAll(() => app?.close())

test('captured thoughts are sorted into a note and a task', async () => {
  for (const thought of ['Paint the door', 'Call the bank']) {
    await app.page.locator('[aria-label="Quick capture"]').click()
    await type(thought)
    await press('Enter')
    await expectRows(`SELECT inbox FROM notes WHERE title = '${thought}'`).toEqual([{ inbox: 1 }])
  }
  await button('Sort', 'nav')
  await seen(`${dialog} ::-p-text(1 of 2)`)
  expect(await seriousFindings(app.page)).toEqual([])
  await app.page.locator(`${dialog} [aria-label="New label"]`).click()
  await type('Home')
  await press('Enter')
  await seen(`${dialog} [aria-pressed="true"]::-p-text(Home)`)
  await button('Keep as note', dialog)
  await seen(`${dialog} ::-p-text(2 of 2)`)
  await app.page.locator(`${dialog} [aria-label="New label"]`).click()
  await type('Money')
  await button('Turn into task', dialog)
  await seen(`${dialog} ::-p-text(Inbox zero)`)
  await button('Done', dialog)
  await expectRows('SELECT title, inbox, archived FROM notes ORDER BY title').toEqual([
    { title: 'Call the bank', inbox: 0, archived: 1 },
    { title: 'Paint the door', inbox: 0, archived: 0 },
  ])
  expect(await query('SELECT title, category FROM tasks JOIN note_links ON target_id = tasks.id')).toEqual([
    { title: 'Call the bank', category: 'Inbox' },
  ])
  expect(await query('SELECT name FROM labels JOIN note_labels ON label_id = id ORDER BY name')).toEqual([
    { name: 'Home' },
    { name: 'Money' },
  ])
})

test('a note is written, found again, trashed and brought back', async () => {
  await button('New')
  await text('Blank note', '[role=menu]')
  await seen(editor)
  await seen('[aria-label="Title"]:focus')
  await type('Garden')
  await press('Enter')
  await type('/head')
  await press('Enter')
  await type('Beds')
  await press('Enter')
  await type('- beans')
  await press('Enter', 'Enter')
  await type('see [[paint')
  await press('Enter')
  await type('today')
  await expectRows("SELECT content FROM notes WHERE title = 'Garden'").toEqual([
    {
      content: expect.stringMatching(
        /^<h1>Beds<\/h1><ul><li><p>beans<\/p><\/li><\/ul><p>see <a [^>]*href="note:\/\/[^"]+"[^>]*>Paint the door<\/a> today<\/p>$/,
      ),
    },
  ])
  expect(await seriousFindings(app.page)).toEqual([])

  // The link leads to the other note, which names this one.
  await app.page.locator(`${editor} a`).click()
  await app.page.waitForFunction(
    () => document.querySelector<HTMLInputElement>('[aria-label="Title"]')?.value === 'Paint the door',
  )
  await button('Garden', 'footer')

  await app.page.locator('[aria-label="Search all notes and labels"]').click()
  await type('beans')
  await seen('section mark::-p-text(beans)')
  await button('Move to Trash')
  await expectRows("SELECT trashed_at IS NOT NULL AS gone FROM notes WHERE title = 'Garden'").toEqual([
    { gone: 1 },
  ])
  await seen('section ::-p-text(No notes match)')
  await button('Undo')
  await seen('section mark::-p-text(beans)')
  await expectRows("SELECT trashed_at FROM notes WHERE title = 'Garden'").toEqual([{ trashed_at: null }])
})

test('undo never reaches into another note, and a pasted page loses its scripts', async () => {
  await app.page.locator('section mark').click()
  await seen(`${editor} h1`)
  await app.page.locator(`${editor} h1`).click()
  await app.page.keyboard.down('Control')
  await press('z', 'z')
  await app.page.keyboard.up('Control')
  expect(await app.page.$eval(`${editor} h1`, (heading) => heading.textContent)).toBe('Beds')

  await app.page.evaluate((selector) => {
    const data = new DataTransfer()
    data.setData(
      'text/html',
      `<h2 onclick="alert(1)">Plan</h2><script>alert(2)</script><ol><li>One<ul><li>Deep</li></ul></li></ol>
       <img src="https://example.org/spy.png"><a href="javascript:alert(3)">Bad</a> <a href="https://example.org">Good</a>`,
    )
    document
      .querySelector(selector)!
      .dispatchEvent(new ClipboardEvent('paste', { clipboardData: data, bubbles: true, cancelable: true }))
  }, editor)
  await expectRows("SELECT content LIKE '%Good%' AS pasted FROM notes WHERE title = 'Garden'").toEqual([
    { pasted: 1 },
  ])
  const [note] = (await query("SELECT content FROM notes WHERE title = 'Garden'")) as { content: string }[]
  expect(note!.content).toMatch(/<ol><li><p>One<\/p><ul><li><p>Deep<\/p><\/li><\/ul><\/li><\/ol>/)
  expect(note!.content).not.toMatch(/script|alert|onclick|spy/)
})

test('a small window leads everywhere, too, and shows the word that was looked for', async () => {
  const { page } = app
  onTestFinished(() => page.setViewport(null))
  const later = 'now and then a word that stands before the one in question, '.repeat(4)
  for (let index = 0; index < 9; index += 1)
    await page.evaluate(
      (id, words) =>
        window.AppBridge!.dbQuery(
          "INSERT INTO notes (id, title, plain_text, updated_at) VALUES (?, ?, ?, '2026-01-01')",
          [id, id, words],
        ),
      `Page ${index}`,
      `${later}Quittenbaum ${later}`,
    )
  await page.setViewport({ width: 683, height: 384 })
  await page.locator('[aria-label="Search all notes and labels"]').fill('quittenbaum')
  await seen('section mark')
  // In one look: the list may still be drawn anew.
  const [isInRow, list] = await page.evaluate(() => {
    const mark = document.querySelector('section mark')!
    const row = mark.parentElement!.getBoundingClientRect()
    return [
      mark.getBoundingClientRect().right <= row.right,
      mark.closest('button')!.parentElement!.clientHeight,
    ]
  })
  expect(isInRow).toBe(true)
  expect(list).toBeGreaterThan(200)

  await text('Page 3', 'section')
  await button('Move to Trash')
  await button('Inbox, labels, Trash')
  await seen(`${dialog} nav`)
  expect(await seriousFindings(page)).toEqual([])
  await text('Trash', dialog)
  await text('Page 3', 'section')
  await button('Restore')
  await expectRows("SELECT trashed_at FROM notes WHERE id = 'Page 3'").toEqual([{ trashed_at: null }])
})

test('a note that is opened from the board leads back to its place there, and ends with its focus mode', async () => {
  const { page } = app
  const layout = (name: string) => page.locator(`::-p-aria([name="${name}"][role="radio"])`).click()
  await query(`WITH RECURSIVE many(n) AS (SELECT 100 UNION ALL SELECT n + 1 FROM many WHERE n < 220)
    INSERT INTO notes (id, title, plain_text, updated_at)
    SELECT n, 'Card ' || n, 'words', strftime('%Y-%m-%dT%H:%M:%fZ', '2025-01-01', n || ' minutes') FROM many`)
  await text('All notes', 'nav')
  await layout('Board')
  onTestFinished(() => layout('List'))
  const board = 'section[aria-label="List"] > :last-child'
  const place = () => page.$eval(board, ({ scrollTop }) => scrollTop)
  const scrollTo = (to: number) => page.$eval(board, (list, top) => (list.scrollTop = top), to)
  /** Where it stands: a press by name may scroll. */
  const openOneInView = async () => {
    const [x, y] = await page.$eval(board, (cards) => {
      const { top } = cards.getBoundingClientRect()
      const boxes = [...cards.children].map((card) => card.getBoundingClientRect())
      const box = boxes.find((one) => one.top > top)!
      return [box.left + 20, box.top + 20]
    })
    await page.mouse.click(x!, y!)
  }
  for (const far of [1000, 3000]) {
    // More cards come while one scrolls.
    await expect.poll(() => scrollTo(far).then(place)).toBe(far)
    await openOneInView()
    await button('Back to board')
    await expect.poll(place).toBe(far)
  }

  await openOneInView()
  await button('Focus mode')
  await button('Move to Trash')
  await openOneInView()
  await button('Back to board')
})

test('Ctrl+Z means what the caret stands in: a field, the drawing, or what was done beside them', async () => {
  const { page } = app
  const strokes = () =>
    expect.poll(async () => {
      const [drawing] = (await query("SELECT sketch FROM notes WHERE kind = 'sketch'")) as {
        sketch: string
      }[]
      return (JSON.parse(drawing!.sketch) as unknown[]).length
    })
  await query("INSERT INTO labels (id, name) VALUES ('wrong', 'Wrong')")
  await button('New')
  await text('Sketch', '[role=menu]')
  for (const x of [40, 80]) await page.locator('canvas').click({ offset: { x, y: 40 } })
  await strokes().toBe(2)

  for (const field of ['Title', 'Search all notes and labels', 'Quick capture', 'Label name']) {
    if (field === 'Label name') await button('New label')
    const line = await seen(`[aria-label="${field}"]`)
    const words = () => line!.evaluate((input) => (input as HTMLInputElement).value)
    await line!.click()
    const before = await words()
    await type('a')
    await undo()
    await expect.poll(words).toBe(before)
  }
  await press('Escape')
  await button('Delete Wrong')
  await seen('::-p-text(Label "Wrong" deleted)')
  await undo()
  await expectRows("SELECT name FROM labels WHERE id = 'wrong'").toHaveLength(1)
  await strokes().toBe(2)

  // A press on a tool means the drawing, too.
  await button('Pen')
  await undo()
  await strokes().toBe(1)
  await button('Clear')
  await strokes().toBe(0)
  await undo()
  await strokes().toBe(1)
  await page.waitForSelector('::-p-text(Sketch cleared.)', { hidden: true })

  // After a press beside both it means the drawing, and not the title that was written before.
  await page.waitForSelector('[data-toasts] button', { hidden: true })
  const line = await seen('[aria-label="Title"]')
  await line!.click()
  await type(' of a plum tree')
  await button('Pin to top')
  await undo()
  await strokes().toBe(0)
  expect(await line!.evaluate((input) => (input as HTMLInputElement).value)).toBe('Sketch of a plum tree')
})

test('Ctrl+Z in a dialog means its drawing or its own field, and never the text behind it', async () => {
  const { page } = app
  await query("INSERT INTO notes (id, title, inbox, created_at) VALUES ('thought', 'Paint', 1, '2026-01-01')")
  await button('New')
  await text('Blank note', '[role=menu]')
  await seen('[aria-label="Title"]:focus')
  await press('Enter')
  await seen(`${editor}:focus`)
  await type('Two pounds of plums')
  const written = () => page.$eval(editor, (lines) => lines.textContent)

  await page.locator('[aria-label^="Sketch: draw"]').click()
  for (const x of [40, 80, 120, 160]) await page.locator('canvas').click({ offset: { x, y: 40 } })
  const strokes = () =>
    expect.poll(async () => {
      const found = await query("SELECT content FROM notes WHERE plain_text LIKE 'Two pounds%'")
      return JSON.stringify(found).split('points').length - 1
    })
  await strokes().toBe(4)
  await button('Clear', dialog)
  // As soon as it comes, and after a press that met the words beside it.
  const { x, y } = await (await seen('[data-toasts] ::-p-text(Undo)'))!.clickablePoint()
  await page.mouse.click(x - 80, y)
  await page.mouse.click(x, y)
  await undo()
  await strokes().toBe(3)
  await text('Cancel', dialog)
  // The question is what the keys mean now.
  await seen('::-p-text(Close without saving?)')
  await undo()
  await text('Keep editing')
  await undo()
  await strokes().toBe(2)
  await text('Sketch', `${dialog} h3`)
  await undo()
  await strokes().toBe(1)
  expect(await written()).toBe('Two pounds of plums')
  await text('Done', dialog)

  await button('Sort', 'nav')
  await page.locator(`${dialog} [aria-label="New label"]`).click()
  await type('Ho')
  for (const _ of 'Home') await undo()
  expect(
    await page.$eval(`${dialog} [aria-label="New label"]`, (field) => (field as HTMLInputElement).value),
  ).toBe('')
  await text('Sort', `${dialog} h3`)
  await undo()
  await press('Escape')
  expect(await written()).toContain('Two pounds of plums')
})

test('killed at any moment while somebody types, the application keeps all but the last one', async () => {
  const userData = mkdtempSync(join(tmpdir(), 'pellmora-notes-'))
  onTestFinished(() => removeFolder(userData))
  const kept = new Map<string, string>()
  const letters = 'ab'
  for (const letter of `${letters}.`) {
    const run = await launchApp({ userData })
    onTestFinished(() => run.close())
    const notes = (await run.page.evaluate(() =>
      window.AppBridge!.dbQuery('SELECT id, content FROM notes ORDER BY created_at'),
    )) as unknown as { id: string; content: string }[]
    // What an earlier start found is still there as it was.
    expect(notes).toMatchObject([...kept].map(([id, content]) => ({ id, content })))
    if (!letters.includes(letter)) return

    await run.page.evaluate(() => void (location.hash = '#/notes'))
    await run.page.locator('::-p-text(New note)').click()
    await run.page.waitForSelector(editor)
    await run.page.locator(editor).click()
    const typedAt: number[] = []
    const end = Date.now() + 1500 + Math.random() * 2000
    while (Date.now() < end) {
      await run.page.keyboard.type(letter)
      typedAt.push(Date.now())
      await pause(50)
    }
    const killedAt = Date.now()
    for (const id of [browserOf(run), run.processId]) process.kill(id, 'SIGKILL')
    await run.close()

    const file = new Database(join(userData, 'productivity.db'))
    expect(file.pragma('integrity_check', { simple: true })).toBe('ok')
    const rows = file.prepare('SELECT id, content FROM notes').all() as { id: string; content: string }[]
    file.close()
    const note = rows.find(({ id }) => !kept.has(id))!
    expect(note.content).toMatch(new RegExp(`^<p>${letter}+</p>$`))
    // A busy machine is late with everything, also with this test's own keys.
    expect(typedAt.filter((time) => killedAt - time > 2000).length).toBeLessThanOrEqual(
      note.content.length - '<p></p>'.length,
    )
    kept.set(note.id, note.content)
  }
})
