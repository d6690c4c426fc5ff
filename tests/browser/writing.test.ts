import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, type RunningApp } from './launchApp.ts'
import { lookAway } from './lookAway.ts'

let app: RunningApp

beforeAll(async () => {
  app = await launchApp()
})
afterAll(() => app?.close())

const query = (sql: string) => app.page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)
const go = (hash: string) => app.page.evaluate((to) => void (location.hash = to), hash)
const role = (name: string, kind: string) => app.page.locator(`::-p-aria([name="${name}"][role="${kind}"])`)

/** "{Tab}" and "{Shift+Tab}" are keys, "{Window}" is a look at another one, all else is typed. */
const write = async (keys: string) => {
  const { keyboard } = app.page
  for (const part of keys.split(/({[^}]+})/)) {
    const [key, shift] = part.replace(/[{}]/g, '').split('+').toReversed()
    if (part === '{Window}') await lookAway(app)
    else if (!part.startsWith('{')) await keyboard.type(part)
    else {
      if (shift) await keyboard.down('Shift')
      await keyboard.press(key as 'Tab')
      if (shift) await keyboard.up('Shift')
    }
  }
}

const openNote = async (id: string, content: string) => {
  await query(`INSERT INTO notes (id, title, content) VALUES ('${id}', '', '${content}')`)
  await go(`#/notes?note=${id}`)
}
const newEntry = (type: string) => go(`#/diary?new=${type}`)
const fromTemplate = async () => {
  await go('#/notes')
  await role('New', 'button').click()
  await role('Weekly review', 'menuitem').click()
  // The space for who goes on typing is nobody's yet.
  const titles = () => query("SELECT title FROM notes WHERE title LIKE 'Weekly%'")
  await expect.poll(titles).toEqual([{ title: expect.stringMatching(/\d$/) }])
}
const lastNote = "SELECT title, content FROM notes WHERE title LIKE '%Ann'"
const entry = (type: string) =>
  `SELECT title, content FROM diary_entries WHERE entry_type = '${type}' ORDER BY created_at DESC LIMIT 1`

const long = 'word '.repeat(24).trim()

test.each<
  [name: string, open: () => Promise<unknown>, typed: string, sql: string, title: unknown, text: string]
>([
  [
    'a note',
    () => openNote('a', ''),
    'Plan{Tab}to do it',
    "SELECT title, content FROM notes WHERE id = 'a'",
    'Plan',
    '<p>to do it</p>',
  ],
  [
    'a template, up to its first place to write',
    fromTemplate,
    'Ann{Enter}tea with her',
    lastNote,
    expect.stringMatching(/^Weekly review · .*\d Ann$/),
    '<h2>What went well</h2><ul><li><p>tea with her</p></li></ul>',
  ],
  [
    'a page of the diary',
    () => newEntry('free'),
    'Rain{Enter}all day',
    entry('free'),
    'Rain',
    '<p>all day</p>',
  ],
  [
    'a template of the diary',
    () => newEntry('evening'),
    'Rain{Tab}all day',
    entry('evening'),
    'Rain',
    '<h3>What went well</h3><p>all day</p>',
  ],
  [
    'a check-in',
    () => newEntry('checkin'),
    'Rain{Tab}all{Tab}day{Shift+Home}{Tab}{Shift+End}{Shift+Tab}',
    entry('checkin'),
    'Rain',
    '<p>all\tday</p>',
  ],
  [
    'a page whose story began in its title',
    () => newEntry('prompt'),
    `${long} and{Window} on{Enter}Then`,
    entry('prompt'),
    long,
    '<p>and on</p><p>Then</p>',
  ],
])('a title leads into the text of %s', async (_, open, typed, sql, title, text) => {
  await open()
  await app.page.waitForSelector('article :is(.ProseMirror, textarea)')
  // That of a new note has the caret already.
  if (!(await app.page.$('[aria-label="Title"]:focus'))) await role('Title', 'textbox').click()
  await write(typed)
  await expect.poll(() => query(sql)).toEqual([{ title, content: expect.stringContaining(text) }])
})

test('Escape and then Tab leaves a text, and a screen reader says so', async () => {
  const { page } = app
  await openNote('b', '<ul data-type="taskList"><li data-type="taskItem"><p>milk</p></li></ul>')
  await page.waitForSelector('.ProseMirror li p')
  // Not with the mouse: a letter within the same hundredth of a second is lost.
  await role('Title', 'textbox').click()
  const isInText = () => page.evaluate(() => Boolean(document.activeElement?.closest('.ProseMirror')))
  await write('{Tab}{Escape}s{Tab}{Tab}')
  expect(await isInText()).toBe(true)
  await write('{Escape}{Tab}')
  expect(await isInText()).toBe(false)
  const box = (await page.$('.ProseMirror'))!
  expect(await page.accessibility.snapshot({ root: box })).toMatchObject({
    description: expect.stringContaining('Escape'),
  })
})

test('Undo reaches back to the opening of a text, and no further', async () => {
  const { page } = app
  const first = '<p>one</p><blockquote><p>two</p></blockquote>'
  await openNote('c', first)
  await (await page.waitForSelector('.ProseMirror ::-p-text(one)'))!.click()
  const content = () => page.$eval('.ProseMirror', (text) => text.textContent)
  // Each in another line, which Undo takes back one by one.
  for (let step = 0; step < 70; step += 1) await write('a{ArrowDown}b{ArrowUp}')
  await write('{Escape}')
  await page.keyboard.down('Control')
  await page.keyboard.press('KeyA')
  await page.keyboard.up('Control')
  await write('{Delete}')
  await expect.poll(content).toBe('')
  await page.keyboard.down('Control')
  for (let step = 0; step < 150; step += 1) await page.keyboard.press('KeyZ')
  await page.keyboard.up('Control')
  expect(await content()).toBe('onetwo')
})

test.each([
  [
    'notes',
    "INSERT INTO notes (id, title, content) VALUES ('row', 'Rowan', '<p>red</p>')",
    "SELECT content FROM notes WHERE id = 'row'",
  ],
  [
    'diary',
    `INSERT INTO diary_entries (id, entry_date, entry_type, title, content)
     VALUES ('row', '2026-01-02', 'free', 'Rowan', '<p>red</p>')`,
    "SELECT content FROM diary_entries WHERE id = 'row'",
  ],
])('a key opens a text of the %s to write in, and Escape leads back to its row', async (page, put, sql) => {
  await query(put)
  await go(`#/${page}`)
  const row = (await app.page.waitForSelector('main button ::-p-text(Rowan)'))!
  const isOnRow = () => row.evaluate((words) => document.activeElement?.contains(words))
  await row.evaluate((words) => words.closest('button')!.focus())
  await write('{Enter}')
  await app.page.waitForSelector('.ProseMirror:focus ::-p-text(red)')
  await write(' berries{Escape}')
  expect(await isOnRow()).toBe(true)
  await write('{Enter} and{Escape}')
  expect(await isOnRow()).toBe(true)
  await expect.poll(() => query(sql)).toEqual([{ content: '<p>red berries and</p>' }])

  await row.click()
  await app.page.locator('.ProseMirror p').click()
  await write('{Escape}')
  expect(await isOnRow()).toBe(false)
})

test('Escape in a window over a note leads back to the button that opened it', async () => {
  await query("INSERT INTO notes (id, title, content) VALUES ('linked', 'Hazel', '<p>nuts</p>')")
  await go('#/notes')
  const row = (await app.page.waitForSelector('main button ::-p-text(Hazel)'))!
  await row.evaluate((words) => words.closest('button')!.focus())
  await write('{Enter}')
  await app.page.waitForSelector('.ProseMirror:focus ::-p-text(nuts)')
  await role('Link to a goal or task', 'button').click()
  await app.page.waitForSelector('[role="dialog"] input:focus')
  await write('{Escape}')
  await app.page.waitForSelector('[role="dialog"]', { hidden: true })
  expect(await app.page.evaluate(() => document.activeElement?.ariaLabel)).toBe('Link to a goal or task')
})
