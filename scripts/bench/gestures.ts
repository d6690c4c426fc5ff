import type { Page } from 'puppeteer-core'

/** What the user does, and how to see its answer. */
export type Gesture = {
  readonly name: string
  /** Brings the page to the moment before the gesture. */
  readonly prepare: (page: Page) => Promise<unknown>
  readonly input: (page: Page, round: number) => Promise<unknown>
  /** The input event from which the time runs. */
  readonly event: 'click' | 'keydown'
  /** An expression of the page that holds once the answer is in the document. */
  readonly shown: string
}

/** Something that is pressed and carried about. */
export type Drag = {
  readonly name: string
  readonly prepare: (page: Page) => Promise<unknown>
  readonly handle: string
  /** What is in the page only while something is carried. */
  readonly carried: string
}

const heading = "document.querySelector('main h1')?.textContent"
const board = '[aria-label="Work tasks"]'
const checkIn = 'main [aria-label^="Check in "]'
const step = 'main section li [aria-label^="Mark "]'
const isTicked = `document.querySelector('${step}').hasAttribute('data-checked')`
const openTask = `${board} [aria-label="To do"] [aria-label^="Mark "]`

const answers: Readonly<Record<string, string>> = {
  today: `document.querySelector('[data-tour="today-now"] h2') && document.querySelector('[data-card="habits"] li')`,
  tasks: `${heading} === 'Tasks' && document.querySelector('main [aria-label$="Open board."]')`,
  calendar: `document.querySelector('main [data-tour="calendar"]')?.childElementCount`,
  habits: `${heading} === 'Habits' && document.querySelector('main [aria-label^="Check in "]')`,
  settings: `${heading} === 'Settings'`,
  notes: `${heading} === 'All notes'`,
  diary: `${heading} === 'Diary' && document.querySelector('main time')`,
  wellness: `${heading} === 'Wellness'`,
  goals: `${heading} === 'Goals & Projects' && document.querySelector('main article')`,
  extensions: `${heading} === 'Make Pellmora yours.'`,
}

/**
 * Nothing here keeps hold of an element: its whole screen would stay in memory once it is left, and slow down the next
 * ones.
 */
async function untilSeen(page: Page, selector: string): Promise<void> {
  const element = await page.waitForSelector(selector, { visible: true })
  await element!.dispose()
}

const isThere = (page: Page, selector: string) => page.$$eval(selector, ({ length }) => length > 0)

async function press(page: Page, selector: string): Promise<void> {
  const element = (await page.waitForSelector(selector, { visible: true }))!
  await element.evaluate((shown) => shown.scrollIntoView({ block: 'nearest' }))
  const { x, y, width, height } = (await element.boundingBox())!
  await element.dispose()
  await page.mouse.click(x + width / 2, y + height / 2)
}

async function goTo(page: Page, id: string): Promise<void> {
  await press(page, `[data-nav="${id}"]`)
  await page.waitForFunction(`Boolean(${answers[id]})`)
}

const opening = (id: string, from = 'today'): Gesture => ({
  name: `Open ${id}`,
  prepare: (page) => goTo(page, from),
  input: (page) => press(page, `[data-nav="${id}"]`),
  event: 'click',
  shown: answers[id]!,
})

/** In a window that has just been opened and has come to rest. */
const firstVisit = (id: string): Gesture => ({
  ...opening(id),
  name: `Open ${id} for the first time`,
  async prepare(page) {
    await goTo(page, 'today')
    await page.reload()
    await untilSeen(page, `[data-nav="${id}"]`)
    await new Promise((resolve) => setTimeout(resolve, 1500))
  },
})

const turning = (range: 'month' | 'week'): Gesture => ({
  name: `Turn a ${range}`,
  async prepare(page) {
    await goTo(page, 'calendar')
    await page.keyboard.press(range === 'month' ? 'KeyM' : 'KeyW')
    await page.evaluate(`requestAnimationFrame(() => { window.turnedFrom = ${heading} })`)
  },
  input: (page, round) => page.keyboard.press(round % 2 === 0 ? 'ArrowRight' : 'ArrowLeft'),
  event: 'keydown',
  shown: `${heading} !== window.turnedFrom`,
})

const line = "document.querySelector('.ProseMirror p')?.textContent"

const openingNote = (title: string): Gesture => ({
  name: `Open the ${title.toLowerCase()}`,
  async prepare(page) {
    await goTo(page, 'today')
    await goTo(page, 'notes')
    await untilSeen(page, `main ::-p-text(${title})`)
  },
  input: (page) => press(page, `main ::-p-text(${title})`),
  event: 'click',
  shown: `${line}?.startsWith('${title}')`,
})

async function openBoard(page: Page): Promise<void> {
  if (await isThere(page, openTask)) return
  await goTo(page, 'tasks')
  // By keyboard, and the pointer away: the sidebar opens under it and would lie over the board.
  await page.mouse.move(900, 30)
  await page.focus('[aria-label^="Work: "]')
  await page.keyboard.press('Enter')
  await untilSeen(page, openTask)
}

/**
 * In this order: a window that has been used for minutes is no new one any more, and an open board lies over the page
 * from then on.
 */
export const gestures: readonly Gesture[] = [
  firstVisit('tasks'),
  firstVisit('calendar'),
  firstVisit('habits'),
  opening('tasks'),
  opening('calendar'),
  opening('habits'),
  opening('settings'),
  opening('extensions'),
  opening('goals'),
  opening('wellness'),
  opening('notes'),
  openingNote('Short note'),
  openingNote('Long note'),
  {
    name: 'A key in the long note',
    async prepare(page) {
      if (!(await isThere(page, '.ProseMirror'))) {
        await goTo(page, 'notes')
        await press(page, 'main ::-p-text(Long note)')
      }
      await press(page, '.ProseMirror p')
      await page.evaluate(`window.lineBefore = ${line}`)
    },
    input: (page, round) => page.keyboard.type(String(round % 10)),
    event: 'keydown',
    shown: `${line} !== window.lineBefore`,
  },
  opening('diary'),
  {
    name: 'Open one goal',
    prepare: (page) => goTo(page, 'goals'),
    input: (page) => press(page, 'main article h3'),
    event: 'click',
    shown: `document.querySelector('[aria-label="New step"]')`,
  },
  {
    name: 'Open one habit',
    prepare: (page) => goTo(page, 'habits'),
    input: (page) => press(page, 'main li > button'),
    event: 'click',
    shown: `document.querySelector('main [data-day]')`,
  },
  {
    name: 'Open profile',
    async prepare(page) {
      await goTo(page, 'today')
      // A task was done since the last visit.
      await page.evaluate(
        "window.AppBridge.dbQuery('UPDATE task_completions SET title = title WHERE rowid = 1')",
      )
      await press(page, 'header :is([aria-label^="Profile menu"], [aria-label="Set up your profile"])')
    },
    input: (page) => press(page, '[role=menu] ::-p-text(View profile)'),
    event: 'click',
    shown: "document.querySelector('main dl dd')",
  },
  opening('today', 'tasks'),
  turning('month'),
  turning('week'),
  {
    name: 'Check in a habit',
    prepare: (page) => goTo(page, 'habits'),
    input: (page) => press(page, checkIn),
    event: 'click',
    shown: "document.querySelector('main [data-just-checked]')",
  },
  {
    name: 'Tick a step of a goal',
    async prepare(page) {
      await goTo(page, 'goals')
      await press(page, 'main article h3')
      await untilSeen(page, step)
      await page.evaluate(`window.wasTicked = ${isTicked}`)
    },
    input: (page) => press(page, step),
    event: 'click',
    shown: `${isTicked} !== window.wasTicked`,
  },
  {
    name: 'Tick a task on the board',
    async prepare(page) {
      await openBoard(page)
      await page.evaluate(`window.ticked = document.querySelector('${openTask}')`)
    },
    input: (page) => press(page, openTask),
    event: 'click',
    shown: "window.ticked.hasAttribute('data-done')",
  },
]

export const drags: readonly Drag[] = [
  {
    name: 'a card of the board',
    prepare: openBoard,
    handle: `${board} [aria-label="To do"] [role=listitem]`,
    carried: '[style*="translate3d"]',
  },
  {
    name: 'a block of the calendar',
    async prepare(page) {
      await goTo(page, 'calendar')
      await page.mouse.move(900, 30)
      await page.keyboard.press('KeyW')
      await page.keyboard.press('KeyT')
    },
    handle: '[data-item][aria-keyshortcuts]',
    carried: '[data-dragging]',
  },
]
