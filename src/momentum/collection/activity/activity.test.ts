import { expect, it } from 'vitest'
import type { LedgerSource, RewardLedgerEntry } from '@/rewards/ledger/ledgerEntry.ts'
import { activityDayLabel, activityDays, withSign } from './activityDays.ts'
import { activityRowText } from './activityRowText.ts'

const row = (id: string, day: string, time: string, coins = 0, xp = 0): RewardLedgerEntry => ({
  id,
  seq: 1,
  day,
  source: 'task',
  source_id: id,
  coins,
  xp,
  note: null,
  meta: null,
  created_at: `${day}T${time}Z`,
  prev_hash: null,
  hash: null,
  device_id: null,
})

it('groups the ledger by day, newest first, and keeps what was written at once in its order', () => {
  const days = activityDays([
    row('early', '2026-03-10', '08:00:00', 4, 10),
    row('task', '2026-03-11', '09:00:00', 4, 10),
    row('lucky', '2026-03-11', '09:00:00', 3),
    row('undone', '2026-03-11', '10:00:00', -7, -10),
  ])
  expect(days.map(({ day, rows }) => [day, ...rows.map(({ id }) => id)])).toEqual([
    ['2026-03-11', 'undone', 'task', 'lucky'],
    ['2026-03-10', 'early'],
  ])
  expect(days.map(({ coins, xp }) => `${withSign(coins)} ${withSign(xp)}`)).toEqual(['0 0', '+4 +10'])
})

it('names today, yesterday and other days', () => {
  const now = new Date(2026, 2, 11, 0, 5)
  expect(['2026-03-11', '2026-03-10', '2026-03-09'].map((day) => activityDayLabel(day, now))).toEqual([
    'Today',
    'Yesterday',
    'Monday, Mar 9',
  ])
})

it.each<[LedgerSource, string | null, unknown, string, string?]>([
  [
    'task',
    'Half reward after 6 tasks',
    { title: 'Call Ada' },
    'Finished "Call Ada"',
    'Half reward after 6 tasks',
  ],
  ['task', '', null, 'Finished a task'],
  ['lucky', null, { title: 'Call Ada' }, 'Lucky find on "Call Ada"'],
  ['focus', null, { minutes: 25 }, 'Focused for 25 minutes'],
  ['focus', null, {}, 'Focused for a while'],
  ['habit', null, { kind: 'more' }, 'Did more on a habit'],
  ['habit', null, 'broken', 'Checked in a habit'],
  ['quest', 'Finish 3 tasks. Daily limit reached', {}, 'Quest: Finish 3 tasks'],
  ['reverse', null, {}, 'Undone: a check-in'],
  ['restore', null, { title: 'Call Ada' }, 'Done again: "Call Ada"'],
  ['cap', 'Over the daily limit', {}, 'Over the daily limit'],
])('tells what a %s row was for', (source, note, meta, text, second) => {
  const told = activityRowText({ source, note, meta: meta === 'broken' ? '{' : JSON.stringify(meta) })
  expect([told.text, told.note]).toEqual([text, second])
})
