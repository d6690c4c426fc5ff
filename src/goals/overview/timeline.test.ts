import { expect, test } from 'vitest'
import { timelineRange } from './timeline.ts'

const now = new Date(2026, 2, 11, 22)
const goal = (start: string, deadline: string | null) => ({
  start_date: null,
  created_at: new Date(`${start}T12:00`).toISOString(),
  deadline: deadline && new Date(`${deadline}T12:00`).toISOString(),
})

test('seven months, and as many more as the plans need', () => {
  const labels = (range: ReturnType<typeof timelineRange>) => range.months.map(({ label }) => label)
  expect(labels(timelineRange([goal('2026-03-01', '2026-05-01')], [], now))).toEqual(
    'Feb Mar Apr May Jun Jul Aug'.split(' '),
  )
  const long = labels(timelineRange([goal('2026-01-31', null)], [goal('2026-01-31', '2027-09-01')], now))
  expect([long.length, long[0], long.at(-1)]).toEqual([21, 'Jan 26', 'Sep 27'])
})

test('dates that lie centuries away stand at the edges of a scale that can still be read', () => {
  const { months, at } = timelineRange([goal('1970-01-01', '2999-01-01')], [], now)
  expect(months.length).toBeLessThanOrEqual(24)
  expect([at(new Date(1970, 1)), Math.round(at(now) / 10), at(new Date(2999, 1))]).toEqual([0, 5, 100])
})

test('a day stands at its share of the range', () => {
  const { at } = timelineRange([], [], now)
  expect(at(new Date(2026, 1, 1))).toBe(0)
  // 38 of the 212 days from February to August.
  expect(at(now)).toBeCloseTo((38 / 212) * 100)
  expect([at(new Date(2020, 1, 1)), at(new Date(2030, 1, 1))]).toEqual([0, 100])
})
