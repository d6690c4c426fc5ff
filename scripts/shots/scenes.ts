import type { Page } from 'puppeteer-core'

export type Scene = {
  readonly name: string
  /** What the data folder holds. */
  readonly data: 'week' | 'empty' | 'heavy'
  readonly route: string
  readonly size?: readonly [width: number, height: number]
  /** Brings the page to the moment worth a picture. */
  readonly steps?: (page: Page) => Promise<void>
}

const press =
  (...keys: readonly string[]) =>
  async (page: Page) => {
    for (const key of keys) await page.keyboard.press(key as 'Enter')
  }

const chord = (key: string) => async (page: Page) => {
  await page.keyboard.down('Control')
  await page.keyboard.press(key as 'KeyK')
  await page.keyboard.up('Control')
}

/** Presses the first control whose accessible name or text begins with the given words. */
const click = (name: string) => async (page: Page) => {
  await page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
}

const clickText = (text: string) => (page: Page) => page.locator(`::-p-text(${text})`).click()

const inOrder =
  (...steps: readonly ((page: Page) => Promise<void>)[]) =>
  async (page: Page) => {
    for (const step of steps) await step(page)
  }

const openCategory = (name: string) => (page: Page) =>
  page.locator(`main button[aria-label^="${name}:"]`).click()
const clickAll = (selector: string) => async (page: Page) => {
  for (const control of await page.$$(selector))
    await control.evaluate((node) => (node as HTMLElement).click())
}

const severalWindows = inOrder(
  openCategory('Work'),
  clickAll('main button[aria-label^="Studio:"], main button[aria-label^="Personal:"]'),
)

const taskScenes: readonly Scene[] = [
  { name: 'tasks', data: 'week', route: 'tasks' },
  { name: 'tasks-small', data: 'week', route: 'tasks', size: [1000, 700] },
  { name: 'tasks-large', data: 'week', route: 'tasks', size: [1920, 1080] },
  { name: 'tasks-empty', data: 'empty', route: 'tasks' },
  { name: 'tasks-heavy', data: 'heavy', route: 'tasks' },
  { name: 'tasks-new', data: 'week', route: 'tasks?new=1' },
  { name: 'tasks-new-first', data: 'empty', route: 'tasks?new=1' },
  { name: 'tasks-board', data: 'week', route: 'tasks', steps: openCategory('Work') },
  {
    name: 'tasks-cards',
    data: 'week',
    route: 'tasks',
    steps: inOrder(openCategory('Work'), clickText('Cards')),
  },
  {
    name: 'tasks-list',
    data: 'week',
    route: 'tasks',
    steps: inOrder(openCategory('Work'), clickText('List')),
  },
  {
    name: 'tasks-filter',
    data: 'week',
    route: 'tasks',
    steps: inOrder(openCategory('Work'), clickText('Filter')),
  },
  { name: 'tasks-board-heavy', data: 'heavy', route: 'tasks', steps: openCategory('Work') },
  { name: 'tasks-windows', data: 'week', route: 'tasks', size: [1600, 1000], steps: severalWindows },
  {
    name: 'tasks-dock',
    data: 'week',
    route: 'tasks',
    steps: inOrder(severalWindows, clickAll('button[title="Minimize"]'), (page) => page.focus('[data-chip]')),
  },
  { name: 'tasks-picker', data: 'week', route: 'tasks', steps: clickText('Add from your lists') },
  { name: 'tasks-reschedule', data: 'week', route: 'tasks', steps: clickText('needs a new date') },
  { name: 'tasks-new-category', data: 'week', route: 'tasks', steps: clickText('New category') },
  {
    name: 'tasks-delete-category',
    data: 'week',
    route: 'tasks',
    steps: inOrder(clickAll('[aria-label="More options for Music"]'), clickText('Delete category')),
  },
]

const settingsGroups = [
  'general',
  'sound',
  'account',
  'focus',
  'notifications',
  'sections',
  'keyboard',
  'ai',
  'data',
  'help',
]

export const scenes: readonly Scene[] = [
  ...taskScenes,
  { name: 'calendar-week', data: 'week', route: 'calendar', steps: press('KeyW') },
  { name: 'calendar-day', data: 'week', route: 'calendar', steps: press('KeyD') },
  { name: 'calendar-month', data: 'week', route: 'calendar', steps: press('KeyM') },
  { name: 'calendar-agenda', data: 'week', route: 'calendar', steps: press('KeyA') },
  { name: 'calendar-small', data: 'week', route: 'calendar', size: [1000, 700], steps: press('KeyW') },
  { name: 'calendar-large', data: 'week', route: 'calendar', size: [1920, 1080], steps: press('KeyW') },
  { name: 'calendar-empty', data: 'empty', route: 'calendar', steps: press('KeyW') },
  { name: 'calendar-crowded', data: 'heavy', route: 'calendar', steps: press('KeyW') },
  { name: 'extensions', data: 'week', route: 'extensions' },
  { name: 'palette', data: 'week', route: 'tasks', steps: chord('KeyK') },
  {
    name: 'palette-search',
    data: 'week',
    route: 'tasks',
    steps: inOrder(chord('KeyK'), (page) => page.keyboard.type('sound')),
  },
  {
    name: 'bell',
    data: 'week',
    route: 'tasks',
    steps: (page) => page.click('button[aria-label^="Notifications"]'),
  },
  {
    name: 'profile-menu',
    data: 'week',
    route: 'tasks',
    steps: (page) => page.click('button[aria-label^="Profile menu"]'),
  },
  { name: 'sidebar-pinned', data: 'week', route: 'tasks', steps: chord('KeyB') },
  { name: 'narrow', data: 'week', route: 'tasks', size: [640, 800] },
  { name: 'drawer', data: 'week', route: 'tasks', size: [640, 800], steps: click('Open menu') },
  ...settingsGroups.map((group): Scene => ({
    name: `settings-${group}`,
    data: 'week',
    route: `settings?group=${group}`,
  })),
]
