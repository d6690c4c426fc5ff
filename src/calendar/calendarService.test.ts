import { expect, test } from 'vitest'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { calendarService, type EventFields } from './calendarService.ts'

const start_at = '2026-03-05T09:00:00.000Z'
const onlyEvent = async () => (await calendarService.getEvents())[0]!

test('an event given only a title and a start has every other value of a new event', async () => {
  await openPageDatabase()
  const id = await calendarService.createEvent({ title: 'Dentist', start_at })
  expect(await onlyEvent()).toMatchObject({
    id,
    title: 'Dentist',
    start_at,
    end_at: null,
    all_day: 0,
    place: null,
    color: 'violet',
    repeat: null,
    exdates: null,
    repeat_until: null,
    notes: null,
  })
})

test('an update writes the columns of an event only, and none when there is none', async () => {
  const database = await openPageDatabase()
  const id = await calendarService.createEvent({ title: 'Dentist', start_at, place: 'Here' })
  const fields = { title: 'Doctor', all_day: true, place: null, id: 'other' }
  await calendarService.updateEvent(id, fields)
  expect(await onlyEvent()).toMatchObject({ id, title: 'Doctor', all_day: 1, place: null })
  const before = database.statements.length
  await calendarService.updateEvent(id, { id: 'other' } as EventFields)
  expect(database.statements).toHaveLength(before)
})

test.each([
  ['2026-03-01', '2026-02-28'],
  ['2026-01-01', '2025-12-31'],
])('a series that ends before %s has its last day on %s', async (day, last) => {
  await openPageDatabase()
  const id = await calendarService.createEvent({ title: 'Gym', start_at, repeat: 'daily' })
  expect(await calendarService.endSeriesBefore({ id }, day)).toBe(last)
  expect((await onlyEvent()).repeat_until).toBe(last)
})

test('two days skipped from one old copy of the event are both kept', async () => {
  await openPageDatabase()
  await calendarService.createEvent({ title: 'Gym', start_at, repeat: 'daily' })
  const copy = await onlyEvent()
  for (const day of ['2026-05-04', '2026-05-11', '2026-05-04'])
    await calendarService.skipOccurrence(copy, day)
  expect((await onlyEvent()).exdates).toBe('2026-05-04,2026-05-11')
})

test('deleted events and rest blocks come back as they were', async () => {
  await openPageDatabase()
  const id = await calendarService.createEvent({ title: 'Gym', start_at })
  await calendarService.addRest({ start_at, end_at: start_at })
  await calendarService.addRest({ start_at, end_at: start_at, all_day: true, label: 'Holiday' })
  const rest = await calendarService.getRest()
  const events = await calendarService.getEvents()
  const captured = [
    ...(await calendarService.captureEvent(id)),
    ...(await calendarService.captureRest(rest.map((block) => block.id))),
  ]
  await calendarService.deleteEvent(id)
  for (const block of rest) await calendarService.deleteRest(block.id)
  expect(await calendarService.getRest()).toEqual([])
  await calendarService.restoreCaptured(captured)
  expect([await calendarService.getEvents(), await calendarService.getRest()]).toEqual([events, rest])
  expect(rest.map((block) => [block.label, block.all_day])).toEqual([
    ['Rest', 0],
    ['Holiday', 1],
  ])
})

test('focus sessions of a range, with the title of a task that still exists', async () => {
  const { query } = await openPageDatabase()
  await query(`INSERT INTO tasks (id, title, created_at) VALUES ('t', 'Write', '')`)
  await query(`INSERT INTO pomodoro_sessions (id, task_id, start_at, type) VALUES
    ('b', 'gone', '2026-03-05T10', 'focus'), ('a', 't', '2026-03-05T00', 'focus'),
    ('break', 't', '2026-03-05T10', 'break'), ('next', 't', '2026-03-06T00', 'focus')`)
  const sessions = await calendarService.getFocusSessions('2026-03-05T00', '2026-03-06T00')
  expect(sessions.map((session) => [session.id, session.task_title])).toEqual([
    ['a', 'Write'],
    ['b', null],
  ])
})
