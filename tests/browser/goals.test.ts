import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { launchApp, type RunningApp } from './launchApp.ts'
import { seriousFindings } from './seriousFindings.ts'

let app: RunningApp

const query = (sql: string) => app.page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)
/** Writes end a moment after the screen has answered. */
const expectRows = (sql: string) => expect.poll(() => query(sql))
const button = (name: string, inside = '') =>
  app.page.locator(`${inside} ::-p-aria([name='${name}'][role="button"])`.trim()).click()
const field = (name: string) => app.page.locator(`[aria-label="${name}"]`).click()
const seen = (text: string) => app.page.waitForSelector(`::-p-text(${text})`)
const open = (route: string) => app.page.evaluate((hash) => void (location.hash = hash), `#/${route}`)
const dialog = '[role=dialog]'

async function write(text: string): Promise<void> {
  await app.page.keyboard.type(text)
  await app.page.keyboard.press('Enter')
}

const title = 'Open the print shop'
const log = `SELECT type, json_extract(payload, '$.title') AS title FROM goal_activity ORDER BY rowid`
const steps = 'SELECT title, done, task_id IS NOT NULL AS sent FROM goal_steps ORDER BY order_index'

beforeAll(async () => {
  app = await launchApp()
})
afterAll(() => app?.close())

describe('a goal, from the wizard to its last milestone', () => {
  it('starts with its reason, its target and its milestones', async () => {
    await open('goals')
    await seen('What do you want to finish this year?')
    expect(await seriousFindings(app.page)).toEqual([])
    await button('New goal', 'main header')
    await app.page.waitForSelector(`${dialog} [aria-label="Goal title"]`)
    await write(title)
    await app.page.waitForSelector(`${dialog} textarea:focus`)
    await app.page.keyboard.type('Because paper smells of summer.')
    await button('3 months', dialog)
    expect(await seriousFindings(app.page)).toEqual([])
    await button('Next', dialog)
    await app.page.waitForSelector(`${dialog} [aria-label="Milestone"]:focus`)
    await write('Find a room')
    // The second is typed, but not added.
    await app.page.keyboard.type('Print the first poster')
    await button('Create goal', dialog)

    await app.page.waitForSelector(`section[aria-label="Milestone 1: Find a room"]`)
    await expectRows('SELECT title, why, status, deadline IS NOT NULL AS dated FROM goals').toEqual([
      { title, why: 'Because paper smells of summer.', status: 'active', dated: 1 },
    ])
    expect(await query('SELECT title, order_index FROM goal_phases ORDER BY order_index')).toEqual([
      { title: 'Find a room', order_index: 0 },
      { title: 'Print the first poster', order_index: 1 },
    ])
  })

  it('ticks a step here, and another one in Tasks', async () => {
    await field('New step')
    await write('Ask in the harbour')
    await write('Measure the press')
    await button('Mark "Ask in the harbour" done')
    await expectRows(steps).toEqual([
      { title: 'Ask in the harbour', done: 1, sent: 0 },
      { title: 'Measure the press', done: 0, sent: 0 },
    ])
    expect(await seriousFindings(app.page)).toEqual([])

    await app.page.locator('[title^="Send to Tasks"]').click()
    await seen(`Sent to Tasks, in the "${title}" list`)
    await seen('In Tasks · To do')
    await expectRows('SELECT title, category, status FROM tasks').toEqual([
      { title: 'Measure the press', category: title, status: 'pending' },
    ])
    await open('tasks')
    await app.page.locator(`main button[aria-label^="${title}:"]`).click()
    await button('Mark "Measure the press" done')
    await expectRows('SELECT status FROM tasks').toEqual([{ status: 'completed' }])

    await open('goals')
    await app.page.locator(`article[aria-label="${title}"]`).click()
    await expectRows(steps).toEqual([
      { title: 'Ask in the harbour', done: 1, sent: 0 },
      { title: 'Measure the press', done: 1, sent: 1 },
    ])
    await expectRows(log).toEqual([
      { type: 'goal_created', title },
      { type: 'milestone_added', title: 'Find a room' },
      { type: 'milestone_added', title: 'Print the first poster' },
      { type: 'step_done', title: 'Ask in the harbour' },
      { type: 'step_sent', title: 'Measure the press' },
      { type: 'step_done', title: 'Measure the press' },
    ])
  })

  it('leaves a step open that was unticked by hand, although its task is done', async () => {
    await button('Mark "Measure the press" not done')
    await expectRows(steps).toMatchObject([{ done: 1 }, { done: 0 }])
    await app.page.reload()
    await app.page.waitForSelector(`[aria-label='Mark "Measure the press" done']`)
    await new Promise((resolve) => setTimeout(resolve, 500))
    expect(await query(steps)).toMatchObject([{ done: 1 }, { done: 0 }])
    await button('Mark "Measure the press" done')
    await seen('All steps done. Ready to call this milestone finished?')
  })

  it('is achieved after its last milestone', async () => {
    await button('Finish milestone', 'main')
    await app.page.waitForSelector(`${dialog} textarea:focus`)
    await app.page.keyboard.type('Asking was the whole trick.')
    await button('Finish milestone', dialog)
    await app.page.waitForSelector(`section[aria-label="Milestone 2: Print the first poster"]`)
    await button('Finish milestone', 'main')
    await app.page.waitForSelector(`${dialog} textarea:focus`)
    await button('Finish milestone', dialog)
    await seen('Every milestone is done. Mark this goal achieved?')
    await button('Mark achieved')
    await seen('Goal achieved')
    await button('Keep going')
    expect(await seriousFindings(app.page)).toEqual([])
    expect(await query('SELECT status, completion_comment FROM goal_phases ORDER BY order_index')).toEqual([
      { status: 'completed', completion_comment: 'Asking was the whole trick.' },
      { status: 'completed', completion_comment: null },
    ])
    await expectRows('SELECT status, achieved_at IS NOT NULL AS dated FROM goals').toEqual([
      { status: 'achieved', dated: 1 },
    ])
  })
})

describe('the steps of a milestone', () => {
  const order = "SELECT title FROM goal_steps WHERE goal_id = 'g' ORDER BY order_index"
  const titles = (...names: string[]) => names.map((name) => ({ title: name }))

  it('are carried by their handle, and a deleted one comes back to its place', async () => {
    await query(`INSERT INTO goals (id, title, created_at) VALUES ('g', 'Garden', '2026-01-01')`)
    await query(`INSERT INTO goal_phases (id, goal_id, title, order_index) VALUES ('p', 'g', 'Beds', 0)`)
    for (const [index, name] of ['Dig', 'Sow', 'Water'].entries())
      await query(
        `INSERT INTO goal_steps (id, goal_id, phase_id, title, done, order_index, created_at)
         VALUES ('s${index}', 'g', 'p', '${name}', 0, ${index}, '2026-01-01')`,
      )
    await open('goals/g')
    const handles = await app.page.waitForSelector('main li:nth-child(3) [aria-label="Drag to reorder"]')
    await handles!.hover()
    const from = (await handles!.boundingBox())!
    const first = (await (await app.page.$(
      'main li:nth-child(1) [aria-label="Drag to reorder"]',
    ))!.boundingBox())!
    const x = from.x + from.width / 2
    await app.page.mouse.down()
    await app.page.mouse.move(x, from.y - 10, { steps: 4 })
    await app.page.mouse.move(x, first.y + 4, { steps: 10 })
    await app.page.mouse.up()
    await expectRows(order).toEqual(titles('Water', 'Dig', 'Sow'))

    await button('Delete "Dig"')
    await expectRows(order).toEqual(titles('Water', 'Sow'))
    await button('Undo')
    await expectRows(order).toEqual(titles('Water', 'Dig', 'Sow'))
  })

  it('say so when a change could not be saved, and show what is on disk', async () => {
    await query(
      `CREATE TRIGGER refuse BEFORE UPDATE ON goal_steps BEGIN SELECT RAISE(ABORT, 'disk full'); END`,
    )
    try {
      await button('Mark "Sow" done')
      await seen('Could not save that. Please try again.')
      await app.page.waitForSelector(`[aria-label='Mark "Sow" done']`)
    } finally {
      await query('DROP TRIGGER refuse')
    }
  })

  it('keep what was typed as a new one when it could not be saved', async () => {
    await query(
      `CREATE TRIGGER refuse BEFORE INSERT ON goal_steps BEGIN SELECT RAISE(ABORT, 'disk full'); END`,
    )
    const field = '[aria-label="New step"]'
    try {
      await app.page.locator(field).click()
      await app.page.keyboard.type('Weed')
      await app.page.keyboard.press('Enter')
      await seen('Could not save that. Please try again.')
      await app.page.waitForFunction(
        (selector) => document.querySelector<HTMLInputElement>(selector)?.value.trim() === 'Weed',
        {},
        field,
      )
    } finally {
      await query('DROP TRIGGER refuse')
    }
  })
})
