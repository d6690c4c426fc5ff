/*
 * Presses controls once, twice or in turn, and reads from the database what the presses did.
 * `beforeAll` fills a store and copies each table of BACKUP_TABLES to a kept_ table, and `open`
 * returns to that state, so one scene can be played several times. `changedRows` compares the
 * tables with their copies, `changes` strips stamps and ids so that two runs can be compared, and
 * `touched` names the things that differ. The tests share `app`, `page`, `storage` and `things`,
 * which `beforeAll` fills.
 */
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import type { CDPSession, ElementHandle, Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Row } from '@bridge/appBridge.ts'
import { BACKUP_TABLES } from '../../app/database/tables.ts'
import { believableWeek } from '../../scripts/sample/believableWeek.ts'
import { fillStore } from '../../scripts/sample/fillStore.ts'
import { parkedThoughts, runningSession } from '../../scripts/shots/focusScenes.ts'
import {
  click,
  clickFirst,
  clickText,
  inOrder,
  invoke,
  moment,
  seen,
  type,
  type Step,
} from '../../scripts/shots/scene.ts'
import { launchApp, removeFolder, type RunningApp } from './launchApp.ts'
import { obeyMovedClock } from './movedClock.ts'

/**
 * One scene and the controls to be tried in it. `open` builds the scene, and `find` looks for a
 * control by its pattern.
 */
type Place = {
  readonly route: string
  /** Another hour than twenty to eleven. */
  readonly hour?: number
  /** Values in the page's storage before it opens. */
  readonly storage?: Readonly<Record<string, unknown>>
  /** Leads from the page to the controls. */
  readonly steps?: Step
  /** Their names. The first one that fits is pressed. */
  readonly controls: readonly RegExp[]
}

const closing = inOrder(clickText('Something else'), click('Close your day'))
/**
 * Leaves one request to follow from this person, for "Let them" to answer.
 */
const asks = (who: string) => invoke('test-fake-social', { actAs: who, do: 'follow' })

/**
 * The order matters: signing in comes before the grove, and the refresh comes after the requests
 * that it has to bring in.
 */
const inGrove = (...friends: readonly string[]) =>
  inOrder(
    invoke('auth:signIn', { email: 'robin@example.com', password: 'marigold482' }),
    invoke('social:startGrove', { displayName: 'Robin', avatar: 'mascot:cat' }),
    ...friends.map(asks),
    invoke('social:refresh', {}),
  )

/**
 * Makes a step of a statement. It runs when the scene is opened, not when the table of places is
 * built.
 */
const sql =
  (text: string): Step =>
  (page) =>
    page.evaluate(async (statement) => void (await window.AppBridge!.dbQuery(statement)), text)
/** After a streak that broke, a card stands above the habits until that one is checked in again. */
const forget = (habit: string) =>
  sql(`DELETE FROM habit_logs WHERE habit_id = '${habit}' AND day > '2026-03-01'`)
/**
 * Paused and archived habits stand in lists of their own, which have to be open for "Resume" and
 * "Restore" to be in sight.
 */
const openLists = { habits_open_lists: { notToday: false, paused: true, archived: true } }
/** Two habits that are not due today. */
const put = (status: string) =>
  sql(`UPDATE habits SET status = '${status}', schedule_type = 'weekdays', schedule_days = '0'
    WHERE id IN ('habit-read', 'habit-scales')`)
const somethingElse = clickText('Something else')
/** What the calendar then has to plan are steps of goals. */
const withoutTasks = { calendar: { layers: { tasks: false } }, momentum: { enabled: false } }

/**
 * A first group of controls, each for one thing or one decision. However quickly a second press
 * follows, the outcome has to be that of a single one.
 */
const places: readonly Place[] = [
  { route: '', controls: [/^Mark "Send the offer/, /^Check in /] },
  {
    route: '',
    hour: 19,
    steps: inOrder(...Array.from({ length: 5 }, () => somethingElse)),
    controls: [/^Check in$/],
  },
  { route: '', hour: 19, steps: closing, controls: [/^Next$/] },
  { route: '', hour: 19, steps: inOrder(closing, click('Next')), controls: [/^Move 3 to tomorrow$/] },
  { route: 'tasks', controls: [/^Dismiss suggestion$/] },
  { route: 'goals', controls: [/^Choose twelve photographs/] },
  { route: 'goals/goal-run', controls: [/^Delete "Run/, /^Tasks$/] },
  {
    route: 'calendar',
    storage: { 'app-settings': withoutTasks },
    // The pointer goes onto a step of the plan first, and "Find a time" is looked for after that.
    steps: (shown) => shown.locator('[aria-label=Plan] li[draggable]').hover(),
    controls: [/^Find a time$/],
  },
  { route: 'habits', controls: [/^Undo Walk/] },
  { route: 'habits', steps: forget('habit-walk'), controls: [/^Check in Walk/] },
  { route: 'habits', storage: openLists, steps: put('paused'), controls: [/^Resume$/] },
  { route: 'habits', storage: openLists, steps: put('archived'), controls: [/^Restore$/] },
  { route: 'notes', storage: { notes_view: '"inbox"' }, controls: [/^Delete Home$/] },
  {
    route: 'notes?note=note-gift',
    steps: inOrder(clickFirst('.ProseMirror'), type('Soft, 4B'), seen('::-p-text(Saved)')),
    controls: [/Mark sorted$/],
  },
  {
    route: 'notes?note=note-workshop',
    steps: click('Tasks linked to this note'),
    controls: [/^Photograph the new prints$/],
  },
  {
    route: 'notes',
    steps: click('Sort'),
    controls: [/^Keep as note$/, /^Turn into task$/, /^Archive$/, /^Delete$/],
  },
  {
    route: 'wellness',
    steps: clickText('Read later (2)'),
    controls: [/^Remove bookmark$/],
  },
  { route: 'focus', storage: parkedThoughts, controls: [/^Turn into a task$/] },
  { route: 'focus', storage: runningSession, controls: [/^End$/] },
  { route: 'momentum', controls: [/^Buy$/, /^Claim$/] },
  {
    route: 'grove',
    steps: inOrder(inGrove('aiko', 'ben'), clickText('Requests (2)')),
    controls: [/^Let them$/],
  },
]

/**
 * Opens the window of the category Work and then the view with the given name.
 */
const workAs = (view: string) => inOrder(clickFirst('main button[aria-label^="Work:"]'), clickText(view))

/** What is made to be clicked through counts every press, and each time for the same thing. */
const clickedThrough: readonly Place[] = [
  { route: 'tasks', steps: workAs('List'), controls: [/^High$/, /^To do$/] },
  { route: 'tasks', steps: workAs('Board'), controls: [/^High$/] },
]

/**
 * Here a pattern is meant to fit several rows. The test uses the first pattern of each place and
 * needs at least three rows for it, hence four people who ask.
 */
const oneAfterTheOther: readonly Place[] = [
  { route: '', controls: [/^Check in /] },
  { route: 'habits', steps: forget('habit-walk'), controls: [/^Check in /] },
  { route: 'tasks', steps: workAs('List'), controls: [/^Mark "(Invoice|Review|Plan|Write)/] },
  {
    route: 'grove',
    steps: inOrder(inGrove('aiko', 'ben', 'chen', 'dee'), clickText('Requests (4)')),
    controls: [/^Let them$/],
  },
]

const userData = mkdtempSync(join(tmpdir(), 'pellmora-presses-'))
let app: RunningApp
let page: Page
/**
 * What localStorage held when `beforeAll` was done. `open` writes it back beneath the values of
 * the scene.
 */
let storage: Readonly<Record<string, string>>
/** The ids of everything that stands there before a press. */
let things: ReadonlySet<string>

const write = (statements: readonly string[]) =>
  page.evaluate((texts) => window.AppBridge!.dbBatch(texts.map((sql) => ({ sql }))), statements)

/** Small values follow when the page has time. */
const tables = BACKUP_TABLES.filter((table) => table !== 'app_meta')

/**
 * Waits for so many frames without a change, two seconds at most: a timer never rests. A row that was ticked off leaves the
 * page first, and is written then.
 */
const rest = (frames = 30) =>
  page.evaluate(async (wanted) => {
    // Counts the frames in a row without a change. The observer sets it back to zero, so at 60
    // frames a second the usual 30 stand for about half a second of quiet. New nodes and new text
    // count as changes, attributes do not.
    let still = 0
    const observer = new MutationObserver(() => (still = 0))
    observer.observe(document, { subtree: true, childList: true, characterData: true })
    // The limit is taken from `performance.now`, which does not follow the page's Date and its
    // moved clock.
    for (const end = performance.now() + 2000; still < wanted && performance.now() < end; still += 1)
      await new Promise(requestAnimationFrame)
    observer.disconnect()
  }, frames)

/** The rows that have come and gone since the page was opened. */
async function changedRows(): Promise<readonly string[]> {
  // EXCEPT is asked both ways for each table: "-" marks a row that is in the copy alone, "+" one
  // that is in the table alone. A task that was ticked off therefore appears twice, once as it was
  // and once as it is.
  const rows = await page.evaluate(async (names) => {
    const found = names.flatMap((table) =>
      [
        ['-', `kept_${table}`, table],
        ['+', table, `kept_${table}`],
      ].map(async ([sign, one, other]) => {
        const some = await window.AppBridge!.dbQuery(`SELECT * FROM ${one} EXCEPT SELECT * FROM ${other}`)
        return (some as Row[]).map((row) => `${sign} ${table} ${JSON.stringify(row)}`)
      }),
    )
    return (await Promise.all(found)).flat()
  }, tables)
  // Who is let into my grove stands in the cloud.
  const answers = await page.evaluate(async () => {
    const { calls } = (await window.AppBridge!.invoke('test-fake-social', { calls: true })) as {
      calls: readonly { readonly name: string; readonly args: readonly unknown[] }[]
    }
    return calls
      .filter(({ name }) => name === 'respondFollow')
      .map(({ args }) => JSON.stringify({ userId: args[0], isLetIn: args[1] }))
  })
  // The set merges equal answers, so the same answer given twice to the same person counts as one.
  return [...rows, ...new Set(answers)]
}

/** Without the stamps and ids that each press makes anew. */
async function changes(frames?: number): Promise<readonly string[]> {
  // The page needs to be at rest first, or a row that is written late would be missing. A stamp
  // such as 09:30:12.345Z becomes "now", while one on the full minute, such as 09:30:00.000Z, is
  // kept and compared. Sorting comes last, so the order in which rows were read makes no
  // difference.
  await rest(frames)
  return (await changedRows())
    .map((row) =>
      row
        .replace(/"(updated_at|device_id|hash|prev_hash)":"[^"]*"/g, '')
        .replace(/\d{4}-\d\d-\d\dT[\d:]+(?!00\.000Z)\d\d\.\d{3}Z/g, 'now')
        .replace(/[\da-f]{8}-[\da-f-]{27}/g, 'id'),
    )
    .toSorted()
}

/** The same moment each time: the same rows, the same storage, a fresh page. */
async function open({ route, hour, storage: more = {}, steps }: Place): Promise<void> {
  // A copy, since `setHours` changes the date it is called on and `moment` serves every scene.
  const at = new Date(moment)
  if (hour) at.setHours(hour)
  // The rows go back before the reload, so the new page starts from them.
  await write(
    BACKUP_TABLES.flatMap((table) => [
      `DELETE FROM ${table}`,
      `INSERT INTO ${table} SELECT * FROM kept_${table}`,
    ]),
  )
  // What work earns is paid later, and would come in the middle of the next press.
  const settings = { momentum: { enabled: route === 'momentum', reveals: false } }
  // Of the values spread together below, the later ones win, and a scene's "app-settings" replaces
  // the whole entry. That is why `withoutTasks` has to switch momentum off itself.
  await page.evaluate(
    (values, hash, clock) => {
      localStorage.clear()
      // A string is stored as it stands, anything else as JSON. A value that the app reads as JSON
      // text needs its own quotes, as in '"inbox"'.
      for (const [key, value] of Object.entries(values))
        localStorage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value))
      // sessionStorage is not touched by the clearing above and outlives the reload, so the clock
      // is there when the page starts.
      sessionStorage.setItem('clock', clock)
      // Replacing the entry changes the address without a hashchange event, so the old page does
      // not move to the new route before it is reloaded.
      history.replaceState(null, '', hash)
    },
    { ...storage, 'app-settings': settings, ...more },
    `#/${route}`,
    at.toISOString(),
  )
  await invoke('test-fake-social', { reset: true, clearCalls: true })(page)
  await page.reload()
  // Nothing may differ from the copies before the steps run, or the result would hold changes that
  // no press has made. What the steps change themselves does appear in later results, alike in
  // each run.
  expect(await changes(8)).toEqual([])
  if (!steps) return
  await steps(page)
  await rest(8)
}

/**
 * Waits for the first visible button, in the page or a dialog, whose label or else text fits. A
 * RegExp cannot be passed to the page, so its source goes there and is built again; flags would be
 * lost on the way.
 */
async function find(name: RegExp): Promise<ElementHandle<Element>> {
  const found = await page.waitForFunction(
    (pattern) =>
      [...document.querySelectorAll<HTMLElement>('main button, [role=dialog] button')].find(
        (control) =>
          control.checkVisibility() &&
          new RegExp(pattern).test((control.ariaLabel ?? control.innerText).trim()),
      ),
    {},
    name.source,
  )
  return found.asElement() as ElementHandle<Element>
}

/** Milliseconds between two presses that belong together. By then the page may have changed. */
const apart = 100

/**
 * What sets one press apart from the other: its number, 1 or 2, and its time in seconds.
 */
type Half = { readonly clickCount: number; readonly timestamp: number }

/** The presses are marked with their time, since a busy machine takes longer. */
async function twice(press: (browser: CDPSession, half: Half) => Promise<void>): Promise<void> {
  const browser = await page.createCDPSession()
  // Set back by one interval so that the first press is stamped with the present. At 10,000 ms the
  // start is 9,900, and the presses carry 10.0 and 10.1 seconds even if the second is sent later.
  const start = Date.now() - apart
  for (const clickCount of [1, 2]) {
    await press(browser, { clickCount, timestamp: (start + clickCount * apart) / 1000 })
    await pause(apart)
  }
  await browser.detach()
}

/**
 * The point is fixed before the first press. The second goes to the same spot, whatever has moved
 * there or vanished by then.
 */
async function doubleClick(control: ElementHandle<Element>): Promise<void> {
  await control.hover()
  const place = await control.clickablePoint()
  await twice(async (browser, half) => {
    for (const type of ['mousePressed', 'mouseReleased'] as const)
      await browser.send('Input.dispatchMouseEvent', { type, ...place, ...half, button: 'left' })
  })
}

/**
 * The control gets the focus once, before the first Enter. If that press moves the focus, the
 * second one goes to wherever it is now, as it would for a person.
 */
async function doubleEnter(control: ElementHandle<Element>): Promise<void> {
  await control.focus()
  // With the carriage return as text, a keypress follows the keydown, and that is what makes Enter
  // activate a button.
  const enter = { key: 'Enter', code: 'Enter', windowsVirtualKeyCode: 13, text: '\r' }
  await twice(async (browser, { timestamp }) => {
    for (const type of ['keyDown', 'keyUp'] as const)
      await browser.send('Input.dispatchKeyEvent', { type, ...enter, timestamp })
  })
}

/** The things that were there from the start whose rows differ, and the people who were answered. */
function touched(before: readonly string[], after: readonly string[]): readonly string[] {
  // Rows found in one list but not in the other, in either direction.
  const differing = [...before, ...after].filter((row) => !before.includes(row) || !after.includes(row))
  // Fits "id" as well as "habit_id" or "task_id", with or without quotes around the value. A new
  // log of a walk thus leads to "habit-walk", while the log's own new id is dropped because
  // `things` does not hold it. People are kept without that test, as they stand in the answers and
  // not in the tables.
  const ids = differing.flatMap((row) => [...row.matchAll(/"(?:\w+_)?(id|userId)":"?([^",}]+)/g)])
  return [...new Set(ids.flatMap(([, key, id]) => (key === 'userId' || things.has(id!) ? id! : [])))]
}

const hasUndo = () =>
  page.evaluate(() =>
    [...document.querySelectorAll('[data-toasts] button')].some(({ textContent }) => textContent === 'Undo'),
  )

beforeAll(async () => {
  // The store is filled before the launch, so the app finds the whole week there on its first
  // start.
  await fillStore(userData, believableWeek(moment))
  app = await launchApp({
    userData,
    screen: '1280x1000',
    env: { PELLMORA_FAKE_AUTH: '1', PELLMORA_FAKE_SOCIAL: '1' },
  })
  page = app.page
  // Comes before the clock is set and the page is reloaded, so that the next load can already
  // follow it.
  await obeyMovedClock(page)
  // Its first look at a long history pays for it.
  await page.evaluate((clock) => {
    sessionStorage.setItem('clock', clock)
    location.hash = '#/momentum'
  }, moment.toISOString())
  await page.reload()
  // The log is shown once the first look has paid. The copies below must be made after that, or
  // each scene would differ from them.
  await seen('[aria-label="Activity log"] li')(page)
  await rest()
  // Badges that count as seen bring no news into the middle of a scene. This stands before the
  // copying, so every restored state has it.
  await write(['UPDATE reward_badges SET seen = 1'])
  // The copy has the same columns in the same order, which both the `SELECT *` in `open` and the
  // EXCEPT rely on.
  for (const table of BACKUP_TABLES)
    await page.evaluate(
      (sql) => window.AppBridge!.dbQuery(sql),
      `CREATE TABLE kept_${table} AS SELECT * FROM ${table}`,
    )
  // The spread makes a plain object of the storage, which can be handed over from the page.
  storage = await page.evaluate(() => ({ ...localStorage }))
  const rows = await page.evaluate(
    (names) => Promise.all(names.map((table) => window.AppBridge!.dbQuery(`SELECT * FROM ${table}`))),
    BACKUP_TABLES,
  )
  // A row without an id is known by its `article_id`. Both become text, since `touched` cuts its
  // ids out of text.
  things = new Set((rows.flat() as Row[]).map(({ id, article_id }) => String(id ?? article_id)))
})
// The app has to let go of the folder before it is removed.
afterAll(async () => {
  await app?.close()
  removeFolder(userData)
})

/**
 * One test for each control: a place with four patterns gives four tests, and each opens the place
 * afresh. Route and pattern go into the title.
 */
const pressesOf = (table: readonly Place[]) =>
  table.flatMap((place) => place.controls.map((control) => [place.route, control, place] as const))

test.each(pressesOf(places))('on /%s a press of %s counts once, whatever follows', async (_, name, place) => {
  await open(place)
  await (await find(name)).click()
  // The result of a single click is the measure for the three checks that follow.
  const once = await changes()
  // The spaces go to whatever has the focus after the click, be it the same button or something
  // that took its place.
  for (let count = 0; count < 3; count++) await page.keyboard.press('Space')
  // A soft expectation lets the other ways of pressing run too, so one failure does not hide the
  // rest.
  expect.soft(await changes(), 'after three spaces').toEqual(once)

  await open(place)
  await doubleClick(await find(name))
  expect.soft(await changes(), 'after a double click').toEqual(once)

  await open(place)
  await doubleEnter(await find(name))
  expect.soft(await changes(), 'after two Enters').toEqual(once)
})

test.each(pressesOf([...places, ...clickedThrough]))(
  'on /%s %s, pressed again in its place after a look, changes one thing or can be taken back',
  async (_, name, place) => {
    // For example, the first press ticks off habit-walk and the next row slides into its place. If
    // the second press then changes habit-read, that is the other thing, and the test fails unless
    // an "Undo" is on offer.
    await open(place)
    const control = await find(name)
    await control.hover()
    // The point is kept, because looking for the control again could find it somewhere else.
    const { x, y } = await control.clickablePoint()
    // The steps of the scene may have changed rows already, so they are read before the first
    // press and not counted as its work.
    const atFirst = await changedRows()
    await page.mouse.click(x, y)
    // Long enough for the second press to be one of its own and not the second half of a double
    // click.
    await pause(800)
    const once = await changedRows()
    await page.mouse.click(x, y)
    await pause(800)
    const meant = touched(atFirst, once)
    const others = touched(once, await changedRows()).filter((thing) => !meant.includes(thing))
    if (!(await hasUndo())) expect(others).toEqual([])
  },
)

/** The middle of everything of that name that can be pressed now. */
async function placesOf(name: RegExp) {
  // Waits until at least one fits, since the reading below does not wait.
  await find(name)
  return page.evaluate(
    (pattern) =>
      [...document.querySelectorAll<HTMLElement>('main button, [role=dialog] button')].flatMap((control) => {
        const { left, top, width, height } = control.getBoundingClientRect()
        const place = { x: left + width / 2, y: top + height / 2 }
        const says = (control.ariaLabel ?? control.innerText).trim()
        // A control that is covered or lies outside the window is left out: the element at its
        // middle is then another one, or null.
        const isFree = control.contains(document.elementFromPoint(place.x, place.y))
        return isFree && new RegExp(pattern).test(says) ? [place] : []
      }),
    name.source,
  )
}

/**
 * A mouse passes over the page and rests for a moment before it clicks, so the page can react to
 * the pointer. A finger taps without any of that.
 */
const hands = {
  mouse: async ({ x, y }: { readonly x: number; readonly y: number }) => {
    await page.mouse.move(x, y, { steps: 5 })
    await pause(100)
    await page.mouse.click(x, y)
  },
  finger: ({ x, y }: { readonly x: number; readonly y: number }) => page.touchscreen.tap(x, y),
}

test.each(
  oneAfterTheOther.flatMap((place) =>
    (['mouse', 'finger'] as const).map((hand) => [place.route, hand, place] as const),
  ),
)('on /%s rows that are pressed one after the other by %s are all meant', async (_, hand, place) => {
  await page.setViewport({ width: 1280, height: 800 })
  await open(place)
  // The places are read once, before the first press. Rows that moved up while others are still
  // being pressed would be missed or hit by mistake.
  const rows = await placesOf(place.controls[0]!)
  expect(rows.length).toBeGreaterThan(2)
  const atFirst = await changedRows()
  for (const row of rows) {
    await hands[hand](row)
    await pause(800)
  }
  // As many things must differ as there were rows, so each press has met a row of its own.
  await expect.poll(async () => touched(atFirst, await changedRows())).toHaveLength(rows.length)
  // Null ends the fixed size, and the page fills its window again for the tests that follow.
  await page.setViewport(null)
})

test('what stands below people who are unblocked stays under the hand that is on its way there', async () => {
  await open({
    route: 'settings?group=grove',
    steps: inOrder(
      inGrove(),
      ...['aiko', 'ben', 'chen'].map((name) => invoke('social:block', { userId: `fake-${name}` })),
      seen('::-p-text(Unblock)'),
    ),
    controls: [],
  })
  // Three people are blocked, and the first of them is let go.
  const [first] = await placesOf(/^Unblock/)
  const shown = () =>
    page.evaluate(
      () => JSON.parse(localStorage.getItem('app-settings')!).grove?.visibility as Record<string, boolean>,
    )
  const below = (await page.waitForSelector('label ::-p-text(Days I showed up this week)'))!
  // Measured while all three still stand there. If the list closed up at once after the first is
  // unblocked, this point would lie on something else when the hand arrives.
  const place = await below.clickablePoint()
  await hands.mouse(first!)
  await page.waitForSelector('[data-toasts] ::-p-text(is unblocked)')
  await hands.mouse(place)
  // Polled, because the setting may be stored a moment after the press.
  await expect.poll(shown).toMatchObject({ showUpWeek: false, focusWeekMinutes: false })
})

test('a mood that is pressed again in its place is taken back', async () => {
  await open({ route: 'diary', controls: [] })
  await page.evaluate(() => void (location.hash = '#/diary?new=prompt'))
  const face = await find(/^Great$/)
  await face.hover()
  // One point serves both presses, so the face has to stay where it is once it is chosen.
  const { x, y } = await face.clickablePoint()
  // The first press stores 5 and the second takes it back to null. Waiting for each value in turn
  // keeps the two from running together.
  for (const mood_score of [5, null]) {
    await page.mouse.click(x, y)
    await expect
      .poll(() =>
        page.evaluate(() =>
          window.AppBridge!.dbQuery('SELECT mood_score FROM diary_entries ORDER BY created_at DESC LIMIT 1'),
        ),
      )
      .toEqual([{ mood_score }])
  }
})

test('what is pressed beside the text of the diary leaves the next words in the text', async () => {
  await open({ route: 'diary', controls: [] })
  await page.evaluate(() => void (location.hash = '#/diary?new=prompt'))
  const text = (await page.waitForSelector('.ProseMirror'))!
  await text.click()
  await page.keyboard.type('The')
  // After each control the next word is typed without a click into the text. It arrives in the
  // right place only if the press has left the focus and the caret where they were.
  for (const [control, word] of [
    [/^Another question$/, 'ferry'],
    [/^Good$/, 'was'],
    [/^calm$/, 'late'],
    [/^Add to entry$/, 'again'],
  ] as const) {
    await (await find(control)).click()
    await page.keyboard.type(` ${word}`)
  }
  // Looks for the sentence within the text, since the controls may add words of their own around
  // it.
  expect(await text.evaluate((shown) => shown.textContent)).toContain('The ferry was late again')
})
