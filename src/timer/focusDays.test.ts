// @vitest-environment happy-dom
import { subDays } from 'date-fns'
import { expect, onTestFinished, test, vi } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { createTimerEngine } from './timerEngine.ts'

const now = new Date(2026, 2, 4, 18)

test('a day counts the sessions of all PCs, and an old one without its sessions what was noted', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now })
  onTestFinished(() => void vi.useRealTimers())
  const { query } = await openPageDatabase()
  const addSession = (id: string, daysAgo: number, minutes: number, interrupted = 0) =>
    query(
      `INSERT INTO pomodoro_sessions (id, start_at, end_at, duration_minutes, interrupted, type)
       VALUES (?, ?, ?, ?, ?, 'focus')`,
      [id, subDays(now, daysAgo).toISOString(), subDays(now, daysAgo).toISOString(), minutes, interrupted],
    )
  const noted = JSON.stringify([
    { date: dayKey(subDays(now, 2)), minutes: 90 },
    { date: dayKey(subDays(now, 1)), minutes: 60 },
    { date: dayKey(now), minutes: 50 },
  ])
  localStorage.setItem('focus_history', noted)
  await addSession('yesterday at home', 1, 60)
  await addSession('yesterday on the train', 1, 30)
  await addSession('on the train', 0, 50)
  await addSession('given up', 0, 20, 1)

  const engine = createTimerEngine()
  onTestFinished(engine.run())
  const { getTodayMinutes, getYesterdayMinutes, getStreak, startTimer } = engine.operations
  await expect.poll(getYesterdayMinutes).toBe(90)
  expect([getTodayMinutes(), getStreak()]).toEqual([50, 2])
  await addSession('at home, just pulled', 0, 45)
  await expect.poll(getTodayMinutes).toBe(95)
  expect(getStreak()).toBe(3)
  expect(localStorage.getItem('focus_history')).toBe(noted)

  startTimer(25)
  vi.setSystemTime(Date.now() + 25 * 60_000)
  engine.operations.resumeTimer()
  expect(getTodayMinutes()).toBe(120)
  await expect.poll(() => query('SELECT id FROM pomodoro_sessions')).toHaveLength(6)
  expect(getTodayMinutes()).toBe(120)
})

test('an evening stays one evening after a flight to the east', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now })
  onTestFinished(() => void vi.useRealTimers())
  const { query } = await openPageDatabase()
  const [yesterday, today] = [dayKey(subDays(now, 1)), dayKey(now)]
  localStorage.setItem('focus_history', JSON.stringify([{ date: yesterday, minutes: 50 }]))
  // It ended before midnight there, and long after it by the clock here.
  const endAt = new Date(2026, 2, 4, 1, 50).toISOString()
  await query(
    `INSERT INTO pomodoro_sessions (id, start_at, end_at, duration_minutes, interrupted, type)
     VALUES ('there', ?, ?, 50, 0, 'focus')`,
    [endAt, endAt],
  )
  const engine = createTimerEngine()
  onTestFinished(engine.run())
  const { getTodayMinutes, getYesterdayMinutes, startTimer, resumeTimer } = engine.operations
  startTimer(25)
  vi.setSystemTime(Date.now() + 25 * 60_000)
  resumeTimer()
  await expect.poll(() => query('SELECT id FROM pomodoro_sessions')).toHaveLength(2)
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect([getYesterdayMinutes(), getTodayMinutes()]).toEqual([50, 25])
  expect(JSON.parse(localStorage.getItem('focus_history')!)).toEqual([
    { date: yesterday, minutes: 50 },
    { date: today, minutes: 25 },
  ])
})
