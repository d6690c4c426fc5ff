import { afterEach, expect, test } from 'vitest'
import { applyCalendarPrefs, toDateTimeInputValue } from './dates.ts'
import { describeInZones } from '../../tests/timeZones.ts'
import { describeQuickAdd, parseQuickAdd } from './quickAdd.ts'

// 4 March 2026 is a Wednesday.
const wednesday = '2026-03-04'
const parse = (text: string, time = '10:00', day = wednesday, repeats = true) =>
  parseQuickAdd(text, new Date(`${day}T${time}`), { repeats })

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

afterEach(() => applyCalendarPrefs())

/** What is typed on that Wednesday at ten, and what it becomes; "=" for a text that stays whole. */
const sentences: readonly (readonly [string, string])[] = [
  ['Dentist friday 3pm for 45 min', 'Dentist | 2026-03-06T15:00 | 45'],
  ['Standup every weekday 9:30-9:45am', 'Standup | 2026-03-04T09:30 | 15 | weekdays'],
  ['Gym EVERY DAY 7AM', 'Gym | 2026-03-04T07:00 | daily'],
  ['Gym every wednesday 7am', 'Gym | 2026-03-04T07:00 | weekly'],
  ['Review 14:00-15:30', 'Review | 2026-03-04T14:00 | 90'],
  ['Night shift 23:00-01:00', 'Night shift | 2026-03-04T23:00 | 120'],
  ['Class 11-1pm for 1.5 hours', 'Class | 2026-03-04T11:00 | 90'],
  ['Pay rent march 3', 'Pay rent | 2027-03-03'],
  ['Pay rent on the 4th of Mar', 'Pay rent | 2026-03-04'],
  ['Trip feb 30 2027', 'Trip | 2027-03-02'],
  ['Tomorrow friday lunch', 'friday lunch | 2026-03-05'],
  ['tonight at 9', ' | 2026-03-04T21:00'],
  ['Sit in the sun', 'Sit in the | 2026-03-08'],
  ['Tidy up the day after tomorrow', 'Tidy up | 2026-03-06'],
  ['Wednesday lunch', 'lunch | 2026-03-11'],
  ['Lunch this wednesday', 'Lunch | 2026-03-04'],
  ['Pay in 2 weeks', 'Pay | 2026-03-18'],
  ['Party at midnight', 'Party | 2026-03-05T00:00'],

  // What was read leaves with the word that led to it, and with marks that part nothing any more.
  ['Lunch on friday with mum', 'Lunch with mum | 2026-03-06'],
  ['Meet the team friday at 6 outside the cinema', 'Meet the team outside the cinema | 2026-03-06T18:00'],
  ['Log in 9am friday', 'Log in | 2026-03-06T09:00'],
  ['Turn the heating on tomorrow', 'Turn the heating on | 2026-03-05'],
  ['Snacks for friday', 'Snacks | 2026-03-06'],
  ['Friday: dentist, 3 p.m.!', 'dentist! | 2026-03-06T15:00'],
  ['Write the offer Friday 3pm !high', 'Write the offer !high | 2026-03-06T15:00'],
  ['Lunch (friday 1pm) with Ada', 'Lunch with Ada | 2026-03-06T13:00'],
  ['Dinner friday, 27 march', 'Dinner | 2026-03-27'],
  ['Plan the weekend at 5pm', 'Plan the weekend | 2026-03-04T17:00'],

  // It stays where its neighbour needs it.
  ['Pool closed until monday', '= | 2026-03-09'],
  ['Do taxes before April 30', '= | 2026-04-30'],
  ['Pool closed until the 5th of May', '= | 2026-05-05'],
  ["Don't call mum before 3pm", '= | 2026-03-04T15:00'],
  ['Bring the Monday slides', '= | 2026-03-09'],
  ["Pack Ada's friday order", '= | 2026-03-06'],
  ['Take friday off', '= | 2026-03-06'],
  ['Move dentist to friday', '= | 2026-03-06'],
  ['Trip friday – sunday', '= | 2026-03-06'],
  ['Feed the cat at 7am, 7pm', '= | 2026-03-05T07:00'],
  ['Call mum friday or saturday at 3pm', 'Call mum friday or saturday | 2026-03-06T15:00'],

  ['Gym mon, wed and fri 7am', 'Gym mon, wed and fri | 2026-03-09T07:00'],
  ['Gym mon wed fri 7am', 'Gym mon wed fri | 2026-03-09T07:00'],
  ['Gym wed & fri 7am', 'Gym wed & fri | 2026-03-11T07:00'],
  ['Yoga tuesday / thursday 6pm', 'Yoga tuesday / thursday | 2026-03-10T18:00'],
  ['Run every day of the week 7am', 'Run every day of the week | 2026-03-04T07:00 | daily'],
  ['Run every tue, thu 7am', 'Run every tue, thu | 2026-03-10T07:00 | weekly'],
  [
    'Yoga every monday, every wednesday 6pm',
    'Yoga every monday, every wednesday | 2026-03-09T18:00 | weekly',
  ],
  ['Bins out every 2nd friday', '= | 2026-03-06'],

  // Words that only look like a day or a time
  ["Reply to Monday's email", '= | -'],
  ['Buy sun-dried tomatoes', '= | -'],
  ['Read https://example.com/today/friday-3pm', '= | -'],
  ['Send photos from last friday', '= | -'],
  ['Buy sun cream', '= | -'],
  ['Ask where we sat last time', '= | -'],
  ['Brunch sat 10am at the lake', 'Brunch at the lake | 2026-03-07T10:00'],
  ['Brunch on sat with Ada', 'Brunch with Ada | 2026-03-07'],
  ['Yoga wed evening at 7', 'Yoga | 2026-03-11T19:00'],
  ['Look at 3 flats', '= | -'],
  ['Lunch at 12 Main St', '= | -'],
  ['Call mum at 3 Friday', 'Call mum | 2026-03-06T15:00'],
  ["Read this morning's mail", '= | -'],
  ["Check tomorrow morning's train at 5pm", "Check tomorrow morning's train | 2026-03-04T17:00"],
  ['Fix this nightmare bug friday', 'Fix this nightmare bug | 2026-03-06'],
  ['Do 1/2 of the report tomorrow', 'Do 1/2 of the report | 2026-03-05'],
  ['Finish 2/3 of the slides by friday', 'Finish 2/3 of the slides | 2026-03-06'],
  ['Buy 3/4 cup sugar tomorrow', 'Buy 3/4 cup sugar | 2026-03-05'],
  ['For mum', '= | -'],
  ['- buy milk:', '= | -'],

  // A time beside a date that isn't read is not today's.
  ['Dentist 10/3 at 3pm', '= | -'],
  ['Dentist 4.1.2027 at 3pm', '= | -'],
  ['Dentist fri 2027-01-08 15:00', '= | -'],
  ['Dinner friday the 13th at 7pm', '= | -'],
  ['Dentist monday 16th at 3pm', '= | -'],
  ['Piano thursdays 4:30pm', '= | -'],
  ['Gym mon/wed/fri 7am', '= | -'],
  ['Gym mon,wed+fri 7am', '= | -'],
  ['Pay rent on the 1st of every month', '= | -'],
  ['Pay rent on the 1st of every month at 9', '= | -'],
  ['Pay rent the 1st of each month at 9', '= | -'],
  ['Book club first tuesday of the month 7pm', '= | -'],
  [
    'Lunch with the employee of the month friday 12pm',
    'Lunch with the employee of the month | 2026-03-06T12:00',
  ],
  ['Dentist 1/2 at 3pm', '= | -'],
  ['Dentist Sept. 9 at 3pm', 'Dentist | 2026-09-09T15:00'],

  // Hours without am or pm
  ['Smoke alarm inspection at 2', 'Smoke alarm inspection | 2026-03-04T14:00'],
  ['Train tomorrow 7:00', 'Train | 2026-03-05T19:00'],
  ['Train tomorrow 07:00', 'Train | 2026-03-05T07:00'],
  ['Call mum at 8', 'Call mum | 2026-03-05T08:00'],
  ['Call mum today at 8', 'Call mum | 2026-03-04T08:00'],
  ['Dinner tonight at 7:30', 'Dinner | 2026-03-04T19:30'],
  ['Dinner at 8', 'Dinner | 2026-03-04T20:00'],
  ['Friday dinner at 8', 'dinner | 2026-03-06T20:00'],
  ['Call mum tomorrow morning at 6', 'Call mum | 2026-03-05T06:00'],
  ["Call mum tomorrow at 6 o'clock in the morning", 'Call mum | 2026-03-05T06:00'],
  ['Call mum tomorrow morning', 'Call mum | 2026-03-05T09:00'],
  ['Call mum this afternoon', 'Call mum | 2026-03-04T14:00'],
  ['Take pills every night at 9', 'Take pills | 2026-03-04T21:00 | daily'],
  ['Fireworks tonight at 12', 'Fireworks | 2026-03-05T00:00'],
  ['Taxi friday night at 1am', 'Taxi | 2026-03-07T01:00'],
  ['Breakfast 7:30-8:30', 'Breakfast | 2026-03-05T07:30 | 60'],
  ['Drinks (friday, 6.30-8pm)', 'Drinks | 2026-03-06T18:30 | 90'],

  // A range ends at the next such time.
  ['Lunch tomorrow 12:30-1:30', 'Lunch | 2026-03-05T12:30 | 60'],
  ['Work friday 9:00-5:30', 'Work | 2026-03-06T09:00 | 510'],
  ['Party saturday 8pm-2am', 'Party | 2026-03-07T20:00 | 360'],
  ['Party saturday 8-2am', 'Party | 2026-03-07T20:00 | 360'],
  ['Night shift 22:00-6:00', 'Night shift | 2026-03-04T22:00 | 480'],
  ['Sleep tonight 11pm-7am', 'Sleep | 2026-03-04T23:00 | 480'],
  ['Party tonight 9-12pm', 'Party | 2026-03-04T21:00 | 180'],
  ['Open house friday 10:30-10:00', 'Open house | 2026-03-06T10:30 | 690'],
  ['On call saturday 8am-8am', 'On call | 2026-03-07T08:00 | 1440'],
  ['Sunday dinner 11:30-1:30', 'dinner | 2026-03-08T11:30 | 120'],
  ['Dinner 7:30-9:30', 'Dinner | 2026-03-04T19:30 | 120'],

  // An evening says which half of the day only where the text doesn't.
  ['Night shift tonight 7pm-7:30am', 'Night shift | 2026-03-04T19:00 | 750'],
  ['Night shift tonight 7-7:30am', 'Night shift | 2026-03-04T19:00 | 750'],
  ['Night shift tonight 18:00-7:00', 'Night shift | 2026-03-04T18:00 | 780'],
  ['Party sunday evening 3-6pm', 'Party | 2026-03-08T15:00 | 180'],
  ['Party sunday evening 15:00-18:00', 'Party | 2026-03-08T15:00 | 180'],
  ['Party friday night 11:30-1:30', 'Party | 2026-03-06T23:30 | 120'],
  ['Feed the baby tonight at 5am', 'Feed the baby | 2026-03-05T05:00'],
]

describeInZones(['America/New_York', 'Europe/Berlin'], () => {
  test.each(sentences)('"%s"', (text, expected) => {
    expect(summary(parse(text))).toBe(expected.replace('=', text))
  })

  test('the clock time holds on the day of a clock change', () => {
    for (const day of ['2026-03-07', '2026-03-28']) {
      expect(summary(parse('Run tomorrow 7am', '10:00', day))).toMatch(/T07:00$/)
    }
  })
})

test.each([
  ['Train tomorrow 7:00', 'Train | 2026-03-05T07:00'],
  ['Call mum tomorrow at 7', 'Call mum | 2026-03-05T19:00'],
  ['Call mum tonight 8:30', 'Call mum | 2026-03-04T20:30'],
  ['Call mum friday afternoon 3:00', 'Call mum | 2026-03-06T15:00'],
  ['Lunch tomorrow 12:30-1:30', 'Lunch | 2026-03-05T12:30 | 60'],
  ['Work friday 9:00-5:30', 'Work | 2026-03-06T09:00 | 510'],
  ['Night shift 18:00-7:00', 'Night shift | 2026-03-04T18:00 | 780'],
])('on the 24-hour clock, "%s" has the time that this clock shows', (text, expected) => {
  applyCalendarPrefs({ timeFormat: '24' })
  expect(summary(parse(text))).toBe(expected)
})

test.each([
  ['Call mum at 3', '16:00', wednesday, 'Call mum | 2026-03-05T15:00'],
  ['Pay rent march 5', '10:00', '2026-03-05', 'Pay rent | 2026-03-05'],
  ['Pay rent march 5', '10:00', '2026-03-10', 'Pay rent | 2027-03-05'],
  ['Standup every weekday 9am', '10:00', '2026-03-07', 'Standup | 2026-03-09T09:00 | weekdays'],
  ['Standup every weekday', '10:00', '2026-03-08', 'Standup | 2026-03-09 | weekdays'],
  ['Buy milk tonight', '21:00', wednesday, 'Buy milk | 2026-03-04'],
  ['Buy milk this morning', '12:00', wednesday, 'Buy milk | 2026-03-04'],
  ['Call mum tonight at 8', '21:00', wednesday, 'Call mum | 2026-03-04T20:00'],
])('"%s", typed at %s on %s', (text, time, day, expected) => {
  expect(summary(parse(text, time, day))).toBe(expected)
})

test.each([
  ['Water plants every day at 9am', wednesday, 'Water plants every day | 2026-03-05T09:00'],
  ['Meditate every morning', wednesday, 'Meditate every morning | -'],
  ['Gym every wednesday 7am', wednesday, 'Gym every wednesday | 2026-03-11T07:00'],
  ['Gym every wednesday', wednesday, 'Gym every wednesday | 2026-03-04'],
  ['Standup every weekday 9am', '2026-03-06', 'Standup every weekday | 2026-03-09T09:00'],
])('"%s", typed on %s, keeps the words of a repetition where nothing repeats', (text, day, expected) => {
  expect(summary(parse(text, '10:00', day, false))).toBe(expected)
})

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
