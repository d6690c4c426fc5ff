import { afterEach, expect, test } from 'vitest'
import { applyCalendarPrefs, dayKey, hhmmToMinutes, minutesOfDay } from '@/dates/dates.ts'
import { formatEstimate, resolveEstimateMinutes } from './estimates.ts'
import { menuItems } from './Menu.tsx'
import {
  daysOfMonthGrid,
  isShortcutOn,
  pickerShortcuts,
  readValue,
  timeChoices,
  valueText,
  writeValue,
} from './pickerValue.ts'
import { parseTypedTime } from './typedTime.ts'

afterEach(() => applyCalendarPrefs())

test.each<[string, number | null, number?]>([
  ['9:30 pm', 21 * 60 + 30],
  ['9 a.m.', 9 * 60],
  ['21:30', 21 * 60 + 30],
  ['930', 9 * 60 + 30],
  ['1230p', 12 * 60 + 30],
  ['12am', 0],
  ['12pm', 12 * 60],
  ['5', 17 * 60, 5 * 60],
  ['5:15', 17 * 60 + 15, 5 * 60 + 15],
  ['0515', 5 * 60 + 15],
  ['7', 7 * 60],
  ['0', 0],
  ['13pm', null],
  ['24', null],
  ['9:60', null],
  ['half past nine', null],
  ['', null],
])('typing "%s"', (text, minutes, on24) => {
  expect(parseTypedTime(text, true)).toBe(minutes)
  expect(parseTypedTime(text, false)).toBe(on24 ?? minutes)
})

test.each([
  ['10:30', '23:00', '22:30'],
  ['12:15', '23:00', '00:15'],
  ['11:30', '00:15', '23:30'],
  ['6', '07:30', '06:00'],
  ['6:15', '18:00', '18:15'],
  ['2', '09:00', '14:00'],
  ['8am', '23:00', '08:00'],
  ['08:00', '23:00', '08:00'],
])('typing "%s" over %s gives %s', (text, before, after) => {
  expect(parseTypedTime(text, true, hhmmToMinutes(before))).toBe(hhmmToMinutes(after))
})

test.each([
  [240, '4h'],
  [480, '1 day'],
  [90, '1h 30m'],
  [50, '50m'],
  [0, ''],
  [Number.NaN, ''],
  [null, ''],
])('an estimate of %s reads "%s"', (minutes, text) => {
  expect(formatEstimate(minutes)).toBe(text)
})

test.each([
  ['custom', '12.6', 13],
  ['custom', '-5', 0],
  ['custom', 'an hour', 0],
  [45, '90', 45],
  [0, '90', 0],
  [null, '90', 0],
] as const)('the choice %s with "%s" is %i minutes', (choice, text, minutes) => {
  expect(resolveEstimateMinutes(choice, text)).toBe(minutes)
})

test('each mode reads and writes its own form', () => {
  const texts = [
    ['datetime', '2026-03-06T17:00', 'Fri, Mar 6 · 5:00 pm'],
    ['datetime', '2026-03-06T23:59', 'Fri, Mar 6 · end of day'],
    ['date', '2026-03-06', 'Fri, Mar 6, 2026'],
    ['time', '09:30', '9:30am'],
  ] as const
  for (const [mode, value, text] of texts) {
    const date = readValue(value, mode)!
    expect(valueText(date, mode)).toBe(text)
    expect(writeValue(date, mode)).toBe(value)
    expect(readValue('soon', mode)).toBeNull()
  }
})

test.each([
  ['a Friday', new Date(2026, 2, 6, 9), '2026-03-07'],
  ['the Saturday itself', new Date(2026, 2, 7, 9), '2026-03-07'],
  ['a Sunday', new Date(2026, 2, 8, 9), '2026-03-14'],
])('"This weekend" on %s', (_name, now, day) => {
  const weekend = pickerShortcuts(now)[2]!
  expect([dayKey(weekend.date), minutesOfDay(weekend.date)]).toEqual([day, 600])
  expect(isShortcutOn(weekend, readValue(day, 'date'), 'date')).toBe(true)
  expect(isShortcutOn(weekend, readValue(`${day}T11:00`, 'datetime'), 'datetime')).toBe(false)
})

test.each([
  [1, '2026-02-23'],
  [0, '2026-03-01'],
])('with weeks from weekday %i the grid of March begins on %s', (weekStartsOn, first) => {
  applyCalendarPrefs({ weekStartsOn })
  expect(dayKey(daysOfMonthGrid(new Date(2026, 2, 20))[0])).toBe(first)
})

test('time choices stay inside the day', () => {
  const late = new Date(2026, 2, 6, 23, 10)
  expect(timeChoices(null, 'datetime', late)).toEqual([22.5 * 60, 23 * 60, 23.5 * 60])
  expect(timeChoices(readValue('00:20', 'time'), 'time', late)[0]).toBe(0)
})

test('a menu parts what destroys from the rest and leaves hidden entries out', () => {
  const onClick = () => {}
  const [edit, archive, remove] = [
    { label: 'Edit', onClick },
    { label: 'Archive', hidden: true, onClick },
    { label: 'Delete', danger: true, onClick },
  ] as const
  const shown = (entries: Parameters<typeof menuItems>[0]) =>
    menuItems(entries).map((item) => (typeof item === 'object' && item ? item.label : item))
  expect(shown([edit, remove, archive])).toEqual(['Edit', 'divider', 'Delete'])
  expect(shown([archive, remove])).toEqual(['Delete'])
})
