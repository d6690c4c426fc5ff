import { expect, it } from 'vitest'
import { focusStreak } from './focusHistory.ts'

const today = new Date(2026, 2, 10, 15)
const days = (...minutes: readonly number[]) =>
  minutes.map((value, back) => ({ date: `2026-03-${String(10 - back).padStart(2, '0')}`, minutes: value }))

it.each([
  { goal: 1.5, history: days(30, 90, 90), streak: 2, why: 'today neither ends nor adds' },
  { goal: 1.5, history: days(90, 90, 90), streak: 3, why: 'today is met' },
  { goal: 1.5, history: days(90, 89, 90), streak: 1, why: 'a day below the goal ends it' },
  { goal: 0, history: days(1, 1, 0, 1), streak: 2, why: 'without a goal a minute counts' },
  { goal: 1.5, history: [], streak: 0, why: 'nothing focused' },
])('streak $streak: $why', ({ goal, history, streak }) => {
  expect(focusStreak(history, goal, today)).toBe(streak)
})
