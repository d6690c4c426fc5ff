import { describe, expect, it } from 'vitest'
import { focusMoment, pickFocusLine, type FocusLineState } from './focusLines.ts'
import { focusLineTexts, focusLineTextsShort } from './focusLineTexts.ts'

const running = (duration: number, elapsed: number, more: Partial<FocusLineState> = {}): FocusLineState => ({
  mode: 'running',
  sessionType: 'focus',
  duration,
  timeLeft: duration * 60 - elapsed,
  now: 1_000_000,
  ...more,
})

describe('moment', () => {
  it.each([
    [running(50, 179), 'start'],
    [running(50, 180), 'middle'],
    [running(50, 1499), 'middle'],
    [running(50, 1500), 'deep'],
    [running(50, 2820), 'end'],
    [running(25, 1319), 'middle'],
    [running(35, 1500), 'deep'],
    [running(3, 179), 'start'],
    [running(Number.NaN, 0, { timeLeft: Number.NaN }), 'start'],
    [running(50, 600, { lastParkedAt: 1_000_000 - 44_900 }), 'parked'],
    [running(50, 600, { lastParkedAt: 1_000_000 - 45_000 }), 'middle'],
    [running(50, 600, { lastParkedAt: 999_000, mode: 'paused' }), 'paused'],
    [running(5, 60, { sessionType: 'shortBreak' }), 'break'],
    [running(5, 0, { sessionType: 'shortBreak', mode: 'setup' }), 'break'],
    [running(25, 0, { mode: 'setup' }), 'setup'],
    [running(25, 1500, { mode: 'completed' }), null],
  ])('%o is %s', (state, moment) => {
    expect(focusMoment(state)).toBe(moment)
  })
})

it('keeps a line for five minutes and does not repeat it in the next five', () => {
  const pool = focusLineTexts.middle.filter((line) => !line.includes('{task}'))
  const lines = Array.from({ length: 13 }, (_, bucket) =>
    pickFocusLine({ moment: 'middle', seed: '2025-03-04T09:00:00.000Z', elapsed: bucket * 300 + 299 }),
  )
  expect(lines.map((line) => pool.indexOf(line))).toEqual([7, 8, 5, 6, 11, 0, 9, 10, 11, 0, 1, 11, 10])
})

it('puts the title into the line, cut and letter by letter', () => {
  const titled = (taskTitle: string) =>
    Array.from({ length: 60 }, (_, seed) => pickFocusLine({ moment: 'parked', seed: `${seed}`, taskTitle }))
  expect(titled('Pay $& and go')).toContain('Noted. Now back to Pay $& and go.')
  expect(titled('x'.repeat(40))).toContain(`Noted. Now back to ${'x'.repeat(31)}….`)
})

it('has lines that fit their places', () => {
  const long = Object.values(focusLineTexts).flat()
  const short = Object.values(focusLineTextsShort).flat()
  expect(long.filter((line) => line.length < 25 || line.length > 58)).toEqual([])
  expect(short.filter((line) => line.length > 22 || line.endsWith('.') || line.includes('{'))).toEqual([])
  expect([new Set(long).size, new Set(short).size]).toEqual([100, 46])
})
