import { expect, test } from 'vitest'
import { dayAfter, livedDay } from './livedDay.ts'

test.each([
  ['2026-03-09T23:30', '2026-03-09', '2026-03-10'],
  ['2026-03-10T00:30', '2026-03-09', '2026-03-10'],
  ['2026-03-10T03:59', '2026-03-09', '2026-03-10'],
  ['2026-03-10T04:01', '2026-03-10', '2026-03-11'],
  ['2027-01-01T01:00', '2026-12-31', '2027-01-01'],
])('at %s the day is %s, and tomorrow %s', (clock, day, tomorrow) => {
  expect([livedDay(new Date(clock)), dayAfter(day)]).toEqual([day, tomorrow])
})
