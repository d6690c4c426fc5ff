// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { HabitWithStats } from '@/habits/habit.ts'
import { testTask } from '@/tasks/testTask.ts'
import { dayToClose } from './dayCycle.ts'
import { onboardingStore, useHasDayToClose } from './onboardingStore.ts'

const [yesterday, today] = ['2026-03-09', '2026-03-10']
const checkedIn = (day: string) => [{ logs: [{ day, kind: 'done' }] }] as unknown as readonly HabitWithStats[]

test.each([
  ['nothing done', {}, false],
  ['some focus', { focusHistory: [{ date: today, minutes: 25 }] }, true],
  ['a habit kept', { habits: checkedIn(today) }, true],
  ['a task picked', { tasks: [testTask({ focus_date: today })] }, true],
  ['older days, brought by the account', { habits: checkedIn(yesterday) }, false],
])('on the first evening with %s there is a day to close: %s', async (_name, done, expected) => {
  const rows = { tasks: [], completions: [], focusHistory: [], habits: [], ...done }
  const answerAt = (now: Date) =>
    renderHook(() => useHasDayToClose({ now, ending: dayToClose(rows, now), ...rows })).result.current
  await onboardingStore.update({ welcomed: today })
  expect(answerAt(new Date(2026, 2, 10, 19))).toBe(expected)
  expect(answerAt(new Date(2026, 2, 11, 0, 30))).toBe(expected)
  expect(answerAt(new Date(2026, 2, 11, 19))).toBe(true)
})
