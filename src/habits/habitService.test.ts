import { expect, test } from 'vitest'
import { atMinutes, dayKey } from '@/dates/dates.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import type { HabitPatch } from './habit.ts'
import { isFilledIn } from './habitInsights.ts'
import { createHabitReader, habitService } from './habitService.ts'

const daysAgo = (days: number, minutes = 720) => {
  const now = new Date()
  return atMinutes(new Date(now.getFullYear(), now.getMonth(), now.getDate() - days), minutes)
}
const only = async () => (await habitService.getAll())[0]!
const kindsByDay = async () => (await only()).logs.map((log) => [log.day, log.kind]).sort()

test('a new habit is active; an update writes the known columns only', async () => {
  await openPageDatabase()
  const id = await habitService.create({ title: 'Read', emoji: null, weekly_target: 3 })
  await habitService.update(id, {
    title: 'Read more',
    max_streak: 9,
    id: 'x',
    'title = 1 --': 2,
  } as HabitPatch)
  expect(await only()).toMatchObject({
    id,
    title: 'Read more',
    status: 'active',
    weekly_target: 3,
    max_streak: 9,
  })
})

test('a habit without a status reads as active', async () => {
  const database = await openPageDatabase()
  await database.query("INSERT INTO habits (id, title) VALUES ('a', 'Old')")
  expect(await only()).toMatchObject({ status: 'active', logs: [] })
})

test('a day holds one log, also when older rows know their day only by its time', async () => {
  const database = await openPageDatabase()
  const id = await habitService.create({ title: 'Read' })
  const yesterday = daysAgo(1, 30)
  await database.query("INSERT INTO habit_logs (id, habit_id, completed_at) VALUES ('old', ?, ?)", [
    id,
    yesterday.toISOString(),
  ])
  expect(await kindsByDay()).toEqual([[dayKey(yesterday), 'done']])
  await habitService.setLog(id, yesterday, 'more')
  const [log, ...others] = (await only()).logs
  expect(others).toEqual([])
  expect(log).toEqual({ kind: 'more', day: dayKey(yesterday) })
  await habitService.setLog(id, new Date(), 'done')
  const [filledIn, ...made] = await habitService.getCheckIns(id)
  expect(filledIn).toMatchObject({ completed_at: daysAgo(1).toISOString() })
  expect([filledIn!, ...made].map(isFilledIn)).toEqual([true, false])
  for (const day of [new Date(), yesterday]) await habitService.setLog(id, day)
  expect((await only()).logs).toEqual([])
})

test('a double click checks in and takes it back; a rest day becomes a check-in', async () => {
  await openPageDatabase()
  const id = await habitService.create({ title: 'Read' })
  const now = new Date()
  await Promise.all([habitService.toggleLog(id, now), habitService.toggleLog(id, now)])
  expect(await kindsByDay()).toEqual([])
  await habitService.setLog(id, now, 'skip')
  await habitService.toggleLog(id, now)
  expect(await kindsByDay()).toEqual([[dayKey(now), 'done']])
})

test('a failed change keeps the log that was there', async () => {
  const database = await openPageDatabase()
  const id = await habitService.create({ title: 'Read' })
  await habitService.setLog(id, new Date(), 'done')
  const repair = database.failWhen((sql) => sql.startsWith('INSERT INTO habit_logs'))
  await expect(habitService.setLog(id, new Date(), 'more')).rejects.toThrow('disk')
  repair()
  expect((await only()).logs.map((log) => log.kind)).toEqual(['done'])
  await habitService.setLog(id, new Date(), 'more')
  expect((await only()).logs.map((log) => log.kind)).toEqual(['more'])
})

test('resuming rests the days of the pause that have no log, and never today', async () => {
  await openPageDatabase()
  const id = await habitService.create({ title: 'Read' })
  await habitService.setLog(id, daysAgo(2), 'done')
  await habitService.update(id, { status: 'paused', paused_at: daysAgo(3, 23 * 60).toISOString() })
  const paused = await only()
  await habitService.resume(paused)
  await habitService.resume(paused)
  expect(await kindsByDay()).toEqual([
    [dayKey(daysAgo(3)), 'skip'],
    [dayKey(daysAgo(2)), 'done'],
    [dayKey(daysAgo(1)), 'skip'],
  ])
  expect(await only()).toMatchObject({ status: 'active', paused_at: null })
})

test('when deleting a habit fails half way its logs come back', async () => {
  const database = await openPageDatabase()
  const id = await habitService.create({ title: 'Read' })
  await habitService.setLog(id, new Date(), 'done')
  const before = await only()
  const repair = database.failWhen((sql) => sql.startsWith('DELETE FROM habits'))
  await expect(habitService.delete(id)).rejects.toThrow('disk')
  expect(await only()).toEqual(before)
  repair()
  await habitService.delete(id)
  expect(await database.query('SELECT id FROM habit_logs UNION SELECT id FROM habits')).toEqual([])
})

test('a check-in that is on its way goes with its deleted habit', async () => {
  const database = await openPageDatabase()
  const id = await habitService.create({ title: 'Read' })
  await Promise.all([habitService.toggleLog(id, new Date()), habitService.delete(id)])
  expect(await database.query('SELECT * FROM habit_logs')).toEqual([])
})

test('a second reading answers the same objects for habits that have not changed', async () => {
  await openPageDatabase()
  const read = createHabitReader()
  const [a, b] = [await habitService.create({ title: 'A' }), await habitService.create({ title: 'B' })]
  for (const id of [a, b]) await habitService.setLog(id, daysAgo(1), 'done')
  const first = await read()
  const changes = [
    () => habitService.setLog(a, new Date(), 'done'),
    () => habitService.setLog(a, new Date(), 'more'),
    () => habitService.setLog(a, daysAgo(1)),
    () => habitService.update(a, { title: 'Other' }),
  ]
  for (const change of changes) {
    await change()
    const [newA, sameB] = await read()
    expect([newA, sameB === first[1]]).toEqual([(await habitService.getAll())[0], true])
  }
})
