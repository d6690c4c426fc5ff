import { expect, test } from 'vitest'
import {
  cleanEveningPicks,
  eveningRoutine,
  eveningRoutineFor,
  eveningRoutineProgress,
  picksForToday,
  readEveningRoutine,
} from './eveningRoutine.ts'

test('a plan holds for its own day only, and each evening begins afresh', () => {
  const monday = { ...eveningRoutine('2026-03-09', '2026-03-10'), taskIds: ['a'], reviewed: true }
  expect(picksForToday(monday, '2026-03-10')).toEqual(['a'])
  expect(picksForToday(monday, '2026-03-11')).toEqual([])
  expect(eveningRoutineFor(monday, '2026-03-09')).toBe(monday)
  expect(eveningRoutineFor(monday, '2026-03-10')).toEqual(eveningRoutine('2026-03-10'))
})

test('three lines make a plan; blank ones take no place', () => {
  expect(cleanEveningPicks([' ', ' Call Ana ', 'Walk', 'Read', 'Plan'])).toEqual(['Call Ana', 'Walk', 'Read'])
})

test.each([
  [{}, 0],
  [{ reviewed: true, breathed: true }, 2],
  [{ taskIds: ['a', 'b'], reviewed: true, breathed: true }, 3],
])('with %j, %i steps are done', (state, steps) => {
  expect(eveningRoutineProgress({ ...eveningRoutine('2026-03-09'), ...state })).toBe(steps)
})

test('what another version has stored never breaks the evening', () => {
  expect(readEveningRoutine({ day: '2026-03-09', taskIds: 'a' })).toEqual(eveningRoutine('2026-03-09'))
  expect(readEveningRoutine({ taskIds: ['a'] })).toBeUndefined()
})
