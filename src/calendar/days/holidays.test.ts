import { addDays } from 'date-fns'
import { expect, test } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import { holidayOn } from './holidays.ts'

const holidaysIn = (year: number) =>
  Array.from({ length: 366 }, (_, index) => dayKey(addDays(new Date(year, 0, 1), index))).flatMap((key) => {
    const title = key.startsWith(String(year)) && holidayOn(key)
    return title ? `${key.slice(5)} ${title}` : []
  })

test('the holidays of a year', () => {
  expect(holidaysIn(2026)).toEqual([
    "01-01 New Year's Day",
    '01-06 Epiphany',
    '04-03 Good Friday',
    '04-04 Easter Eve',
    '04-05 Easter Sunday',
    '04-06 Easter Monday',
    '05-01 May Day',
    '05-14 Ascension Day',
    '05-24 Whit Sunday',
    '06-06 National Day',
    "06-19 Midsummer's Eve",
    "06-20 Midsummer's Day",
    "10-31 All Saints' Day",
    '12-24 Christmas Eve',
    '12-25 Christmas Day',
    '12-26 Boxing Day',
    "12-31 New Year's Eve",
  ])
})

test.each([
  ['2024-03-31', 'Easter Sunday'],
  ['2025-04-20', 'Easter Sunday'],
  ['2027-03-28', 'Easter Sunday'],
  ['2027-06-25', "Midsummer's Eve"],
  ['2027-11-06', "All Saints' Day"],
  ['2038-04-25', 'Easter Sunday'],
  ['2049-04-18', 'Easter Sunday'],
  ['2076-04-19', 'Easter Sunday'],
])('%s is %s', (key, title) => expect(holidayOn(key)).toBe(title))
