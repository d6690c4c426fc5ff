import { describe, expect, it, test } from 'vitest'
import { afterBreak, snoozed, stepBreakReminder, withInput, type BreakReminderState } from './breakRule.ts'
import { windDownStart, windDownState } from './windDown.ts'

const minute = 60_000

describe('break reminders', () => {
  /** Somebody at the screen, moving the mouse every 20 seconds; answers the minutes at which a reminder came. */
  function work(
    minutes: number,
    {
      from = 0,
      start = { activeSince: null, lastInput: from * minute, snoozeUntil: null } as BreakReminderState,
      away = [] as readonly (readonly [number, number])[],
      focusing = (_at: number): boolean => false,
    } = {},
  ) {
    let state = start
    const reminded: number[] = []
    for (let at = from * minute; at <= (from + minutes) * minute; at += 20_000) {
      const isAway = away.some(([left, back]) => at > left * minute && at < back * minute)
      if (!isAway) state = withInput(state, at)
      const step = stepBreakReminder(state, {
        now: at,
        everyMin: 50,
        enabled: true,
        focusing: focusing(at / minute),
      })
      state = step.state
      if (step.remind) reminded.push(at / minute)
    }
    return { reminded, state }
  }

  it('come after every fifty active minutes', () => {
    expect(work(110).reminded).toEqual([50, 100])
  })

  it('count anew after six minutes away, and not after four', () => {
    expect(work(100, { away: [[30, 36]] }).reminded).toEqual([86])
    expect(work(60, { away: [[30, 34]] }).reminded).toEqual([50])
  })

  it('wait for the end of a focus session', () => {
    expect(work(80, { focusing: (at) => at < 70 }).reminded).toEqual([70])
  })

  it('come back ten minutes after a snooze', () => {
    const { state } = work(50)
    expect(work(30, { from: 50, start: snoozed(state, 50 * minute, 50) }).reminded).toEqual([60])
  })

  it('count anew after a practice and after the PC has slept', () => {
    const { state } = work(49)
    expect(work(20, { from: 49, start: afterBreak(state, 49 * minute) }).reminded).toEqual([])
    expect(work(20, { from: 200, start: state }).reminded).toEqual([])
  })
})

test.each([
  ['23:00', 45, '22:14', 'off'],
  ['23:00', 45, '22:15', 'winding'],
  ['23:00', 45, '23:00', 'bedtime'],
  ['23:00', 45, '05:59', 'bedtime'],
  ['23:00', 45, '06:00', 'off'],
  ['00:15', 45, '23:30', 'winding'],
  ['00:15', 45, '00:15', 'bedtime'],
  ['07:00', 45, '06:15', 'winding'],
  ['07:00', 45, '05:59', 'bedtime'],
  ['07:00', 45, '06:00', 'off'],
  ['06:00', 45, '05:30', 'winding'],
  ['06:00', 45, '06:00', 'off'],
  ['', 0, '22:15', 'winding'],
] as const)('bedtime %s, %i minutes before: at %s it is %s', (bedtime, leadMin, clock, state) => {
  const settings = { enabled: true, bedtime, leadMin }
  const now = new Date(`2025-03-04T${clock}:00`)
  expect(windDownState(settings, now)).toBe(state)
  expect(windDownState({ ...settings, enabled: false }, now)).toBe('off')
})

it('names the time at which winding down starts', () => {
  expect([windDownStart({ bedtime: '00:15', leadMin: 30 }), windDownStart({})]).toEqual(['23:45', '22:15'])
})
