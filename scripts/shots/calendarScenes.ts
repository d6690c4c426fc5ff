import { click, clickFirst, clickText, inOrder, press, seen, type Scene, type Step } from './scene.ts'

const week = press('KeyW')
const openItem = (title: string) => inOrder(week, clickFirst(`[data-item][aria-label^="${title}"]`))

/** The planner's second step with as many rocks as it takes. */
const pickRocks: Step = inOrder(
  click('Plan week'),
  clickText('Next', '[aria-modal]'),
  seen('[role=dialog] [aria-pressed]'),
  async (page) => {
    for (const rock of (await page.$$('[role=dialog] [aria-pressed]')).slice(0, 3)) await rock.click()
  },
)

export const calendarScenes: readonly Scene[] = [
  { name: 'calendar-week', data: 'week', route: 'calendar', steps: week },
  { name: 'calendar-day', data: 'week', route: 'calendar', steps: press('KeyD') },
  { name: 'calendar-month', data: 'week', route: 'calendar', steps: press('KeyM') },
  { name: 'calendar-agenda', data: 'week', route: 'calendar', steps: press('KeyA') },
  { name: 'calendar-small', data: 'week', route: 'calendar', size: [1000, 700], steps: week },
  { name: 'calendar-large', data: 'week', route: 'calendar', size: [1920, 1080], steps: week },
  { name: 'calendar-empty', data: 'empty', route: 'calendar', steps: week },
  { name: 'calendar-crowded', data: 'heavy', route: 'calendar', steps: week },
  { name: 'calendar-new', data: 'week', route: 'calendar', steps: click('New') },
  {
    name: 'calendar-new-rest',
    data: 'week',
    route: 'calendar',
    steps: inOrder(click('New'), clickText('Rest', '[aria-modal]')),
  },
  {
    name: 'calendar-edit-series',
    data: 'week',
    route: 'calendar',
    steps: inOrder(openItem('Choir'), click('Edit')),
  },
  {
    name: 'calendar-delete-series',
    data: 'week',
    route: 'calendar',
    steps: inOrder(press('KeyD'), clickFirst('[data-item][aria-label^="Standup"]'), click('Delete…')),
  },
  { name: 'calendar-item', data: 'week', route: 'calendar', steps: openItem('Client call') },
  {
    name: 'calendar-more',
    data: 'heavy',
    route: 'calendar',
    steps: inOrder(press('KeyM'), clickText('more', '[role=gridcell]')),
  },
  { name: 'calendar-layers', data: 'week', route: 'calendar', steps: clickFirst('button[title="Show"]') },
  {
    name: 'calendar-date',
    data: 'week',
    route: 'calendar',
    steps: inOrder(click('New'), clickFirst('[role=dialog] [aria-label^="Date"]')),
  },
  {
    name: 'calendar-time',
    data: 'week',
    route: 'calendar',
    steps: inOrder(click('New'), clickFirst('[role=dialog] [aria-label^="Start time"]')),
  },
  { name: 'calendar-plan-1', data: 'week', route: 'calendar', steps: click('Plan week') },
  { name: 'calendar-plan-2', data: 'week', route: 'calendar', steps: pickRocks },
  {
    name: 'calendar-plan-3',
    data: 'week',
    route: 'calendar',
    steps: inOrder(pickRocks, click('Find times')),
  },
  {
    name: 'calendar-plan-empty',
    data: 'empty',
    route: 'calendar',
    steps: inOrder(click('Plan week'), clickText('Next', '[aria-modal]')),
  },
]
