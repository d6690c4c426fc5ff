import { expect, test } from 'vitest'
import type { DiaryEntryView } from '../diaryEntry.ts'
import { moodFor, promptBehind, promptOfDay } from '../diaryWords.ts'
import {
  betterDays,
  daysWrittenThisMonth,
  moodByDay,
  moodLastDays,
  onThisDay,
  soundsDistressed,
  weekCompare,
  yearInPixels,
} from './insights.ts'

const entry = (entry_date: string, mood_score: number | null = null, more: Partial<DiaryEntryView> = {}) =>
  ({ entry_date, mood_score, tags: [], locked: false, ...more }) as unknown as DiaryEntryView

test('a day has the mean of its moods', () => {
  const entries = [entry('2024-02-05', 2), entry('2024-02-05', 5), entry('2024-02-06')]
  expect(moodFor(moodByDay(entries).get('2024-02-05'))?.label).toBe('Good')
  const february = yearInPixels(entries, 2024)[1]!
  expect(february.days.filter(({ key }) => key !== null)).toHaveLength(29)
  expect(february.days[5]).toEqual({ key: '2024-02-06', mood: null, written: true })
  expect(daysWrittenThisMonth(entries, new Date(2024, 1, 20))).toBe(2)
  expect([4.5, 1.49, 0, null, 2.5].map((score) => moodFor(score)?.label)).toEqual([
    'Great',
    'Awful',
    undefined,
    undefined,
    'Okay',
  ])
})

test('the last days end today, and weeks do not share a day', () => {
  const now = new Date(2024, 2, 14, 23)
  const points = moodLastDays([], 30, now)
  expect([points[0]!.key, points.at(-1)!.key]).toEqual(['2024-02-14', '2024-03-14'])
  const entries = [
    entry('2024-03-14', 5),
    entry('2024-03-08', 3),
    entry('2024-03-07', 1),
    entry('2024-02-29', 5),
  ]
  expect(weekCompare(entries, now)).toEqual({ now: 4, before: 1 })
})

test('better days need enough days on both sides', () => {
  const days = (count: number) =>
    Array.from({ length: count }, (_, n) =>
      entry(`2024-01-${10 + n}`, n < 4 ? 4 : 3.5, { tags: n < 4 ? ['walk', 'all'] : ['all'] }),
    )
  expect(betterDays(days(7))).toEqual([])
  expect(betterDays(days(10))).toEqual([{ label: 'walk', diff: 0.5, days: 4 }])
  const busy = Object.fromEntries(
    days(4).map((day) => [day.entry_date, { focus: 120, tasks: 3, habits: 0 }] as const),
  )
  expect(betterDays(days(10), busy).map(({ label }) => label)).toEqual([
    'walk',
    '2h+ of focus',
    'finishing 3+ tasks',
  ])
})

test('memories of a day that the earlier month lacks come from its last day', () => {
  const entries = [entry('2024-02-29'), entry('2023-03-31'), entry('2023-03-31', null, { locked: true })]
  expect(onThisDay(entries, new Date(2024, 2, 31)).map((memory) => [memory.when, memory.entry_date])).toEqual(
    [
      ['A year ago', '2023-03-31'],
      ['A month ago', '2024-02-29'],
    ],
  )
})

test.each([
  ['I WANT TO DIE', true],
  ['I want to die of shame', false],
  ['i want to die for him, I want to die', true],
  ["I can't go on like this", true],
  ['cant go on anymore.', true],
  ['two suicides in the news', false],
  ['want to  die', false],
  ['selfharm', true],
  ['', false],
])('distress in "%s": %s', (text, expected) => expect(soundsDistressed(text)).toBe(expected))

test('forty presses show every question of a day once, from whichever one stands there', () => {
  const asked = [promptOfDay('2026-03-05', 3)]
  while (asked.length < 40) asked.push(promptBehind('2026-03-05', asked.at(-1)!))
  expect(new Set(asked).size).toBe(40)
  expect(promptBehind('2026-03-05', promptOfDay('2026-03-05', 39))).toBe(promptOfDay('2026-03-05'))
  expect(promptOfDay('2026-03-06', 0)).not.toBe(promptOfDay('2026-03-05', 0))
})
