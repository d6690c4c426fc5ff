import { expect, test } from 'vitest'
import { badgeProgress, badges, nextBadges } from './badges.ts'

test('the catalogue holds 55 badges, each once', () => {
  expect(new Set(badges.map(({ id }) => id)).size).toBe(55)
  expect(new Set(badges.map(({ name }) => name)).size).toBe(55)
})

test('progress ends at the target', () => {
  const tenTasks = badges.find(({ id }) => id === 'ten-tasks')!
  expect(badgeProgress(tenTasks, {})).toEqual({ value: 0, target: 10, done: false, ratio: 0 })
  expect(badgeProgress(tenTasks, { tasksDone: 25 })).toEqual({ value: 10, target: 10, done: true, ratio: 1 })
})

test('the nearest badges come first, common before rare, without those that are unlocked', () => {
  // 60 % of a rare one, 50 % of a common and of a rare one.
  const stats = { bestDayTasks: 4, activeDayCount: 15, wellnessKinds: 3, tasksDone: 1 }
  const ids = nextBadges({ 'first-step': {} }, stats).map(({ badge }) => badge.id)
  expect(ids).toEqual(['practice-kinds', 'active-30', 'big-day'])
  expect(nextBadges({}, {}, 1)[0]?.badge.id).toBe('first-focus')
})
