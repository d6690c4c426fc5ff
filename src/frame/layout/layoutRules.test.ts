import { expect, test } from 'vitest'
import type { LastSession } from '@/timer/timerStore.tsx'
import { testTask } from '@/tasks/testTask.ts'
import { minuteToCheer } from './cheers.ts'
import { dueSoonTasks } from '../notices/dueSoon.ts'
import { foldAtStart, sessionEndNews } from './sessionEnd.ts'

const now = new Date(2026, 2, 5, 10, 0)
const at = (minutes: number) => new Date(now.getTime() + minutes * 60_000).toISOString()

test('due soon: from an hour past to the chosen minutes ahead, in whole minutes', () => {
  const tasks = [60.9, 60, 61, -60.9, -61].map((minutes) =>
    testTask({ title: String(minutes), due_at: at(minutes) }),
  )
  const done = testTask({ due_at: at(5), status: 'completed' })
  expect(dueSoonTasks([...tasks, done], now, 0).map((task) => task.title)).toEqual(['60.9', '60', '-60.9'])
})

test('a 25-minute session is cheered at every fifth minute, once', () => {
  const cheers = new Set<number | null>()
  for (let second = 0; second < 25 * 60; second += 1) {
    const timer = { mode: 'running', sessionType: 'focus', duration: 25, timeLeft: 25 * 60 - second } as const
    cheers.add(minuteToCheer(timer))
    expect(minuteToCheer({ ...timer, mode: 'paused' })).toBe(minuteToCheer(timer))
  }
  expect([...cheers].filter((minute) => minute !== null)).toEqual([5, 10, 15, 20])
})

test('a session that ended half an hour before the start stays folded away', () => {
  const ended = (minutes: number) => ({ endedAt: at(-minutes) }) as LastSession
  expect(foldAtStart('completed', ended(29), now)).toBe('open')
  expect(foldAtStart('completed', ended(30), now)).toBe('hidden')
  expect(foldAtStart('completed', null, now)).toBe('hidden')
  expect(foldAtStart('running', ended(90), now)).toBe('open')
})

test.each([
  [{ type: 'focus', minutes: 25 }, '25 minutes of focus done'],
  [{ type: 'focus', minutes: 1 }, '1 minute of focus done'],
  [{ type: 'focus', minutes: 0 }, '40 minutes of focus done'],
  [{ type: 'shortBreak', minutes: 5 }, "Break's over"],
  [null, '40 minutes of focus done'],
] as const)('%o is told as %s', (session, title) =>
  expect(sessionEndNews(session, 'focus', 40).title).toBe(title),
)
