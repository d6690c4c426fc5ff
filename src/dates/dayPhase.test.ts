import { expect, test } from 'vitest'
import { dayPhase } from './dayPhase.ts'

const windDown = (bedtime: string, leadMin: number) => ({ enabled: true, bedtime, leadMin })

test.each([
  ['03:59', undefined, undefined, 'evening'],
  ['04:00', undefined, undefined, 'morning'],
  ['12:00', undefined, undefined, 'day'],
  ['17:59', '17:00', undefined, 'day'],
  ['18:00', '17:00', undefined, 'evening'],
  ['19:29', '19:30', undefined, 'day'],
  ['23:59', '00:00', undefined, 'day'],
  ['19:00', '19:30', windDown('21:00', 120), 'evening'],
  ['21:44', '22:00', windDown('22:30', 0), 'day'],
  ['21:45', '22:00', windDown('22:30', 0), 'evening'],
  ['17:59', '18:00', windDown('00:30', 45), 'day'],
  ['12:30', '18:00', windDown('11:00', 45), 'day'],
] as const)('at %s with work until %s and wind-down %j it is %s', (clock, workEnd, evening, phase) => {
  expect(dayPhase({ now: new Date(`2024-05-01T${clock}:00`), workEnd, windDown: evening })).toBe(phase)
})
