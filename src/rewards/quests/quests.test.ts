import { addDays, startOfWeek } from 'date-fns'
import { expect, test } from 'vitest'
import { dailyQuests, weeklyQuests } from './quests.ts'

const all = { habitDue: true, habits2: true, perfectWeek: true, goalsOpen: true }
const threeYears = Array.from({ length: 1100 }, (_, index) => addDays(new Date(2026, 0, 1, 9), index))

test.each([{}, all])(
  'each day has three quests of three themes, never those of the day before: %o',
  (caps) => {
    let before = ''
    for (const date of threeYears) {
      const quests = dailyQuests(date, caps)
      const set = quests.map(({ id }) => id).sort()
      expect(new Set(quests.map(({ theme }) => theme)).size).toBe(3)
      expect(String(set)).not.toBe(before)
      before = String(set)
    }
  },
)

test('a week has one or two missions that stay the same from Monday to Sunday', () => {
  const counts = new Set<number>()
  for (const date of threeYears) {
    const missions = weeklyQuests(date, all)
    counts.add(missions.length)
    expect(missions).toEqual(weeklyQuests(startOfWeek(date, { weekStartsOn: 1 }), all))
    expect(new Set(missions.map(({ theme }) => theme)).size).toBe(missions.length)
  }
  expect([...counts].sort()).toEqual([1, 2])
})

test('a quest that the user cannot do is never offered', () => {
  const offered = (caps: object) =>
    new Set(
      threeYears
        .flatMap((date) => [...dailyQuests(date, caps), ...weeklyQuests(date, caps)])
        .map(({ id }) => id),
    )
  const [everything, possible] = [offered(all), offered({ habitDue: true })]
  expect(everything.size).toBe(29)
  expect([...everything].filter((id) => !possible.has(id)).sort()).toEqual([
    'habits2',
    'step1',
    'w-habits12',
    'w-perfect3',
    'w-steps3',
  ])
})

test('a quest carries its day and its prize', () => {
  const date = new Date(2026, 11, 25)
  expect(dailyQuests(date)[0]).toMatchObject({ kind: 'daily', coins: 6, xp: 20 })
  expect(dailyQuests(date)[0]?.key).toMatch(/^[a-z0-9]+@2026-12-25$/)
  expect(weeklyQuests(date)[0]).toMatchObject({ kind: 'weekly', coins: 20, xp: 80 })
  expect(weeklyQuests(date)[0]?.key).toMatch(/^w-[a-z0-9]+@2026-W12-21$/)
})
