import { expect, test } from 'vitest'
import type { Habit } from '../habit.ts'
import { habitLibrary } from '../library/habitLibrary.ts'
import {
  canSaveDraft,
  changedSince,
  cueSuggestions,
  draftFromHabit,
  emptyHabitDraft,
  formatCueTime,
  habitFieldsOf,
  inviteHabitDraft,
  isStepValid,
  libraryHabitDraft,
  timeOfDayForTime,
  type HabitDraft,
  type HabitInvite,
} from './habitDraft.ts'

const draft = (fields: Partial<HabitDraft>): HabitDraft => ({ ...emptyHabitDraft, title: 'Read', ...fields })

test.each([
  ['00:15', '12:15 AM', 'morning'],
  ['07:00', '7:00 AM', 'morning'],
  ['12:30', '12:30 PM', 'afternoon'],
  ['17:00', '5:00 PM', 'evening'],
  ['', '12:00 AM', 'morning'],
  ['noon', 'noon', 'anytime'],
])('the time "%s" reads "%s" and lies in the %s', (time, words, part) => {
  expect([formatCueTime(time), timeOfDayForTime(time)]).toEqual([words, part])
})

test.each([
  ['an empty two-minute version is the title', {}, { tiny_version: 'Read', identity: null, goal_id: null }],
  [
    'chosen days',
    { scheduleType: 'weekdays', days: new Set([4, 2]) },
    { schedule_days: '2,4', weekly_target: null },
  ],
  ['times a week', { scheduleType: 'weekly', target: 5 }, { schedule_days: null, weekly_target: 5 }],
  ['a new time', { cueType: 'time', time: '07:30' }, { cue_type: 'time', cue: '7:30 AM' }],
  ['a kept time', { cueType: 'time', timeLabel: '6:10 AM' }, { cue: '6:10 AM' }],
] as const)('saved: %s', (_, fields, saved) => {
  expect(habitFieldsOf(draft(fields), 'good')).toMatchObject(saved)
})

test('a replacement keeps its urge; on the good path an urge is no cue type', () => {
  const urge = draft({ cueType: 'urge', cue: ' Scroll in bed ' })
  expect(habitFieldsOf(urge, 'bad')).toMatchObject({
    cue_type: 'urge',
    cue: 'Scroll in bed',
    is_replacement: 1,
  })
  expect(habitFieldsOf(urge, 'good')).toMatchObject({ cue_type: 'after', is_replacement: 0 })
  expect([
    canSaveDraft(draft({}), 'bad'),
    canSaveDraft(draft({}), 'good'),
    canSaveDraft(urge, 'bad'),
  ]).toEqual([false, true, true])
})

test.each([
  ['6:10 PM', '18:10', '6:10 PM'],
  // Words of another version.
  ['Before the news', '', 'Before the news'],
  [null, '07:00', '7:00 AM'],
])('a habit at %s opens with the time "%s", and keeps its own', (cue, time, saved) => {
  const opened = draftFromHabit({ title: 'Read', cue_type: 'time', cue } as Habit)
  expect([opened.time, habitFieldsOf(opened, 'good').cue]).toEqual([time, saved])
})

test('a habit that is edited and saved unchanged stays as it was', () => {
  const fields = habitFieldsOf(draft({ cueType: 'time', time: '07:30', scheduleType: 'weekly' }), 'good')
  expect(habitFieldsOf(draftFromHabit(fields as Habit), 'good')).toEqual(fields)
})

test('what a friend has sent is checked before it becomes a habit', () => {
  const invite = (data: unknown) => ({ title: 'Run', data }) as HabitInvite
  expect(
    inviteHabitDraft(invite({ scheduleType: 'weekly', weeklyTarget: 5, emoji: '🏃', color: 'green' })),
  ).toMatchObject({ tiny: 'Run', scheduleType: 'weekly', target: 5, emoji: '🏃', color: 'green' })
  const odd = {
    scheduleType: 'weekdays',
    scheduleDays: '1,9,x,3',
    weeklyTarget: 99,
    emoji: '<b>',
    color: 'url(x)',
  }
  expect(inviteHabitDraft(invite(odd))).toMatchObject({
    days: new Set([1, 3]),
    target: 7,
    emoji: '🌱',
    color: 'teal',
  })
})

test.each<[string, Partial<HabitDraft>, object]>([
  ['nothing', {}, {}],
  ['a name', { title: 'Read more' }, { title: 'Read more' }],
  [
    'a day more',
    { days: new Set([1, 3, 5]) },
    { schedule_type: 'weekdays', schedule_days: '1,3,5', weekly_target: null },
  ],
])('of an edited habit only what was changed is saved: %s', (_name, change, saved) => {
  const habit = {
    ...habitFieldsOf(draft({ scheduleType: 'weekdays', days: new Set([1, 3]), cue: 'eat' }), 'good'),
  }
  const edited = { ...draftFromHabit(habit as Habit), ...change }
  expect(changedSince(habit, habitFieldsOf(edited, 'good'))).toEqual(saved)
})

test('the library fills the first steps, and own habits come first among the cues', () => {
  const read = libraryHabitDraft(habitLibrary[0]!)
  expect(read).toMatchObject({ cue: 'get into bed', cueType: 'after', timeOfDay: 'evening' })
  expect((['Identity', 'Habit', 'Cue'] as const).every((step) => isStepValid(step, read))).toBe(true)
  const own = { id: 'a', status: 'active', title: 'Tea', tiny_version: ' Boil water ' } as const
  expect(
    cueSuggestions([own, { ...own, id: 'b' }, { ...own, id: 'c', status: 'paused' }]).slice(0, 2),
  ).toEqual(['boil water', 'wake up'])
  expect(cueSuggestions([own], 'a')[0]).toBe('wake up')
})
