import { expect, it } from 'vitest'
import { badges } from '@/rewards/badges/badges.ts'
import type { BadgeRows } from './badgeList.ts'
import { chooseBadges, countCollected, withProgress } from './badgeList.ts'

const unlocked = (...ids: string[]): BadgeRows =>
  Object.fromEntries(ids.map((id) => [id, { badge_id: id, unlocked_at: '2026-03-01T08:00:00Z', seen: 1 }]))
const idsOf = (list: ReturnType<typeof chooseBadges>) => list.map(({ badge }) => badge.id)

it('puts the nearest locked badges first, equal ones as in the catalogue, and collected ones last', () => {
  const list = withProgress(unlocked('first-step'), { tasksDone: 50, focusSessions: 5 })
  const near = idsOf(chooseBadges(list, { show: 'all', group: 'all', sort: 'near' }))
  // Ten tasks are reached but not yet booked; the next two are both half done.
  expect(near.slice(0, 4)).toEqual(['first-focus', 'ten-tasks', 'focus-sessions-10', 'hundred-tasks'])
  expect(near.at(-1)).toBe('first-step')
  expect(near).toHaveLength(badges.length)
})

it('sorts by rarity and chooses by group and state', () => {
  const list = withProgress(unlocked('first-goal', 'goals-3'), {})
  const goals = (show: 'all' | 'got' | 'next') =>
    idsOf(chooseBadges(list, { show, group: 'Goals', sort: 'rarity' }))
  expect(goals('all')).toEqual([
    'first-goal',
    'step-taker',
    'step-day',
    'steps-50',
    'goal-achieved',
    'goals-3',
  ])
  expect(goals('got')).toEqual(['first-goal', 'goals-3'])
  expect(goals('next')).toEqual(['step-taker', 'step-day', 'steps-50', 'goal-achieved'])
})

it('counts only badges that the catalogue knows', () => {
  const list = withProgress(unlocked('first-goal', 'left-over'), {})
  expect(countCollected(list, 'all')).toEqual({ collected: 1, total: 55 })
  expect(countCollected(list, 'Goals')).toEqual({ collected: 1, total: 6 })
})
