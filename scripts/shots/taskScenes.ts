import type { Page } from 'puppeteer-core'
import { clickAll, clickFirst, clickText, inOrder, type Scene, type Step } from './scene.ts'

const openCategory = (name: string) => clickFirst(`main button[aria-label^="${name}:"]`)
const workAs = (view: string) => inOrder(openCategory('Work'), clickText(view))

const severalWindows = inOrder(
  openCategory('Work'),
  clickAll('main button[aria-label^="Studio:"], main button[aria-label^="Personal:"]'),
)

/** A write that the database refuses, and one that can be taken back. */
const twoToasts: Step = async (page: Page) => {
  const query = (sql: string) => page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)
  await query(`CREATE TRIGGER refuse BEFORE INSERT ON tasks BEGIN SELECT RAISE(ABORT, 'disk full'); END`)
  try {
    await page.type('[aria-label="Quick add a task"]', 'Frame the autumn print')
    await page.keyboard.press('Enter')
    await page.waitForSelector('[role=alert]')
  } finally {
    await query('DROP TRIGGER refuse')
  }
  await inOrder(
    workAs('List'),
    clickFirst('[aria-label^="More options for \\""]'),
    clickText('Delete task'),
  )(page)
}

export const taskScenes: readonly Scene[] = [
  { name: 'tasks', data: 'week', route: 'tasks' },
  { name: 'tasks-small', data: 'week', route: 'tasks', size: [1000, 700] },
  { name: 'tasks-large', data: 'week', route: 'tasks', size: [1920, 1080] },
  { name: 'tasks-empty', data: 'empty', route: 'tasks' },
  { name: 'tasks-heavy', data: 'heavy', route: 'tasks' },
  { name: 'tasks-new', data: 'week', route: 'tasks?new=1' },
  { name: 'tasks-new-first', data: 'empty', route: 'tasks?new=1' },
  { name: 'tasks-new-due', data: 'week', route: 'tasks?new=1', steps: clickText('Pick…') },
  { name: 'tasks-new-estimate', data: 'week', route: 'tasks?new=1', steps: clickText('Custom') },
  { name: 'tasks-board', data: 'week', route: 'tasks', steps: openCategory('Work') },
  { name: 'tasks-cards', data: 'week', route: 'tasks', steps: workAs('Cards') },
  { name: 'tasks-list', data: 'week', route: 'tasks', steps: workAs('List') },
  { name: 'tasks-filter', data: 'week', route: 'tasks', steps: workAs('Filter') },
  { name: 'tasks-board-heavy', data: 'heavy', route: 'tasks', steps: openCategory('Work') },
  { name: 'tasks-windows', data: 'week', route: 'tasks', size: [1600, 1000], steps: severalWindows },
  {
    name: 'tasks-dock',
    data: 'week',
    route: 'tasks',
    steps: inOrder(severalWindows, clickAll('button[title="Minimize"]'), (page) => page.focus('[data-chip]')),
  },
  {
    name: 'tasks-menu',
    data: 'week',
    route: 'tasks',
    steps: inOrder(workAs('List'), clickFirst('[aria-label^="More options for \\""]')),
  },
  { name: 'tasks-picker', data: 'week', route: 'tasks', steps: clickText('Add from your lists') },
  { name: 'tasks-reschedule', data: 'week', route: 'tasks', steps: clickText('needs a new date') },
  { name: 'tasks-new-category', data: 'week', route: 'tasks', steps: clickText('New category') },
  {
    name: 'tasks-category-menu',
    data: 'week',
    route: 'tasks',
    steps: clickFirst('[aria-label="More options for Music"]'),
  },
  {
    name: 'tasks-delete-category',
    data: 'week',
    route: 'tasks',
    steps: inOrder(clickFirst('[aria-label="More options for Music"]'), clickText('Delete category')),
  },
  { name: 'tasks-toasts', data: 'week', route: 'tasks', steps: twoToasts },
]
