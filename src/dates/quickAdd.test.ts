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
    ['Clean every saturday morning at 7', 'Clean | 2026-03-07T07:00 | weekly'],
    ['Every day at 9 take pills', 'take pills | 2026-03-04T09:00 | daily'],
    ['Lunch noon', 'Lunch | 2026-03-04T12:00'],
    ['Party at midnight for 1.5h', 'Party | 2026-03-05T00:00 | 90'],
    ['Review 14:00-15:30', 'Review | 2026-03-04T14:00 | 90'],
    ['Meeting 10-11:30 tomorrow', 'Meeting | 2026-03-05T10:00 | 90'],
    ['Night shift 23:00-01:00', 'Night shift | 2026-03-04T23:00 | 120'],
    ['Class 11-1pm', 'Class | 2026-03-04T11:00 | 120'],
    ['Class from 2 to 4:30 pm for 2 hours', 'Class | 2026-03-04T14:00 | 120'],
    ['Tomorrow friday lunch', 'friday lunch | 2026-03-05'],
    ['Tidy up the day after tomorrow', 'Tidy up | 2026-03-06'],
    ['Read tonight', 'Read | 2026-03-04T20:00'],
    ['Read tonight at 9', 'Read | 2026-03-04T21:00'],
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
  ])('"%s"', (text, expected) => {
    expect(summary(parse(text))).toBe(expected)
  })

  test.each([
    // Connectors, parts of the day and punctuation go with the date.
    ['Do taxes before April 30', 'Do taxes | 2026-04-30'],
    ['Do laundry tomorrow morning', 'Do laundry | 2026-03-05'],
    ['Lunch on friday with Ada', 'Lunch with Ada | 2026-03-06'],
    ['Dinner friday, 27 march', 'Dinner | 2026-03-27'],
    ['Send the report by end of friday', 'Send the report | 2026-03-06'],
    ['Buy snacks for friday dinner', 'Buy snacks for dinner | 2026-03-06'],
    ['Friday: dentist, 3 p.m.!', 'dentist! | 2026-03-06T15:00'],
    ['Lunch (friday 1pm) with Ada', 'Lunch with Ada | 2026-03-06T13:00'],
    ["Email Ada in 2 days' time", 'Email Ada | 2026-03-06'],
    ['Meeting 14:00 to 15:30 tomorrow', 'Meeting | 2026-03-05T14:00 | 90'],
    ['Plumber between 9 and 11am friday', 'Plumber | 2026-03-06T09:00 | 120'],
    // What they seem to belong to keeps them.
    ['At the dentist tomorrow', 'At the dentist | 2026-03-05'],
    ['Turn the heating on tomorrow', 'Turn the heating on | 2026-03-05'],
    ['Ask Tom to drop by tomorrow', 'Ask Tom to drop by | 2026-03-05'],
    ['Catch the 10:30 train tomorrow', 'Catch the 10:30 train | 2026-03-05T10:30'],
    ['Ask Ada if she is free on friday', 'Ask Ada if she is free on friday | 2026-03-06'],
    ['Tomorrow ask Ada if she is free', 'ask Ada if she is free | 2026-03-05'],
  ])('"%s" loses no more than its date', (text, expected) => {
    expect(summary(parse(text))).toBe(expected)
  })

  test.each([
    // A day that the sentence speaks of
    "Reply to Monday's email",
    'Reply to Monday’s email',
    "Ask why today's build failed",
    "Prepare for Monday's 3pm call",
    'Prepare the Monday meeting',
    'Talk to Bob about tomorrow',
    'Send photos from last friday',
    'Move dentist to friday',
    'Take friday off',
    'Buy a TV on Black Friday',
    'Tickets for Saturday Night Fever',
    'Watch "Tomorrow Never Dies"',
    'Read https://example.com/today/friday-3pm',
    // One of several days or times
    'Trip friday to sunday',
    'Conference march 3-5',
    'Vacation June 3 to June 10',
    'Call Anna friday or saturday at 3pm',
    'Gym every mon and wed',
    'Take the pills at 8am and 8pm',
    'Feed the cat at 7am, 7pm',
    'Bins every other monday 7am',
    // A day that could not be read: its time is not today's
    'Dinner friday the 13th at 7pm',
    'Call Ada next week at 3pm',
    'Dinner on Christmas Eve at 7pm',
    'Dentist 10/3 at 3pm',
    // Short forms that are words
    'Buy sun cream',
    'Put on sun cream',
    'Ask where we sat last time',
    'Study for SAT',
    'Buy sun-dried tomatoes',
    // Numbers that count, measure or name
    'Look at 3 flats',
    'Lunch at 12 Main St',
    'Lunch at 45 Main St',
    'Ultrasound at 20 weeks',
    'Buy at 20% off',
    'Run 5k in 22:30',
    'Prepare slides for 30 minute talk',
    'Tell them that only 5 may come',
    'Wait for 0 min',
    'Sell 99pm at 9:75am',
    'Party in 99999999999 days',
    'Sleep for 99999999999 hours',
  ])('"%s" is all title', (text) => {
    expect(summary(parse(text))).toBe(`${text} | -`)
  })

  test.each([
    ['Buy sun cream tomorrow', 'Buy sun cream | 2026-03-05'],
    ["Reply to Monday's email at 5pm", "Reply to Monday's email | 2026-03-04T17:00"],
    ['Look at 3 flats tomorrow at 5', 'Look at 3 flats | 2026-03-05T17:00'],
    ['Lunch at 45 Main St at 1pm', 'Lunch at 45 Main St | 2026-03-04T13:00'],
    ['Meet Jan 5 march', 'Meet Jan | 2026-03-05'],
    ['Pay rent march 5 1200', 'Pay rent 1200 | 2026-03-05'],
    ['Brunch sat 11am', 'Brunch | 2026-03-07T11:00'],
    ['Sat brunch with Ada', 'brunch with Ada | 2026-03-07'],
    ['Brunch on sat with Ada', 'Brunch with Ada | 2026-03-07'],
  ])('"%s" has a date beside such words', (text, expected) => {
    expect(summary(parse(text))).toBe(expected)
  })

  test.each([
    ['Call mum at 3', '10:00', '2026-03-04T15:00'],
    ['Call mum at 3:30', '10:00', '2026-03-04T15:30'],
    ['Call mum at 3', '16:00', '2026-03-05T15:00'],
    ['Call mum at 8', '10:00', '2026-03-05T08:00'],
    ['Call mum at 10am', '10:00', '2026-03-05T10:00'],
    ['Call mum 7:30 tomorrow', '10:00', '2026-03-05T19:30'],
    ['Call mum 07:30 tomorrow', '10:00', '2026-03-05T07:30'],
    ['Call mum at 8 tonight', '17:00', '2026-03-04T20:00'],
    ['Call mum tonight at 9:30', '17:00', '2026-03-04T21:30'],
    ['Call mum this evening at 8', '17:00', '2026-03-04T20:00'],
    ['Call mum tomorrow morning at 6', '17:00', '2026-03-05T06:00'],
    ['Call mum friday at 8 in the evening', '17:00', '2026-03-06T20:00'],
    ['Call mum today at 9', '14:00', '2026-03-04T21:00'],
    // The night belongs to its evening.
    ['Call mum tonight at 12', '17:00', '2026-03-05T00:00'],
    ['Call mum tonight at 1', '00:30', '2026-03-04T01:00'],
    ['Call mum today by midnight', '17:00', '2026-03-05T00:00'],
    ['Call mum friday night at 1am', '17:00', '2026-03-07T01:00'],
    ['Call mum tonight', '21:30', '2026-03-04T23:00'],
  ])('"%s" at %s', (text, time, expected) => {
    expect(summary(parse(text, time))).toBe(`Call mum | ${expected}`)
  })

  test.each([
    ['Dinner at 8', 'Dinner | 2026-03-04T20:00'],
    ['Morning run at 6', 'Morning run | 2026-03-05T06:00'],
    ['Breakfast meeting at 12', 'Breakfast meeting | 2026-03-04T12:00'],
    ['Lunch 12-1:30', 'Lunch | 2026-03-04T12:00 | 90'],
    ['Work 9-5:30 friday', 'Work | 2026-03-06T09:00 | 510'],
    ['Sleep 22:00-6:30', 'Sleep | 2026-03-04T22:00 | 510'],
    ['Work 9am-5', 'Work | 2026-03-05T09:00 | 480'],
  ])('"%s" is in the half of the day that it speaks of', (text, expected) => {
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

test.each([
  ['Water plants every day at 9am', 'Water plants every day | 2026-03-05T09:00'],
  ['Water plants every day', 'Water plants every day | -'],
  ['Gym every wednesday 7am', 'Gym every wednesday | 2026-03-11T07:00'],
  ['Gym every wednesday', 'Gym every wednesday | 2026-03-04'],
])('"%s" keeps the words of a repetition where nothing repeats', (text, expected) => {
  expect(summary(parseQuickAdd(text, new Date(`${wednesday}T10:00`), { repeats: false }))).toBe(expected)
})

test('"every weekday" begins on one', () => {
  expect(summary(parse('Standup every weekday 9am', '08:00', '2026-03-07'))).toBe(
    'Standup | 2026-03-09T09:00 | weekdays',
  )
})

test('on the 24-hour clock a time with minutes is what that clock shows', () => {
  applyCalendarPrefs({ timeFormat: '24' })
  expect(summary(parse('Flight tomorrow 6:30'))).toBe('Flight | 2026-03-05T06:30')
  expect(summary(parse('Dinner tonight 8:30'))).toBe('Dinner | 2026-03-04T20:30')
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
