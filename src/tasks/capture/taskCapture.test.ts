import { describe, expect, test } from 'vitest'
import { describeCapture, parseTaskCapture } from './taskCapture.ts'

const wednesdayMorning = () => new Date(2026, 2, 4, 10, 0)

describe('one line of text becomes a task', () => {
  test.each([
    ['call mum tomorrow 6pm', 'call mum', [2026, 2, 5, 18], 0, 'Tomorrow · 6pm – 7pm'],
    ['pay rent friday', 'pay rent', [2026, 2, 6, 17], 0, 'Friday'],
    ['write report for 2h', 'write report', null, 120, null],
    ['tomorrow at 9am', 'tomorrow at 9am', [2026, 2, 5, 9], 0, 'Tomorrow · 9am – 10am'],
    ['  water the plants ', 'water the plants', null, 0, null],
    ['water plants every day at 9am', 'water plants every day', [2026, 2, 5, 9], 0, 'Tomorrow · 9am – 10am'],
    ['in 99999999999 days', 'in 99999999999 days', null, 0, null],
    ['lunch at 45 Main St', 'lunch at 45 Main St', null, 0, null],
  ] as const)('%s', (text, title, due, estimate, hint) => {
    const now = wednesdayMorning()
    const capture = parseTaskCapture(text, now)
    expect(capture).toMatchObject({
      title,
      estimate,
      due: due && new Date(due[0], due[1], due[2], due[3]),
    })
    expect(describeCapture(text, now)).toBe(hint)
  })

  test('a task for today that is written down in the evening is not overdue at once', () => {
    expect(parseTaskCapture('call mum today', new Date(2026, 2, 4, 18, 20)).due).toEqual(
      new Date(2026, 2, 4, 20, 0),
    )
  })
})
