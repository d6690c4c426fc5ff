import { expect, it, test } from 'vitest'
import { arrivalMode, dayKeyDiff, shouldShowArrival, shouldWelcomeBack } from './arrivalRules.ts'
import { focusTips, tipOfTheDay } from './focusTips.ts'

const at = (text: string) => new Date(text)

test.each([
  ['2025-03-01', '2025-03-04', 3],
  ['2025-03-29', '2025-03-31', 2],
  ['2025-01-01', '2024-12-31', -1],
  [null, '2025-03-04', 0],
])('from %s to %s are %i days', (from, to, days) => {
  expect(dayKeyDiff(from, to)).toBe(days)
})

const tuesday = at('2025-03-04T09:00:00')

test.each([
  [{ lastActiveDay: '2025-03-01', phase: 'evening', closedToday: true }, 'fresh'],
  [{ lastActiveDay: '2025-03-02', phase: 'day' }, 'plan'],
  [{ phase: 'evening' }, 'close'],
  [{ phase: 'evening', closedToday: true, openCount: 2 }, null],
  [{ phase: 'evening', eveningClose: false, openCount: 2 }, null],
  [{ phase: 'morning', doneCount: 1 }, 'begin'],
  [{ phase: 'morning' }, 'plan'],
] as const)('arriving with %j offers %s', (state, mode) => {
  expect(arrivalMode({ now: tuesday, ...state })).toBe(mode)
})

const saturday = at('2025-03-08T09:00:00')

test.each([
  [{}, true],
  [{ lastShownDay: '2025-03-04' }, false],
  [{ lastShownDay: '2025-03-03' }, true],
  [{ setting: 'weekdays' }, true],
  [{ setting: 'weekdays', now: saturday }, false],
  [{ setting: 'daily', now: saturday }, true],
  [{ setting: 'off' }, false],
  [{ visible: false }, false],
  [{ timerActive: true }, false],
  [{ quiet: true }, false],
  [{ setting: 'off', quiet: true, lastShownDay: '2025-03-04', force: true }, true],
  [{ special: true, force: true }, false],
] as const)('with %j the start-of-day screen opens: %s', (state, opens) => {
  expect(shouldShowArrival({ now: tuesday, ...state })).toBe(opens)
})

test.each([
  ['2025-03-04T09:00:00', '2025-03-04T10:59:59', {}, false],
  ['2025-03-04T09:00:00', '2025-03-04T11:00:00', {}, true],
  ['2025-03-04T09:00:00', '2025-03-04T11:00:00', { lastShownDay: '2025-03-03' }, false],
  ['2025-03-04T09:00:00', '2025-03-04T11:00:00', { timerActive: true }, false],
  ['2025-03-03T23:30:00', '2025-03-04T01:40:00', {}, false],
])('last seen %s, back %s, %j: a welcome is due: %s', (seen, now, more, due) => {
  const state = { now: at(now), lastSeenMs: at(seen).getTime(), lastShownDay: '2025-03-04' }
  expect(shouldWelcomeBack({ ...state, ...more })).toBe(due)
})

it('turns to the next tip at local midnight', () => {
  const days = ['1970-01-01T00:00', '1969-12-31T23:59', '2025-03-04T23:59', '2025-03-05T00:00']
  expect(days.map((day) => focusTips.indexOf(tipOfTheDay(at(day))))).toEqual([0, 19, 11, 12])
  expect(focusTips.filter((tip) => tip.length < 40 || tip.length > 77)).toEqual([])
  expect(new Set(focusTips).size).toBe(20)
})
