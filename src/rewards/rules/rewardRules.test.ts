/*
 * Pins down the numbers of the reward rules, the levels and the week key with tables of cases.
 * Most rows sit on either side of a border, such as a minute count, a number of paid tasks or a
 * threshold of XP. The functions are called directly, without a database or a faked clock.
 */
import { expect, test } from 'vitest'
import { weekKey } from './dayKeys.ts'
import { levelFor, levelTitle } from './levels.ts'
import {
  focusReward,
  payWithinDailyCap,
  taskReward,
  type FinishedTask,
  type TaskBehind,
} from './rewardRules.ts'

const at = (time: string) => `2026-12-25T${time}.000Z`
const plain: FinishedTask = { id: 'c', task_id: 't', title: 'Write', completed_at: at('09:03:00') }
/**
 * Lies exactly 3 minutes before the completion in `plain`, which is just old enough for the full
 * reward.
 */
const behind: TaskBehind = { title: 'Write', created_at: at('09:00:00') }
const quick = 'Added and finished within 3 minutes: small reward'
const short = 'Very short task title: small reward'

// `fields` override the plain task. High priority and the pick add 2 coins each, 4 + 2 + 2 = 8,
// and after 6 paid tasks that is halved to 4, with 15 XP rounded up to 8.
test.each<[string, FinishedTask, number, number, number, string]>([
  ['a plain task', {}, 0, 4, 10, ''],
  ['a picked one of high priority', { was_focus: 1, priority: 3 }, 5, 8, 15, ''],
  ['the same after 6', { was_focus: 1, priority: 3 }, 6, 4, 8, 'Half reward after 6 tasks'],
  ['after 12', { was_focus: 1 }, 12, 0, 2, 'Lots of tasks today: XP only'],
  ['added a moment ago', { completed_at: at('09:02:59') }, 0, 1, 2, quick],
  ['finished before it was added', { completed_at: at('08:00:00') }, 0, 1, 2, quick],
  ['two letters', { title: ' ok ' }, 0, 1, 2, short],
  ['no letter', { title: '1234!' }, 6, 0, 1, `${short}. Half reward after 6 tasks`],
  ['letters of another script', { title: 'купить' }, 0, 4, 10, ''],
])('a task pays by what it was: %s', (_name, fields, paidToday, coins, xp, note) => {
  expect(taskReward({ ...plain, ...fields }, behind, paidToday)).toMatchObject({ coins, xp, note })
})

test('one task in twelve carries a lucky find, but no quick or late one', () => {
  const lucky = Array.from({ length: 1200 }, (_, index) => `task-${index}`).filter(
    (id) => taskReward({ ...plain, task_id: id }, behind, 0).surprise,
  )
  // An even spread would give 1200 / 12 = 100. The ids are fixed, so the count is the same on each
  // run.
  expect(lucky.length).toBeGreaterThan(70)
  expect(lucky.length).toBeLessThan(130)
  const found = { ...plain, task_id: lucky[0]! }
  expect(taskReward(found, behind, 6).surprise).toBe(false)
  expect(taskReward({ ...found, title: 'ok' }, behind, 0).surprise).toBe(false)
})

// Minutes are rounded before the minimum of 10 is checked: 9.4 earns nothing, 9.6 does. 300
// minutes stop at 12 coins plus 2 for a full session.
test.each([
  [9.4, 0, 0, null],
  [9.6, 0, 0, [2, 10]],
  [24, 0, 0, [4, 24]],
  [25, 0, 0, [7, 25]],
  [25, 1, 0, [5, 25]],
  [300, 0, 0, [14, 60]],
  [25, 0, 6, [3, 13]],
])('%s minutes of focus, interrupted %s, after %s sessions', (duration_minutes, interrupted, paid, pays) => {
  const reward = focusReward({ duration_minutes, interrupted }, paid)
  expect(reward && [reward.coins, reward.xp]).toEqual(pays)
})

// `capped` tells that something was cut, so 0 coins on a full day are not capped.
test.each([
  [6, 58, 2, true],
  [6, 60, 0, true],
  [6, 75, 0, true],
  [6, 54, 6, false],
  [0, 60, 0, false],
])('of %s coins after %s, %s are paid', (coins, before, paid, capped) => {
  expect(payWithinDailyCap(coins, before)).toEqual({ paid, capped })
})

// At 22200 XP the next level is 21, whose numeral would be 12; beyond X plain digits are used.
test.each([
  [-5, 1, -5, 150, 'Spark'],
  [149, 1, 149, 150, 'Spark'],
  [150, 2, 0, 250, 'Steady Hand'],
  [6199, 9, 1399, 1400, 'Quiet Master'],
  [6200, 10, 0, 1600, 'Quiet Master II'],
  [7800, 11, 0, 1600, 'Quiet Master III'],
  [22200, 20, 0, 1600, 'Quiet Master 12'],
])('%s XP are level %s', (xp, level, into, need, nextTitle) => {
  expect(levelFor(xp)).toMatchObject({ level, into, need, nextTitle, title: levelTitle(level) })
})

test('a week is known by its Monday', () => {
  for (const day of [21, 24, 27]) expect(weekKey(new Date(2026, 11, day, 23))).toBe('2026-W12-21')
  // A Sunday in January still belongs to the week, and the year, of its Monday in December.
  expect(weekKey(new Date(2027, 0, 3))).toBe('2026-W12-28')
})
