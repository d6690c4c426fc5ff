import { addDays, subDays } from 'date-fns'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openPc } from '../../app/sync/testPc.ts'
import { newAccount } from '../../tests/cloud.ts'
import { bridgeTo, openPageDatabase } from '../../tests/pageDatabase.ts'
import type { HabitPatch } from './habit.ts'
import { habitService } from './habitService.ts'
import { habitStats } from './habitStats.ts'

const daily = { schedule_type: 'daily', schedule_days: null, weekly_target: null }
const on = (days: string) => ({ schedule_type: 'weekdays', schedule_days: days, weekly_target: null })
const timesAWeek = (target: number) => ({ ...daily, schedule_type: 'weekly', weekly_target: target })

// A Friday evening.
const friday = new Date(2026, 5, 5, 20)

function setClock(now: Date): void {
  vi.useFakeTimers({ toFake: ['Date'], now })
  onTestFinished(() => void vi.useRealTimers())
}
const numbers = async () => {
  const { streak, best, strength, missedLast, broken } = habitStats((await habitService.getAll())[0]!)
  return { streak, best, strength: Math.round(strength * 100), broken: broken || missedLast }
}
const checkIn = (id: string, day = new Date()) => habitService.setLog(id, day, 'done')

/** Twelve weeks, checked in on every one of these weekdays. */
async function practised(weekdays: string, schedule: HabitPatch): Promise<string> {
  await openPageDatabase()
  setClock(subDays(friday, 83))
  const id = await habitService.create({ title: 'Read', ...schedule })
  vi.setSystemTime(friday)
  const days = Array.from({ length: 84 }, (_, back) => subDays(friday, back))
  for (const day of days) if (weekdays.includes(String(day.getDay()))) await checkIn(id, day)
  return id
}

test.each([
  ['other days', '135', on('1,3,5'), on('2,4,6'), { streak: 36, best: 36, strength: 100 }],
  ['every day', '12345', on('1,2,3,4,5'), daily, { streak: 60, best: 60, strength: 100 }],
  ['fewer days', '0123456', daily, on('1'), { streak: 84, best: 84, strength: 100 }],
  ['so many a week', '12345', on('1,2,3,4,5'), timesAWeek(6), { streak: 12, best: 12, strength: 100 }],
  ['days, from so many a week', '246', timesAWeek(3), daily, { streak: 35, best: 35, strength: 100 }],
  ['more a week', '246', timesAWeek(3), timesAWeek(5), { streak: 11, best: 11, strength: 100 }],
])('what was earned stays when a habit changes to %s', async (_name, weekdays, before, after, earned) => {
  const id = await practised(weekdays, before)
  await habitService.update(id, { title: 'Read', ...after })
  expect(await numbers()).toMatchObject({ ...earned, broken: false })
  vi.setSystemTime(addDays(friday, 1))
  expect(await numbers()).toMatchObject({ ...earned, broken: false })
})

test('the new days count from the change on, and trying some in one day leaves no trace', async () => {
  const id = await practised('135', on('1,3,5'))
  for (const schedule of [timesAWeek(7), daily, on('2,4,6')]) await habitService.update(id, schedule)
  expect(await numbers()).toMatchObject({ streak: 36, broken: false })
  vi.setSystemTime(addDays(friday, 1))
  await checkIn(id)
  expect(await numbers()).toMatchObject({ streak: 37 })
  // Monday is no day of the habit any more; Tuesday and Thursday are.
  vi.setSystemTime(addDays(friday, 4))
  expect(await numbers()).toMatchObject({ streak: 37, broken: false })
  vi.setSystemTime(addDays(friday, 7))
  expect(await numbers()).toMatchObject({ streak: 0, best: 37, broken: true })
})

test('two PCs that change the days of one habit apart agree on its past', async () => {
  const account = await newAccount()
  setClock(friday)
  const open = async () => {
    const pc = await openPc({ ...account, now: () => Date.now() })
    return { ...pc, use: bridgeTo(pc.store).use }
  }
  const [desk, laptop] = [await open(), await open()]
  const meet = async () => {
    for (const pc of [desk, laptop, desk, laptop]) await pc.engine.cycle()
  }
  desk.use()
  const id = await habitService.create({ title: 'Read', ...on('1,3,5') })
  for (let back = 0; back < 28; back += 1) {
    const day = subDays(friday, back)
    if ([1, 3, 5].includes(day.getDay())) await checkIn(id, day)
  }
  await meet()

  vi.setSystemTime(addDays(friday, 1))
  await habitService.update(id, on('6'))
  await checkIn(id)
  vi.setSystemTime(addDays(friday, 3))
  laptop.use()
  await habitService.update(id, on('1,2'))
  await checkIn(id)
  await meet()

  for (const pc of [desk, laptop]) {
    pc.use()
    // The laptop's change stays, and it had not known of Saturdays.
    expect(await numbers()).toMatchObject({ streak: 13, broken: false })
  }
  await habitService.delete(id)
  await meet()
  expect([...desk.rows('app_meta'), ...desk.rows('habits')]).toEqual([])
})
