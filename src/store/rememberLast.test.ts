import { expect, test, vi } from 'vitest'
import { rememberLast } from './rememberLast.ts'

test('works again only when something else goes in', () => {
  type Sources = {
    readonly rows: readonly string[]
    readonly days: readonly Date[]
    readonly now: Date
    readonly layer?: boolean
  }
  const work = vi.fn(({ rows, days }: Sources) => ({ rows, days }))
  const answerOf = rememberLast(work)
  const rows = ['a']
  const sources = (day = 1): Sources => ({ rows, days: [new Date(2026, 0, day)], now: new Date(2026, 0, 1) })

  const first = answerOf(sources())
  expect(answerOf(sources())).toBe(first)
  expect(work).toHaveBeenCalledTimes(1)

  const others: readonly Sources[] = [
    { ...sources(), rows: ['a'] },
    sources(2),
    { ...sources(), days: [] },
    { ...sources(), now: new Date(2026, 0, 2) },
    { ...sources(), layer: false },
    sources(),
  ]
  for (const other of others) expect(answerOf(other)).toEqual({ rows: other.rows, days: other.days })
  expect(work).toHaveBeenCalledTimes(1 + others.length)
})
