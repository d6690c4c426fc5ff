import { afterEach, expect, test } from 'vitest'
import { applyCalendarPrefs, toDateTimeInputValue } from './dates.ts'
import { describeInZones } from '../../tests/timeZones.ts'
import { describeQuickAdd, parseQuickAdd } from './quickAdd.ts'

// 4 March 2026 is a Wednesday.
const wednesday = '2026-03-04'
const parse = (text: string, time = '10:00', day = wednesday) =>
  parseQuickAdd(text, new Date(`${day}T${time}`))

/** "title | start or day | minutes | repetition", as far as there are any. */
function summary(result: ReturnType<typeof parseQuickAdd>): string {
  const when = result.start ?? result.date
  return [
    result.title,
    when ? toDateTimeInputValue(when).replace(result.allDay ? /T.*/ : '', '') : '-',
    result.duration,
    result.repeat,
  ]
    .filter((part) => part !== null)
    .join(' | ')
}

describeInZones(['America/New_York', 'Europe/Berlin'], () => {
  test.each([
    ['Dentist friday 3pm for 45 min', 'Dentist | 2026-03-06T15:00 | 45'],
    ['Standup every weekday 9:30-9:45am', 'Standup | 2026-03-04T09:30 | 15 | weekdays'],
    ['Gym EVERY DAY 7AM', 'Gym | 2026-03-04T07:00 | daily'],
    ['Gym every wednesday 7am', 'Gym | 2026-03-04T07:00 | weekly'],
    ['Gym every mon', 'Gym | 2026-03-09 | weekly'],
    ['Call mum at 3', 'Call mum | 2026-03-04T15:00'],
    ['Call mum at 8', 'Call mum | 2026-03-05T08:00'],
    ['Call mum at 10am', 'Call mum | 2026-03-05T10:00'],
    ['Lunch noon', 'Lunch | 2026-03-04T12:00'],
    ['Party at midnight for 1.5h', 'Party | 2026-03-05T00:00 | 90'],
    ['Review 14:00-15:30', 'Review | 2026-03-04T14:00 | 90'],
    ['Meeting 10-11:30 tomorrow', 'Meeting | 2026-03-05T10:00 | 90'],
    ['Night shift 23:00-01:00', 'Night shift | 2026-03-04T23:00 | 120'],
    ['Class 11-1pm', 'Class | 2026-03-04T11:00 | 120'],
    ['Class from 2 to 4:30 pm for 2 hours', 'Class | 2026-03-04T14:00 | 120'],
    ['Tomorrow friday lunch', 'friday lunch | 2026-03-05'],
    ['Tidy up the day after tomorrow', 'Tidy up the | 2026-03-06'],
    ['Read tonight', 'Read | 2026-03-04T20:00'],
    ['Read tonight at 9', 'Read | 2026-03-04T09:00'],
    ['Wednesday lunch', 'lunch | 2026-03-11'],
    ['Lunch next wed', 'Lunch | 2026-03-11'],
    ['Lunch this wednesday', 'Lunch | 2026-03-04'],
    ['Sit in the sun', 'Sit in the | 2026-03-08'],
    ['Pay in 2 weeks', 'Pay | 2026-03-18'],
    ['Pay rent march 3', 'Pay rent | 2027-03-03'],
    ['Pay rent on Mar 4th', 'Pay rent | 2026-03-04'],
    ['Pay rent 5th Mar, 2028', 'Pay rent | 2028-03-05'],
    ['Trip feb 30 2027', 'Trip | 2027-03-02'],
    ['tomorrow at 9am', ' | 2026-03-05T09:00'],
    ['Meet at the park', 'Meet at the park | -'],
    ['  For  mum ', 'For mum | -'],
    ['', ' | -'],
    // Numbers that no clock or calendar shows stay words.
    ['Lunch at 45 Main St', 'Lunch at 45 Main St | -'],
    ['Lunch at 45 Main St at 1pm', 'Lunch at 45 Main St | 2026-03-04T13:00'],
    ['Wait for 0 min', 'Wait for 0 min | -'],
    ['Sell 99pm at 9:75am', 'Sell 99pm at 9:75am | -'],
    ['Party in 99999999999 days', 'Party in 99999999999 days | -'],
    ['Sleep for 99999999999 hours', 'Sleep for 99999999999 hours | -'],
  ])('"%s"', (text, expected) => {
    expect(summary(parse(text))).toBe(expected)
  })

  test('the clock time holds on the day of a clock change', () => {
    for (const day of ['2026-03-07', '2026-03-28']) {
      expect(summary(parse('Run tomorrow 7am', '10:00', day))).toMatch(/T07:00$/)
    }
  })
})

afterEach(() => applyCalendarPrefs())

test.each([
  ['Dentist friday 3pm for 45 min', {}, 'Friday · 3pm – 3:45pm'],
  ['Dentist friday 3pm', { timeFormat: '24' }, 'Friday · 15:00 – 16:00'],
  ['Standup every weekday 9:30-9:45am', {}, 'Today · 9:30am – 9:45am · repeats every weekday (mon–fri)'],
  ['Pay tomorrow', {}, 'Tomorrow · all day'],
  ['Pay in 10 days', {}, 'Sat, Mar 14 · all day'],
  ['Pay', {}, 'No date: goes to "To plan"'],
])('"%s" is described', (text, prefs, expected) => {
  applyCalendarPrefs(prefs)
  expect(describeQuickAdd(parse(text), new Date(`${wednesday}T10:00`))).toBe(expected)
})

test('no text fails, hangs or gives a date that is none', () => {
  const words =
    `every for from to at on in next this day days week weeks weekday month year tomorrow today tonight noon midnight
    sun tues march may 5th 31st 0 7 12 45 99 2027 0000 9999 99999999999999999999 1e9 1.5 h min am pm 3pm 25pm 9:75 23:59
    00:00 - – , : . " 🦄 \u0000 constructor __proto__`.split(/\s+/)
  let state = 11
  const random = (below: number) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * below)
  }
  for (let round = 0; round < 4000; round++) {
    const text = Array.from({ length: 1 + random(9) }, () => words[random(words.length)]).join(
      random(4) === 0 ? '' : ' ',
    )
    const result = parse(text)
    for (const date of [result.date, result.start]) if (date) expect(date.getTime(), text).not.toBeNaN()
    expect(describeQuickAdd(result), text).not.toContain('NaN')
  }
  const started = performance.now()
  for (const piece of [' ', '9', 'at ', 'from 9 ', 'sun', 'for 1']) parse(`9${piece.repeat(50_000)}x`)
  expect(performance.now() - started).toBeLessThan(2000)
})
