import { addDays } from 'date-fns'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import type { HabitLogKind } from '@/habits/habit.ts'
import { habitService } from '@/habits/habitService.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { getRewardMeta, setRewardMeta } from './ledger/rewardMetaService.ts'
import type { StreakFreezes } from './ledger/streakFreezes.ts'
import { settleRewards } from './reconcile/reconcileService.ts'
import { rewardService } from './rewardService.ts'

const monday = new Date(2026, 5, 1, 9)
const dayOf = (day: number) => addDays(monday, day)
const keyOf = (day: number) => dayKey(dayOf(day))

let habit = ''
/** What the habit's page does, with the time for the rewards to hear of it. */
async function set(day: number, kind: HabitLogKind | null) {
  await habitService.setLog(habit, dayOf(day), kind)
  await rewardService.settle()
  const { held, frozenDays } = (await getRewardMeta<StreakFreezes>('freezes'))!
  return { held, frozenDays }
}

beforeEach(async () => {
  vi.useFakeTimers({ now: monday, toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  await openPageDatabase()
  habit = await habitService.create({ title: 'Read' })
  await rewardService.settle()
  await set(0, 'done')
})

test('a freeze is there again when the check-in that came back after a missed day is undone', async () => {
  vi.setSystemTime(dayOf(2))
  const covered = { held: 0, frozenDays: [keyOf(1)] }
  expect(await set(2, 'done')).toEqual(covered)
  expect(await set(2, null)).toEqual({ held: 1, frozenDays: [] })
  expect(await set(2, 'done')).toEqual(covered)
})

test('missed days that are set to rest, which leads over done, use no freeze', async () => {
  vi.setSystemTime(dayOf(3))
  for (const day of [2, 1]) for (const kind of ['done', 'more', 'skip'] as const) await set(day, kind)
  expect(await set(3, 'done')).toEqual({ held: 1, frozenDays: [] })
})

test('seven days in a row earn one freeze, and the days that freezes cover after them none', async () => {
  const missed = [7, 9]
  let freezes
  for (let day = 1; day <= 12; day += 1) {
    vi.setSystemTime(dayOf(day))
    if (!missed.includes(day)) freezes = await set(day, 'done')
  }
  expect(freezes).toEqual({ held: 0, frozenDays: missed.map(keyOf) })
  // Work of an older day that is taken back earns nothing either.
  expect(await set(2, null)).toMatchObject({ held: 0 })
})

test('freezes that another PC has used stay so when its work arrives after them', async () => {
  const used = { held: 0, frozenDays: [keyOf(1)], earned: [], checkedThrough: keyOf(2) }
  await setRewardMeta('freezes', used)
  await settleRewards(dayOf(2), 'heard')
  expect(await getRewardMeta('freezes')).toEqual(used)
})
