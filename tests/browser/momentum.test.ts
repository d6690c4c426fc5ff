/*
 * Writes a prepared morning into a fresh store, starts the application on it, then claims a quest
 * and buys seeds. Both actions are checked in the ledger, and the purchase also in the seeds and
 * in the coins on the page. The store must be filled before the launch, and the folder may go only
 * after the application has closed.
 */
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { addDays, startOfDay } from 'date-fns'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Row } from '@bridge/appBridge.ts'
import { fillStore, greeted, type SampleRow } from '../../scripts/sample/fillStore.ts'
import { dayKey } from '../../src/dates/dates.ts'
import { launchApp, removeFolder, type RunningApp } from './launchApp.ts'

let app: RunningApp
const userData = mkdtempSync(join(tmpdir(), 'pellmora-momentum-'))

const query = (sql: string) =>
  app.page.evaluate((text) => window.AppBridge!.dbQuery(text) as Promise<Row[]>, sql)

/** A morning with something for every quest that a day can bring, and 46 coins from the day before. */
async function fillMorning(): Promise<void> {
  const today = startOfDay(new Date())
  // `day` counts from today and `minutes` from that day's midnight: (-1, 10) is ten past midnight
  // yesterday, and (0, 720) is normally noon today.
  const at = (day: number, minutes: number) => new Date(addDays(today, day).getTime() + minutes * 60_000)
  const time = (day: number, minutes: number) => at(day, minutes).toISOString()
  const times = <T>(count: number, make: (index: number) => T) =>
    Array.from({ length: count }, (_, index) => make(index))
  // Five finished tasks, 'Chapter a' to 'Chapter e', one minute apart from midnight on. Yesterday
  // and today get the same set.
  const finished = (day: number): SampleRow[] =>
    times(5, (index) => ({
      title: `Chapter ${'abcde'[index]}`,
      priority: 2,
      was_focus: 1,
      completed_at: time(day, index),
    }))
  // Start and end lie 25 minutes apart, like the stated duration. Today's two sessions run from
  // 0:10 to 0:35 and from 0:40 to 1:05, so they do not overlap.
  const session = (day: number, minutes: number): SampleRow => ({
    start_at: time(day, minutes),
    end_at: time(day, minutes + 25),
    duration_minutes: 25,
    type: 'focus',
    interrupted: 0,
  })
  await fillStore(userData, {
    app_meta: [greeted(today)],
    reward_meta: [
      { key: 'started_at', value: JSON.stringify(time(-1, 0)) },
      { key: 'closed_days', value: JSON.stringify([dayKey(today)]) },
    ],
    task_completions: [...finished(-1), ...finished(0)],
    pomodoro_sessions: [session(-1, 10), session(0, 10), session(0, 40)],
    wellness_log: times(2, () => ({ kind: 'walk', seconds: 60, created_at: time(0, 70) })),
    diary_entries: [{ title: 'Morning', content: '', entry_date: dayKey(today), created_at: time(0, 1) }],
    notes: times(3, (index) => ({ title: `Note ${index}`, created_at: time(0, index) })),
    events: [{ title: 'Lunch', start_at: time(0, 720), created_at: time(0, 1) }],
    tasks: times(3, (index) => ({
      title: `Pick ${index}`,
      status: 'pending',
      focus_date: dayKey(today),
      created_at: time(-1, index),
    })),
  })
}

beforeAll(async () => {
  await fillMorning()
  app = await launchApp({ userData })
  // `localStorage` belongs to the page and can't be filled before the launch, hence the reload
  // that follows.
  await app.page.evaluate(() => {
    localStorage.setItem('app-settings', JSON.stringify({ momentum: { reveals: false } }))
    location.hash = '#/momentum'
  })
  await app.page.reload()
})
afterAll(async () => {
  await app?.close()
  removeFolder(userData)
})

test('a quest is claimed once, and coins become seeds', async () => {
  const { page } = app
  await page.waitForSelector('[aria-label="Activity log"] li')

  const claim = await page.waitForSelector('[aria-label="Quests"] li button')
  // The title is read before the press, while the button still stands in its row; afterwards it
  // identifies the ledger entry.
  const title = await claim!.evaluate((button) => button.closest('li')!.querySelector('p')!.textContent)
  // A double press on purpose: the ledger must hold a single quest row of 20 XP all the same.
  await claim!.click({ count: 2 })
  await page.waitForSelector('[aria-label="Quests"] li ::-p-text(Claimed)')
  const quests = "SELECT note, xp FROM reward_ledger WHERE source = 'quest'"
  await expect.poll(() => query(quests)).toEqual([{ note: expect.stringContaining(title!), xp: 20 }])

  // The balance is the sum over the ledger, so a purchase lowers it through a row of its own.
  const balance = async () => Number((await query('SELECT sum(coins) AS coins FROM reward_ledger'))[0]!.coins)
  // Taken after the quest's row has been seen in the ledger, so that a reward still on its way is
  // not mixed up with the price.
  const before = await balance()
  await page.locator('[aria-label="Reward timeline"] li button').click()
  await page.waitForSelector('::-p-text(Bought: Sunflower seeds)')
  // No polling is needed, since the page has already reported the purchase.
  expect(await balance()).toBe(before - 30)
  expect(await query('SELECT species, count FROM garden_seeds')).toEqual([{ species: 'sunflower', count: 3 }])
  // The table was right already; the number on the page may follow a little later, but it has to
  // arrive at the same value.
  await page.waitForFunction(
    (coins) => document.querySelector('[aria-label="Coins"] b')?.textContent === String(coins),
    {},
    before - 30,
  )
})
