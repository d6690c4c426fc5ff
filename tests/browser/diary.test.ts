/*
 * Leads one running app through the life of a diary, by way of its page, and proves the results
 * with queries and with the files on disk. The tests share the app and its data and build on each
 * other in file order. The entry written in the first test is the one whose sticker is later
 * dragged, deleted and brought back, and which then gets a photo, another date and three exports.
 * Running a later test alone would therefore find no entry to work on.
 */
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import type { ElementHandle } from 'puppeteer-core'
import { eventually } from './eventually.ts'
import { filesWith } from './filesWith.ts'
import { launchApp, type RunningApp } from './launchApp.ts'
import { pdfText } from './pdfText.ts'
import { seriousFindings } from './seriousFindings.ts'

const photo = fileURLToPath(new URL('../../app/assets/icon.png', import.meta.url))

let app: RunningApp

beforeAll(async () => {
  app = await launchApp()
})
afterAll(() => app?.close())

const rows = (sql: string) => app.page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)
const press = (name: string) => app.page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
const see = (text: string) => app.page.waitForSelector(`::-p-text(${text})`)
/**
 * Goes to whatever has the focus, so the right field must have it before.
 */
const type = (text: string) => app.page.keyboard.type(text)
const saved = () => see('Saved')

test('an evening is written, decorated, locked away and opened again', async () => {
  const { page } = app
  await page.evaluate(() => (location.hash = '#/diary?new=evening'))
  await page.waitForSelector('.ProseMirror')
  await page.locator('::-p-aria([name="Title"])').click()
  await type('Quittenbaum day')
  await page.locator('::-p-aria([name="Good"][role="radio"])').click()
  await press('grateful')
  // The first paragraph after a heading, so the text lands in the body of the prepared page and
  // not in its headings.
  await page.locator('.ProseMirror h3 + p').click()
  await type('Sat under the Quittenbaum with Mara.')
  await press('Stickers')
  await press('Sticker Calm')
  await page.waitForSelector('[data-sticker="art"]')
  // The query below reads the database, so it has to wait until the page reports the save.
  await saved()
  expect(await rows('SELECT title, mood_score, emotions, content FROM diary_entries')).toEqual([
    {
      title: 'Quittenbaum day',
      mood_score: 4,
      emotions: '["grateful"]',
      content: expect.stringContaining('<p>Sat under the Quittenbaum with Mara.</p>'),
    },
  ])

  // A restore leaves a copy of everything in the data folder.
  const backup = `${app.userData}.json`
  // The backup lies beside the data folder and not in it. Otherwise the searches through that
  // folder would find its plain text.
  onTestFinished(() => rmSync(backup, { force: true }))
  const choose = () => page.evaluate((path) => window.AppBridge!.invoke('test-dialog-answer', path), backup)
  // Each dialog is answered in advance: here for the file that is written, and again below for
  // reading the same file back.
  await choose()
  await page.evaluate(() => window.AppBridge!.backupData({ local: {} }))
  await choose()
  await page.evaluate(() => window.AppBridge!.restoreData())
  // This also shows that the search finds the word while it is stored in plain text. Without that,
  // the empty result after the PIN is set would prove little.
  expect(filesWith(app.userData, 'Quittenbaum')).toContain(
    join(app.userData, 'productivity.before-restore.db'),
  )

  await page.locator('main header ::-p-text(Protect)').click()
  await page.locator('::-p-text(Choose a PIN)').click()
  await page.locator('::-p-aria([name="PIN"])').fill('2468')
  await page.locator('::-p-aria([name="Repeat PIN"])').fill('2468')
  await page.keyboard.press('Enter')
  await see('only this once')
  // The code is shown once: Escape must not take it away.
  await page.keyboard.press('Escape')
  await page.locator('::-p-text(I saved my recovery code)').click()
  await press('Done')
  await page.locator('.ProseMirror h3 + p').click()
  await page.keyboard.press('End')
  await type(' Quittenbaum again.')
  // The longer text matters, because a search for "Saved" alone would match the message of an
  // unencrypted save too.
  await see('Saved, encrypted')
  // The whole data folder is searched, so the copy made before the restore must have gone or lost
  // its plain text as well.
  expect(filesWith(app.userData, 'Quittenbaum')).toEqual([])

  // Typed and locked at once: the last words are in the vault.
  await type(' Good night.')
  // There is no wait for a save between typing and locking, so locking itself has to take the last
  // words along.
  await press('Lock')
  await see('Your diary is locked')
  expect(await page.$$('::-p-text(Quittenbaum)')).toEqual([])
  expect(await seriousFindings(page)).toEqual([])
  // Nothing is clicked first: the lock screen must have put the focus into its PIN field by
  // itself.
  await type('1357')
  await page.keyboard.press('Enter')
  await see("That PIN didn't work")
  // Who comes by the sidebar has the focus there.
  await page.locator('[data-nav="diary"]').click()
  await type('2468')
  await page.keyboard.press('Enter')
  await page.locator('::-p-text(Quittenbaum day)').click()
  await see('Quittenbaum again. Good night.')
  await page.waitForSelector('[data-sticker="art"]')
  // The sidebar closes a moment after the pointer has left it.
  await page.waitForSelector('[data-expanded]', { hidden: true })
  expect(await seriousFindings(page)).toEqual([])
})

test('a sticker over the line being written lets it through, and one beside it stays as it is', async () => {
  const { page } = app
  const sticker = (await page.waitForSelector('[data-sticker="art"]'))!
  const { y, height } = (await sticker.boundingBox())!
  // The computed opacity as a number: 1 is solid, and less than 0.3 counts as letting the line
  // through.
  const seen = () => sticker.evaluate((shown) => Number(getComputedStyle(shown).opacity))
  const lines = await page.$$('.ProseMirror > *')
  const boxes = await Promise.all(lines.map((line) => line.boundingBox()))
  /** The sticker comes to another place each time. Where it only touches a line, neither case is sure. */
  const isUnder = (index: number) => boxes[index]!.y + 12 > y && boxes[index]!.y + 12 < y + height
  // Wholly below or wholly above the sticker. For a sticker from 100 to 180, a line that starts at
  // 200 is beside it, and so is one from 60 to 90. A line from 80 to 104 is neither beside nor
  // under, because it overlaps the edge while its probe point at 92 is still above the sticker.
  const isBeside = (index: number) =>
    boxes[index]!.y > y + height || boxes[index]!.y + boxes[index]!.height < y
  // Types a letter and takes it back, so the page gets real input at that line while the text
  // stays the same for the later tests.
  const typeIn = async (index: number) => {
    await lines[index]!.click({ offset: { x: 4, y: 4 } })
    await type('a')
    await page.keyboard.press('Backspace')
  }
  // If no line fits, findIndex gives -1 and the click in typeIn fails, so the test cannot pass
  // without having tried the case.
  await typeIn(lines.findIndex((_, index) => isBeside(index)))
  expect(await seen()).toBe(1)
  await typeIn(lines.findIndex((_, index) => isUnder(index)))
  // The sticker fades, so both states are polled: first faint while the line is being written,
  // then solid again without any further action.
  await eventually(async () => expect(await seen()).toBeLessThan(0.3))
  await eventually(async () => expect(await seen()).toBe(1))
})

test('a sticker that is dragged below a short text stays in reach', async () => {
  const { page } = app
  const sticker = (await page.waitForSelector('[data-sticker="art"]'))!
  await sticker.hover()
  const { x, y, width, height } = (await sticker.boundingBox())!
  await page.mouse.down()
  // Ends 500 pixels below the middle of the sticker. The four steps give the page several pointer
  // moves instead of a single jump.
  await page.mouse.move(x + width / 2, y + height / 2 + 500, { steps: 4 })
  await page.mouse.up()
  await saved()
  // How far the sticker reaches below the lower edge of its parent. One that ends at 380 in a
  // parent that ends at 400 gives -20, so a negative number means that it is still inside.
  const cutOff = await sticker.evaluate(
    (shown) => shown.getBoundingClientRect().bottom - shown.parentElement!.getBoundingClientRect().bottom,
  )
  expect(cutOff).toBeLessThan(0)
})

test('the last sticker comes back with Undo; an untouched entry goes by itself', async () => {
  const { page } = app
  await page.locator('[data-sticker="art"]').click()
  await page.keyboard.press('Delete')
  await eventually(async () => expect(await page.$('[data-sticker]')).toBeNull())
  await press('Undo')
  await page.waitForSelector('[data-sticker="art"]')

  await page.evaluate(() => (location.hash = '#/diary?new=gratitude'))
  await see('Three good things')
  // Opening a new entry already adds a row, which makes two. Going to the other entry without a
  // word written must bring the count back to one.
  await eventually(async () => expect(await rows('SELECT id FROM diary_entries')).toHaveLength(2))
  await page.locator('::-p-text(Quittenbaum day)').click()
  await eventually(async () => expect(await rows('SELECT id FROM diary_entries')).toHaveLength(1))
})

test('a page with a photo and another day leaves as a journal, as Markdown and as a web page', async () => {
  const { page, userData } = app
  await press('Stickers')
  await press('Photos')
  await press('Make a sticker from a photo')
  const chooser = await page.waitForSelector('[role="dialog"] input[type="file"]')
  await (chooser as ElementHandle<HTMLInputElement>).uploadFile(photo)
  await page.locator('::-p-aria([name="Heart"][role="radio"])').click()
  // A double click must not save twice: the count below has to be 1.
  await page.locator('::-p-aria([name="Save sticker"][role="button"])').click({ count: 2 })
  await page.waitForSelector('[data-sticker="photo"] img')
  expect(await rows('SELECT count(*) AS n FROM stickers')).toEqual([{ n: 1 }])

  await page.locator('[aria-label^="Entry date"]').click()
  await page.waitForSelector('[data-day]')
  // This loop only goes back in time, so it ends only if the calendar opens on February 2026 or a
  // later month.
  while (!(await page.$('::-p-text(February 2026)')))
    await page.locator('[role=dialog] [aria-label="Previous month"]').click()
  await press('Tuesday, 3 February 2026')
  await page.keyboard.press('Escape')
  // Exactly one row is expected, which relies on the untouched entry having gone in the test
  // before.
  await eventually(async () =>
    expect(await rows('SELECT entry_date FROM diary_entries')).toEqual([{ entry_date: '2026-02-03' }]),
  )

  for (const [format, save] of [
    ['Journal', 'Save PDF'],
    ['Markdown', 'Save file'],
    ['Web page', 'Save file'],
  ] as const) {
    const path = join(userData, `${format}.export`)
    await page.evaluate((chosen) => window.AppBridge!.invoke('test-dialog-answer', chosen), path)
    await press('Export')
    await page.locator(`[role=dialog] ::-p-text(${format})`).click()
    await press(save)
    const text = await eventually(() => {
      if (format !== 'Journal') return readFileSync(path, 'utf8')
      // The journal is looked for in this folder and not at the chosen path. The first file is
      // taken, so no other PDF may have been exported into this data folder earlier.
      const folder = join(userData, 'pdf-exports')
      return pdfText(readFileSync(join(folder, readdirSync(folder)[0]!)))
    })
    for (const words of ['Quittenbaum day', '3 February 2026', 'Good night.']) expect(text).toContain(words)
    // The dialog must be gone before the next format presses Export again.
    await eventually(async () => expect(await page.$('[role=dialog]')).toBeNull())
  }

  await page.locator('main ::-p-text(Insights)').click()
  // The label joins two earlier steps: 3 February 2026, picked above, is a Tuesday, and Good is
  // the mood chosen in the first test.
  await page.locator('::-p-aria([name="Tue, Feb 3: Good"])').click()
  await page.waitForSelector('.ProseMirror ::-p-text(Good night.)')
})

test('a photo that entries show is deleted after a question only, and one that is none is said to be', async () => {
  const { page, userData } = app
  const [sticker] = (await rows('SELECT id FROM stickers')) as { id: string }[]
  // They come from another PC, one of them under a PIN that is not known here.
  await rows(`INSERT INTO diary_entries (id, entry_date, stickers, encrypted, cipher, created_at, updated_at)
    VALUES ('elsewhere', '2026-01-02', json('[{"id":"a","kind":"photo","value":"${sticker!.id}","x":50,"y":90,"size":80,"rot":0}]'), 0, NULL, '2026', '2026'),
      ('locked', '2026-01-01', NULL, 1, 'e30=', '2026', '2026')`)
  // Goes as far as the question and deletes nothing yet. The 2 entries are the one from the tests
  // above and the inserted "elsewhere"; "locked" cannot be read here, so it is named apart from
  // them.
  const deletePhoto = async () => {
    await press('Stickers')
    await press('Photos')
    await press('Delete sticker')
    await see("It is on 2 entries, and goes from there, too. 1 entry can't be opened on this PC")
  }
  await deletePhoto()
  await press('Keep it')
  await deletePhoto()
  // This button belongs to the question, although it has the same name as the one that led there.
  await press('Delete sticker')
  await press('Undo')
  await page.waitForSelector('[data-sticker="photo"] img')

  await press('Stickers')
  await press('Photos')
  await press('Make a sticker from a photo')
  const chooser = await page.waitForSelector('[role="dialog"] input[type="file"]')
  const notes = join(userData, 'photo.png')
  // Only the name says picture. The content is plain text, so the refusal has to come from reading
  // the file.
  writeFileSync(notes, 'no picture')
  await (chooser as ElementHandle<HTMLInputElement>).uploadFile(notes)
  await see('That file could not be read as a picture.')
  await page.keyboard.press('Escape')
  // Removes just the two inserted rows, as the tests below go on with the same database.
  await rows("DELETE FROM diary_entries WHERE id IN ('elsewhere', 'locked')")
})

test('a new entry waits with the caret, wherever it was asked for', async () => {
  const { page } = app
  const fromMenu = async (type: string) => {
    await press('New entry')
    await page.locator(`[role=menuitem] ::-p-text(${type})`).click()
  }
  // Each row holds the way to ask for an entry, the field that must get the focus and the words to
  // type. The field is never clicked, so the words arrive only if the app has put the caret there.
  for (const [ask, field, words] of [
    [() => fromMenu('Free write'), '.ProseMirror', 'Plums today'],
    [() => fromMenu('Quick check-in'), '[aria-label="A few words"]', 'Fine today'],
    [() => page.evaluate(() => (location.hash = '#/diary?new=gratitude')), '.ProseMirror', 'Warm tea'],
  ] as const) {
    await ask()
    await page.waitForSelector(`${field}:focus`)
    await type(words)
    // A textarea has a value. The editor is no form field and has none, so its text content is
    // read instead.
    await eventually(async () =>
      expect(
        await page.$eval(field, (box) => (box as HTMLTextAreaElement).value ?? box.textContent),
      ).toContain(words),
    )
    await saved()
  }
})

test('the list of entries can be scrolled to the oldest one', async () => {
  const { page } = app
  // Adds 150 entries, with n from 0 to 149, dated from 1 January to 29 May 2020. "Old day 0." is
  // the oldest and so stands at the far end of the list.
  await rows(`WITH RECURSIVE days(n) AS (SELECT 0 UNION ALL SELECT n + 1 FROM days WHERE n < 149)
    INSERT INTO diary_entries (id, entry_date, title, content, created_at, updated_at)
    SELECT 'old-' || n, date('2020-01-01', n || ' days'), 'Old day ' || n || '.', '', '2020', '2020' FROM days`)
  // The list is drawn anew when the rows arrive, perhaps just under the pointer.
  await eventually(() => page.hover('aside time'))
  // One turn of the wheel need not reach the end, so each try scrolls further before it looks
  // again.
  await eventually(async () => {
    await page.mouse.wheel({ deltaY: 2000 })
    expect(await page.$('aside ::-p-text(Old day 0.)')).not.toBeNull()
  })
})
