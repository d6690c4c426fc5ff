import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest'
import { eventually } from './eventually.ts'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp
let page: Page

type EventRow = {
  title: string
  start_at: string
  end_at: string
  repeat: string | null
  exdates: string | null
  repeat_until: string | null
}

const query = <T>(sql: string, params: readonly string[] = []) =>
  page.evaluate(
    (text, values) => window.AppBridge!.dbQuery(text, values),
    sql,
    params as string[],
  ) as unknown as Promise<T[]>
const events = () => query<EventRow>('SELECT * FROM events ORDER BY start_at')

const day = (offset: number, minutes = 0) => {
  const now = new Date()
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + offset, 0, minutes)
}
const iso = (offset: number, minutes: number) => day(offset, minutes).toISOString()
const keyOf = (date: Date) =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()]
    .map((part) => String(part).padStart(2, '0'))
    .join('-')

/** Opens the day view of the day `offset` days from today, with its morning in sight. */
async function openDay(offset: number): Promise<void> {
  await page.evaluate(
    (hash) => {
      location.hash = hash
    },
    `#/calendar?day=${keyOf(day(offset))}`,
  )
  await page.waitForFunction(
    (title) => document.querySelector('h1')?.textContent === title && !location.hash.includes('day='),
    {},
    day(offset).toLocaleDateString('en-US', { weekday: 'long', month: 'long', day: 'numeric' }),
  )
}

/** The window position of a minute of the shown day, scrolled into the middle. */
const pointAt = (minute: number) =>
  page.evaluate((at) => {
    const column = document.querySelector('[data-column]')!
    let scroller = column.parentElement!
    while (
      scroller.scrollHeight <= scroller.clientHeight + 1 ||
      getComputedStyle(scroller).overflowY === 'visible'
    )
      scroller = scroller.parentElement!
    const middle = (scroller.getBoundingClientRect().top + scroller.getBoundingClientRect().bottom) / 2
    scroller.scrollTop += column.getBoundingClientRect().top + at * 0.8 - middle - 60
    const box = column.getBoundingClientRect()
    return { x: box.left + box.width / 2, y: box.top + at * 0.8 }
  }, minute)

/** Presses at one minute and lets go at another. */
async function dragMinutes(from: number, to: number): Promise<void> {
  const { x, y } = await pointAt(from)
  await page.mouse.move(x, y)
  await page.mouse.down()
  await page.mouse.move(x, y + (to - from) * 0.8, { steps: 6 })
  await page.mouse.up()
}

const press = (name: string) => page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
const block = (title: string) => page.waitForSelector(`[data-item][aria-label^="${title}"]`)

/** Makes every write to a table fail, as a full disk would. */
async function withFailingWrites(table: string, work: () => Promise<void>): Promise<void> {
  for (const verb of ['INSERT', 'UPDATE', 'DELETE'])
    await query(
      `CREATE TRIGGER refuse_${verb} BEFORE ${verb} ON ${table} BEGIN SELECT RAISE(ABORT, 'disk full'); END`,
    )
  try {
    await work()
  } finally {
    for (const verb of ['INSERT', 'UPDATE', 'DELETE']) await query(`DROP TRIGGER refuse_${verb}`)
  }
}

describe('calendar', () => {
  beforeAll(async () => {
    app = await launchApp()
    page = app.page
  })
  afterAll(() => app?.close())
  beforeEach(async () => {
    await query('DELETE FROM events')
    await query('DELETE FROM tasks')
  })

  test('an event is drawn, moved, made longer and put back', async () => {
    await openDay(1)
    await dragMinutes(10 * 60 + 7, 11 * 60 + 20)
    await page.waitForSelector('[role=dialog] input')
    await page.keyboard.type('Design review')
    await page.keyboard.press('Enter')
    await block('Design review')
    await eventually(async () =>
      expect(await events()).toMatchObject([
        { title: 'Design review', start_at: iso(1, 600), end_at: iso(1, 675) },
      ]),
    )

    await dragMinutes(630, 750)
    await eventually(async () =>
      expect(await events()).toMatchObject([{ start_at: iso(1, 720), end_at: iso(1, 795) }]),
    )

    await dragMinutes(790, 840)
    await eventually(async () =>
      expect(await events()).toMatchObject([{ start_at: iso(1, 720), end_at: iso(1, 840) }]),
    )

    // By keyboard: a quarter of an hour later, dropped when Shift is let go.
    const moveByKey = async () => {
      await (await block('Design review'))!.focus()
      await page.keyboard.down('Shift')
      await page.keyboard.press('ArrowDown')
      await page.keyboard.up('Shift')
      await eventually(async () => expect(await events()).toMatchObject([{ start_at: iso(1, 735) }]))
    }
    await moveByKey()

    // However long it is held, a press takes back one change.
    await page.keyboard.down('Control')
    for (let repeats = 0; repeats < 5; repeats++) await page.keyboard.down('z')
    await page.keyboard.up('z')
    await page.keyboard.up('Control')
    await eventually(async () => expect(await events()).toMatchObject([{ start_at: iso(1, 720) }]))
    await moveByKey()

    for (let count = 0; count < 3; count++) {
      await page.keyboard.down('Control')
      await page.keyboard.press('z')
      await page.keyboard.up('Control')
    }
    await eventually(async () =>
      expect(await events()).toMatchObject([{ start_at: iso(1, 600), end_at: iso(1, 675) }]),
    )
  })

  test('an event repeats, is skipped once, and ends', async () => {
    await query(
      `INSERT INTO events (id, title, start_at, end_at, all_day, color) VALUES ('e1', 'Piano', ?, ?, 0, 'green')`,
      [iso(1, 600), iso(1, 660)],
    )
    await page.reload()
    await openDay(1)
    await (await block('Piano'))!.click()
    await press('Edit')
    await page.waitForSelector('[role=dialog] select')
    await page.select('[role=dialog] select', 'daily')
    await press('Save')
    await eventually(async () => expect(await events()).toMatchObject([{ repeat: 'daily' }]))

    const remove = async (offset: number, choice: string) => {
      await openDay(offset)
      await (await block('Piano'))!.click()
      await press('Delete…')
      await press(choice)
      await page.waitForSelector('[data-item][aria-label^="Piano"]', { hidden: true })
    }
    await remove(3, 'This event')
    await eventually(async () => expect(await events()).toMatchObject([{ exdates: keyOf(day(3)) }]))
    await remove(6, 'This and following')
    await eventually(async () => expect(await events()).toMatchObject([{ repeat_until: keyOf(day(5)) }]))
    await page.waitForFunction(() => {
      const toasts = [...document.querySelectorAll('[role=status]')]
      const undo = toasts
        .find((toast) => toast.textContent.includes('now ends before'))
        ?.querySelector('button')
      undo?.click()
      return Boolean(undo)
    })
    await eventually(async () =>
      expect(await events()).toMatchObject([{ repeat_until: null, exdates: keyOf(day(3)) }]),
    )
    await block('Piano')
  })

  test('a day of the week becomes a rest day from its own options', async () => {
    // Its habits stand beside them.
    await query(
      `INSERT INTO habits (id, title, status, schedule_type, created_at) VALUES ('h1', 'Read', 'active', 'daily', ?)`,
      [iso(-9, 600)],
    )
    await page.reload()
    await openDay(0)
    await page.keyboard.press('w')
    await press(`Options for ${day(0).toLocaleDateString('en-US', { weekday: 'long' })}`)
    await press('Mark as rest day')
    await eventually(async () =>
      expect(await query('SELECT start_at, all_day FROM rest_blocks')).toEqual([
        { start_at: iso(0, 0), all_day: 1 },
      ]),
    )
    await query('DELETE FROM rest_blocks')
    await query('DELETE FROM habits')
  })

  test('a late task gets its time and a new deadline by a drop', async () => {
    await query(
      `INSERT INTO tasks (id, title, status, due_at, created_at) VALUES ('t1', 'Send invoice', 'pending', ?, ?)`,
      [iso(-2, 600), iso(-3, 600)],
    )
    await page.reload()
    await openDay(1)
    const { x, y } = await pointAt(14 * 60 + 37)
    const entry = (await page.waitForSelector('li[draggable=true]'))!
    const from = (await entry.boundingBox())!
    await page.mouse.move(from.x + 60, from.y + 12)
    await page.mouse.down()
    await page.mouse.move(x, y, { steps: 8 })
    await page.mouse.up()
    await eventually(async () =>
      expect(await query('SELECT planned_start, planned_minutes, due_at FROM tasks')).toEqual([
        { planned_start: iso(1, 870), planned_minutes: 30, due_at: iso(1, 1439) },
      ]),
    )

    // Onto a day of the month: the first free time of that day.
    await query('UPDATE tasks SET planned_start = NULL, due_at = NULL')
    await page.reload()
    await openDay(1)
    await page.keyboard.press('m')
    await page.waitForSelector('[role=gridcell]')
    const last = await page.$$eval('[role=gridcell]', (cells) => cells.at(-1)!.getAttribute('data-day')!)
    const target = (await (await page.$(`[data-day="${last}"]`))!.boundingBox())!
    const again = (await (await page.waitForSelector('li[draggable=true]'))!.boundingBox())!
    await page.mouse.move(again.x + 60, again.y + 12)
    await page.mouse.down()
    await page.mouse.move(target.x + 20, target.y + 40, { steps: 8 })
    await page.mouse.up()
    await eventually(async () =>
      expect(await query('SELECT planned_start FROM tasks')).toEqual([
        { planned_start: new Date(`${last}T09:00`).toISOString() },
      ]),
    )
  })

  test('the week planner puts the picked rocks on the calendar, late ones included', async () => {
    const titles = ['Write the foreword', 'Send invoice', 'Choose the paper', 'Sort receipts']
    for (const [index, title] of titles.entries())
      await query(
        `INSERT INTO tasks (id, title, status, due_at, estimated_minutes, created_at) VALUES (?, ?, 'pending', ?, 60, ?)`,
        [`t${index}`, title, iso(index === 1 ? -2 : index + 1, 720), iso(-3, 600)],
      )
    await page.reload()
    await openDay(0)
    await press('Plan week')
    const answer = (label: string) => page.locator(`[aria-modal] ::-p-text(${label})`).click()
    await answer('Next')
    for (const title of titles.slice(0, 3)) await answer(title)
    // Three are the most that fit a week.
    await page.waitForFunction(
      () => document.querySelector('[aria-modal] [aria-pressed=false]')?.matches(':disabled') === true,
    )
    await answer('Find times')
    const offered = await page
      .waitForSelector('[aria-modal] [aria-label="Place them"]')
      .then((panel) => panel!.$$eval('li span', (places) => places.map((place) => place.textContent)))
    expect(new Set(offered).size).toBe(3)
    expect(await query('SELECT id FROM tasks WHERE planned_start IS NOT NULL')).toEqual([])

    await answer('Put them on my calendar')
    await page.waitForSelector('[aria-modal]', { hidden: true })
    await page.waitForSelector('::-p-text(3 big rocks on your calendar.)')
    const planned = await query<{ title: string; planned_start: string; planned_minutes: number }>(
      'SELECT title, planned_start, planned_minutes FROM tasks WHERE planned_start IS NOT NULL ORDER BY planned_start',
    )
    expect(planned.map(({ title }) => title).sort()).toEqual(titles.slice(0, 3).sort())
    const ends = planned.map((task) => Date.parse(task.planned_start) + task.planned_minutes * 60_000)
    expect(planned.map((task) => task.planned_minutes)).toEqual([60, 60, 60])
    expect(Date.parse(planned[0]!.planned_start)).toBeGreaterThanOrEqual(Date.now() - 60_000)
    expect(ends[0]!).toBeLessThanOrEqual(Date.parse(planned[1]!.planned_start))
    expect(ends[1]!).toBeLessThanOrEqual(Date.parse(planned[2]!.planned_start))
    await openDay(
      Math.round((new Date(planned[0]!.planned_start).setHours(0, 0, 0, 0) - day(0).getTime()) / 86_400_000),
    )
    await block(planned[0]!.title)
  })

  test('one typed line makes one event, however often Enter is pressed', async () => {
    await openDay(0)
    await page.keyboard.press('n')
    await page.keyboard.type('Call mom tomorrow 7:30pm for 45m')
    await Promise.all([page.keyboard.press('Enter'), page.keyboard.press('Enter')])
    await block('Call mom')
    await page.waitForFunction(
      () => document.querySelector<HTMLInputElement>('[aria-label="Quick add"]')!.value === '',
    )
    // The field is free before the disk has the line.
    await page.waitForSelector('::-p-text(Event added: Call mom)')
    expect(await events()).toMatchObject([
      { title: 'Call mom', start_at: iso(1, 1170), end_at: iso(1, 1215) },
    ])
  })

  test('a late event is scrolled to, and a focus session shows as soon as it is written', async () => {
    await openDay(0)
    await page.focus('[aria-label="Quick add"]')
    await page.keyboard.type('Night train today 10:50pm')
    await page.keyboard.press('Enter')
    const train = (await block('Night train'))!
    await eventually(async () => expect(await train.isIntersectingViewport({ threshold: 1 })).toBe(true))

    await query(
      `INSERT INTO pomodoro_sessions (id, start_at, end_at, duration_minutes, type) VALUES ('s1', ?, ?, 25, 'focus')`,
      [iso(0, 1320), iso(0, 1345)],
    )
    await page.waitForSelector('[data-column] [title^="Focused 25m"]')
  })

  test('a form takes back nothing that came meanwhile, and outlives its event', async () => {
    await query(
      `INSERT INTO events (id, title, start_at, end_at, all_day, color) VALUES ('e1', 'Piano', ?, ?, 0, 'green')`,
      [iso(1, 600), iso(1, 660)],
    )
    await openDay(1)
    const typeTitle = async (title: string) => {
      await (await block('Piano'))!.click()
      await press('Edit')
      await page.locator('[role=dialog] [aria-label="Title"]').click({ count: 3 })
      await page.keyboard.type(title)
    }
    await typeTitle('Piano with Ida')
    await query('UPDATE events SET start_at = ?, end_at = ?', [iso(1, 720), iso(1, 780)])
    await press('Save')
    await eventually(async () =>
      expect(await events()).toMatchObject([{ title: 'Piano with Ida', start_at: iso(1, 720) }]),
    )

    await typeTitle('Piano at school')
    await query('DELETE FROM events')
    await press('Add')
    await eventually(async () =>
      expect(await events()).toMatchObject([{ title: 'Piano at school', start_at: iso(1, 720) }]),
    )
    await page.waitForFunction(() => !document.querySelector('[role=dialog]'))
  })

  test('what cannot be written is put back and said, typed text too', async () => {
    await query(
      `INSERT INTO events (id, title, start_at, end_at, all_day, color) VALUES ('e1', 'Piano', ?, ?, 0, 'green')`,
      [iso(1, 600), iso(1, 660)],
    )
    await page.reload()
    await openDay(1)
    const before = await (await block('Piano'))!.evaluate((element) => element.getAttribute('aria-label'))
    await withFailingWrites('events', async () => {
      await dragMinutes(630, 750)
      const first = await page.waitForSelector('[role=alert]')
      // It may be gone, or not, before the next one comes.
      await first!.evaluate((alert) => alert.setAttribute('data-read', ''))
      expect(await (await block('Piano'))!.evaluate((element) => element.getAttribute('aria-label'))).toBe(
        before,
      )

      await page.focus('[aria-label="Quick add"]')
      await page.keyboard.type('Lunch tomorrow at noon')
      await page.keyboard.press('Enter')
      await page.waitForSelector('[role=alert]:not([data-read])')
      await page.waitForFunction(
        () =>
          document.querySelector<HTMLInputElement>('[aria-label="Quick add"]')!.value.trim() ===
          'Lunch tomorrow at noon',
      )
    })
    expect(await events()).toHaveLength(1)
  })

  test('the form keeps what it is given', async () => {
    const field = (name: string) => `[role=dialog] ::-p-aria([name="${name}"])`
    const pressOn = (selector: string) => page.locator(selector).click()
    const choose = (kind: string) => pressOn(`[role=dialog] ::-p-aria([name="${kind}"][role="radio"])`)
    const edit = (command: 'SelectAll' | 'Copy' | 'Paste') =>
      page.keyboard.press('F13', { commands: [command] })
    const newItem = async () => {
      await press('New')
      await page.waitForSelector('[role=dialog] [aria-label="Title"]:focus')
    }
    const typeTime = async (which: string, text: string) => {
      await pressOn(`[role=dialog] [aria-label^="${which} time"]`)
      await pressOn('[aria-label="Type a time"]')
      await page.keyboard.type(text)
      await press('Done')
    }
    const link = `https://meet.example.com/j/84512?pwd=${'x7Kq'.repeat(32)}`
    const invitation = 'Join from a PC or by phone.\n'.repeat(40).trim()
    const fillIn = async () => {
      await pressOn(field('Where (optional)'))
      await page.keyboard.sendCharacter(link)
      await pressOn(field('Notes (optional)'))
      await page.keyboard.sendCharacter(invitation)
    }

    await openDay(1)
    await newItem()
    await choose('Rest')
    await page.keyboard.type('Nap')
    await press('Add')
    await eventually(async () =>
      expect(await query('SELECT label FROM rest_blocks')).toEqual([{ label: 'Nap' }]),
    )
    await query('DELETE FROM rest_blocks')

    // What comes after a rest is none.
    await newItem()
    await page.keyboard.type('Concert')
    await typeTime('Start', '22:00')
    await typeTime('End', '25:00')
    await page.waitForSelector('[role=dialog] [role=alert]')
    await page.keyboard.type('1am')
    await press('Done')
    await fillIn()
    await choose('Task')
    await page.keyboard.type(' with Ida')
    await choose('Event')
    await press('Add')
    const concert = { title: 'Concert with Ida', start_at: iso(1, 1320), end_at: iso(1, 1500) }
    await eventually(async () =>
      expect(await events()).toMatchObject([{ ...concert, place: link, notes: invitation }]),
    )

    await query("UPDATE events SET repeat = 'weekly'")
    await (await block('Concert'))!.click()
    await press('Edit')
    await pressOn(field('Notes (optional)'))
    await page.keyboard.type('Bring the tickets')
    await press('Delete…')
    await press('Keep it')
    await page.waitForSelector('::-p-aria([name="Keep it"])', { hidden: true })
    expect(await page.$eval('[role=dialog] textarea', ({ value }) => value)).toContain('Bring the tickets')
    await press('Delete…')
    await press('All events')
    await page.waitForSelector('[role=dialog]', { hidden: true })
    expect(await events()).toEqual([])

    await newItem()
    await page.keyboard.type('Prepare the call')
    await fillIn()
    await pressOn(field('Where (optional)'))
    await edit('SelectAll')
    await edit('Copy')
    await choose('Task')
    await edit('Paste')
    await page.waitForSelector('::-p-text(That was too long to fit here.)')
    await press('Add')
    await eventually(async () =>
      expect(await query('SELECT description FROM tasks')).toEqual([
        { description: `${link}\n${invitation}` },
      ]),
    )
  })

  test('a card keeps typed letters to itself, scrolls along with its event and closes when that is out of sight', async () => {
    await query(
      `INSERT INTO events (id, title, start_at, end_at, all_day, color) VALUES ('e1', 'Piano', ?, ?, 0, 'green')`,
      [iso(1, 720), iso(1, 780)],
    )
    await page.reload()
    await openDay(1)
    const piano = (await block('Piano'))!
    await pointAt(720)
    await piano.click()
    const card = (await page.waitForSelector('[role=dialog][aria-label="Piano"]'))!
    await page.keyboard.press('m')
    // The card may still be rising by a few pixels.
    const before = { piano: (await piano.boundingBox())!, card: (await card.boundingBox())! }
    await page.mouse.move(before.piano.x + 20, before.piano.y + 20)
    await page.mouse.wheel({ deltaY: 60 })
    await eventually(async () => {
      const moved = (await piano.boundingBox())!.y - before.piano.y
      expect(moved).toBeLessThan(-20)
      expect((await card.boundingBox())!.y - before.card.y).toBeCloseTo(moved, -1)
    })
    await page.mouse.wheel({ deltaY: -2000 })
    await page.waitForSelector('[role=dialog][aria-label="Piano"]', { hidden: true })
  })

  test('the arrows walk the month, which is one stop for Tab', async () => {
    await openDay(0)
    await page.keyboard.press('m')
    const today = (await page.waitForSelector('[role=gridcell] [aria-current=date][tabindex="0"]'))!
    expect(await page.$$('[role=gridcell] [aria-label][tabindex="0"]')).toHaveLength(1)
    await today.focus()
    // Backwards: from the last days of a month forwards leads out of the grid.
    const back = day(0).getDate() > 7
    await page.keyboard.press(back ? 'ArrowUp' : 'ArrowDown')
    await page.keyboard.press(back ? 'ArrowRight' : 'ArrowLeft')
    const reached = day(back ? -6 : 6)
    expect(
      await page.evaluate(() => document.activeElement!.closest<HTMLElement>('[data-day]')?.dataset.day),
    ).toBe(keyOf(reached))
    await page.keyboard.press('Enter')
    await page.waitForFunction(
      (title) => document.querySelector('h1')?.textContent === title,
      {},
      reached.toLocaleDateString('en-US', { weekday: 'long', month: 'long', day: 'numeric' }),
    )
  })
})
