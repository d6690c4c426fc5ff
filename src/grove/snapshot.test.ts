import { expect, test } from 'vitest'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { buildSnapshot, groveSnapshot } from './snapshotService.ts'

const all = {
  showUpWeek: true,
  shelf: true,
  since: true,
  focusWeekMinutes: true,
  level: true,
  identity: true,
  habitsWeek: true,
}
const none = { focus: 0, tasks: 0, habits: 0, diary: 0, steps: 0 }

test('the week runs from Monday to Sunday, and a day with only the diary is not in it', () => {
  const byDay = new Map([
    ['2026-03-08', { ...none, tasks: 3 }],
    ['2026-03-09', { ...none, diary: 2 }],
    ['2026-03-10', { ...none, focus: 25.4, habits: 2 }],
    ['2026-03-15', { ...none, steps: 1 }],
  ])
  const facts = { visibility: all, byDay, firstDay: '2026-01-05', identity: ['x'.repeat(50)] }
  expect(buildSnapshot({ ...facts, now: new Date(2026, 2, 15, 23) })).toEqual({
    showUpWeek: [false, true, false, false, false, false, true],
    shelf: [],
    since: '2026-01',
    focusWeekMinutes: 25,
    level: 1,
    identity: ['x'.repeat(40)],
    habitsWeek: 2,
  })
  const groveSince = '2026-03-04T10:00:00.000Z'
  expect(buildSnapshot({ ...facts, groveSince })).toMatchObject({ since: '2026-03' })
  expect(buildSnapshot({ visibility: { since: true } })).toEqual({})
})

test('what is not ticked is not even read', async () => {
  const { statements } = await openPageDatabase()
  const before = statements.length
  expect(await groveSnapshot.build({ visibility: { level: false } })).toEqual({})
  expect(statements).toHaveLength(before)
  expect(Object.keys(await groveSnapshot.build({ visibility: all }))).toContain('level')
})

test('no badge on the shelf tells that somebody keeps a diary', async () => {
  const { store } = await openPageDatabase()
  const earned = ['first-note', 'explorer-all', 'explorer-6', 'diary-first', 'writer', 'diary-30', 'closer']
  for (const [day, id] of earned.entries())
    store._insertRow('reward_badges', { badge_id: id, unlocked_at: `2026-01-0${day + 1}` })
  expect(await groveSnapshot.build({ visibility: { shelf: true } })).toEqual({
    shelf: ['closer', 'explorer-6', 'first-note'],
  })
})
