import { addDays, startOfDay } from 'date-fns'
import { expect, onTestFinished, test, vi } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import { createTakeBacks } from '@/store/takeBack.ts'
import { testTask } from '@/tasks/testTask.ts'
import { setToastSink } from '@/ui/toasts/toastSink.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import type { CalendarVisit } from './calendarVisit.ts'
import { eventItem } from './days/itemsOfRows.ts'
import { expandOccurrences } from './days/recurrence.ts'
import { createOperations } from './calendarOperations.ts'
import { calendarService } from './calendarService.ts'
import { createCalendarStore } from './calendarStore.ts'
import type { WeekToPlan } from './planning/WeekPlanner.tsx'
import {
  openedForm,
  valuesOf,
  withEndTime,
  withRepeat,
  withStartTime,
  type ItemForm,
} from './editor/itemForm.ts'

const today = startOfDay(new Date())
const at = (offset: number, hours: number) => {
  const day = addDays(today, offset)
  day.setHours(hours)
  return day
}

async function openDesk(fields: Partial<CalendarVisit> = {}) {
  const database = await openPageDatabase()
  const showToast = vi.fn(() => '')
  setToastSink(showToast)
  const visit = {
    tasks: () => [],
    calendar: createCalendarStore(),
    takeBacks: createTakeBacks(),
    workStart: '09:00',
    workEnd: '18:00',
    updateTask: vi.fn(async () => true as const),
    showDay: vi.fn(),
    showTime: vi.fn(),
    openEditor: vi.fn(),
    showToast,
    ...fields,
  } as unknown as CalendarVisit
  return { database, visit, showToast, operations: createOperations(visit) }
}

type Desk = Awaited<ReturnType<typeof openDesk>>

test('planning a late task moves its deadline along; Undo brings all three fields back', async () => {
  const task = testTask({ due_at: at(-3, 12).toISOString(), planned_start: null, planned_minutes: null })
  const { visit, showToast, operations } = await openDesk({ tasks: () => [task] })
  await operations.dropOnCalendar({ type: 'task', id: task.id }, at(1, 14))
  expect(visit.updateTask).toHaveBeenLastCalledWith(task.id, {
    planned_start: at(1, 14).toISOString(),
    planned_minutes: expect.any(Number),
    due_at: new Date(at(1, 23).getTime() + 59 * 60_000).toISOString(),
  })
  const [, , options] = showToast.mock.lastCall as unknown as [
    string,
    string,
    { action: { onClick(): void } },
  ]
  options.action.onClick()
  expect(visit.updateTask).toHaveBeenLastCalledWith(task.id, {
    planned_start: null,
    planned_minutes: null,
    due_at: task.due_at,
  })
})

test('a day that has passed has no free time', async () => {
  const task = testTask({})
  const { visit, showToast, operations } = await openDesk({ tasks: () => [task] })
  await operations.dropOnCalendar({ type: 'task', id: task.id }, at(-2, 0), { fitInDay: true })
  expect(visit.updateTask).not.toHaveBeenCalled()
  expect(showToast).toHaveBeenCalledWith(expect.stringMatching(/^No free slot that day/), 'info')
})

/** The form of an event as it is opened from one of its days, and what the dialog hands over when it is saved. */
function openForm({ visit, operations }: Pick<Desk, 'visit' | 'operations'>, day = at(1, 0)) {
  const event = expandOccurrences(visit.calendar.rows().events, day, addDays(day, 1))[0]!
  const initial = { event, occurrence: event.start }
  return (change: (form: ItemForm) => ItemForm) =>
    operations.saveCalendarItem(valuesOf(change(openedForm(initial)))!, initial)
}
const titled = (title: string) => (form: ItemForm) => ({ ...form, title })

test('a change shows at once; one that fails is put back, and its form stays', async () => {
  const desk = await openDesk()
  const { database, visit, showToast } = desk
  const id = await calendarService.createEvent({ title: 'Piano', start_at: at(1, 10).toISOString() })
  await visit.calendar.reload()
  const save = openForm(desk)
  const repair = database.failWhen((sql) => sql.startsWith('UPDATE events'))
  const saving = save(titled('Cello'))
  expect(visit.calendar.rows().events).toMatchObject([{ title: 'Cello' }])
  expect(await saving).toBe(false)
  expect(visit.calendar.rows().events).toMatchObject([{ title: 'Piano' }])
  expect(showToast).toHaveBeenLastCalledWith(expect.stringMatching(/^Could not save/), 'error')

  repair()
  expect(await save(titled('Cello'))).toBe(true)
  expect(showToast).toHaveBeenLastCalledWith('Event updated', 'success', expect.anything())
  expect(await database.query('SELECT id, title FROM events')).toEqual([{ id, title: 'Cello' }])
})

test('a form writes what was changed in it, whatever another PC has done to the event meanwhile', async () => {
  const desk = await openDesk()
  const { database, visit, operations } = desk
  const [start_at, end_at] = [at(1, 10).toISOString(), at(1, 11).toISOString()]
  const id = await calendarService.createEvent({ title: 'Piano', start_at, end_at, place: 'Home' })
  await visit.calendar.reload()
  const stored = async () => (await database.query('SELECT title, place, start_at, end_at FROM events'))[0]
  const save = openForm(desk)

  const moved = { start_at: at(3, 15).toISOString(), end_at: at(3, 17).toISOString() }
  await calendarService.updateEvent(id, { ...moved, place: 'School' })
  expect(await save(titled('Cello'))).toBe(true)
  expect(await stored()).toEqual({ title: 'Cello', place: 'School', ...moved })

  await calendarService.updateEvent(id, { place: 'Hall' })
  await operations.takeBackLast()
  expect(await stored()).toEqual({ title: 'Piano', place: 'Hall', ...moved })

  // A day has no sense without its hours.
  await save((form) => withEndTime(form, '12:00'))
  expect(await stored()).toEqual({ title: 'Piano', place: 'Hall', start_at, end_at: at(1, 12).toISOString() })

  await calendarService.deleteEvent(id)
  expect(await save(titled('Violin'))).toBe(false)
})

test('a series keeps its first day when its time is changed from a later one', async () => {
  const desk = await openDesk()
  await calendarService.createEvent({ title: 'Run', start_at: at(-7, 8).toISOString(), repeat: 'daily' })
  await desk.visit.calendar.reload()
  await openForm(desk, at(2, 0))((form) => withStartTime(form, '07:00'))
  expect(await desk.database.query('SELECT start_at, end_at FROM events')).toEqual([
    { start_at: at(-7, 7).toISOString(), end_at: at(-7, 8).toISOString() },
  ])
})

test('a rest day is removed with Undo', async () => {
  const { database, visit, showToast, operations } = await openDesk()
  await operations.toggleRestDay(at(1, 0), [])
  const [block] = visit.calendar.rows().rest
  expect(dayKey(new Date(block!.start_at))).toBe(dayKey(at(1, 0)))
  await operations.toggleRestDay(at(1, 0), [block!.id])
  expect(await database.query('SELECT id FROM rest_blocks')).toEqual([])
  const [, , options] = showToast.mock.lastCall as unknown as [
    string,
    string,
    { action: { onClick(): void } },
  ]
  options.action.onClick()
  await vi.waitFor(async () => expect(await database.query('SELECT id FROM rest_blocks')).toHaveLength(1))
})

test('skipped days come back one by one, in any order', async () => {
  const { database, visit, showToast, operations } = await openDesk()
  await calendarService.createEvent({ title: 'Run', start_at: at(0, 8).toISOString(), repeat: 'daily' })
  await visit.calendar.reload()
  const event = visit.calendar.rows().events[0]!
  const [first, second] = [dayKey(at(1, 0)), dayKey(at(2, 0))]
  await Promise.all([
    operations.skipOccurrenceWithUndo(event, first),
    operations.skipOccurrenceWithUndo(event, second),
  ])
  const undos = showToast.mock.calls.map(
    (call) => (call as unknown as [string, string, { action: { onClick(): void } }])[2].action.onClick,
  )
  const exdates = async () => (await database.query<{ exdates: string }>('SELECT exdates FROM events'))[0]
  undos[0]!()
  await vi.waitFor(async () => expect(await exdates()).toEqual({ exdates: second }))
  undos[1]!()
  await vi.waitFor(async () => expect(await exdates()).toEqual({ exdates: null }))
})

test('rest blocks that cannot all be removed all stay', async () => {
  const { database, visit, operations } = await openDesk()
  for (let count = 0; count < 2; count++) await operations.toggleRestDay(at(1, 0), [])
  const ids = visit.calendar.rows().rest.map(({ id }) => id)
  let deletions = 0
  database.failWhen((sql) => sql.startsWith('DELETE FROM rest_blocks') && ++deletions === 2)
  expect(await operations.toggleRestDay(at(1, 0), ids)).toBe(false)
  expect(await database.query('SELECT id FROM rest_blocks')).toHaveLength(2)
})

test('what was just added can be moved before it is on disk', async () => {
  const { database, visit, operations } = await openDesk()
  const adding = operations.quickAddCalendar('Call mom tomorrow 7:30pm', 'event')
  const [event] = visit.calendar.rows().events
  const item = eventItem({
    ...event!,
    start: at(1, 19),
    end: at(1, 20),
    allDay: false,
    occKey: '',
    recurring: false,
  })
  await Promise.all([adding, operations.moveCalendarItem(item, at(1, 10))])
  expect(await database.query('SELECT start_at FROM events')).toEqual([{ start_at: at(1, 10).toISOString() }])
})

test('Ctrl+Z takes back the edit, then the drag before it; a move that failed is no step', async () => {
  const desk = await openDesk()
  const { database, visit, operations } = desk
  await operations.quickAddCalendar('Piano tomorrow 10am', 'event')
  const item = () => {
    const event = visit.calendar.rows().events[0]!
    const [start, end] = [new Date(event.start_at), new Date(event.end_at!)]
    return eventItem({ ...event, start, end, allDay: false, occKey: '', recurring: false })
  }
  const shown = () =>
    visit.calendar.rows().events.map(({ title, start_at }) => [title, new Date(start_at).getHours()])
  await operations.moveCalendarItem(item(), at(1, 12))
  await openForm(desk)((form) => withStartTime(titled('Cello')(form), '15:00'))
  const repair = database.failWhen((sql) => sql.startsWith('UPDATE events'))
  expect(await operations.moveCalendarItem(item(), at(1, 8))).toBe(false)
  repair()
  expect(shown()).toEqual([['Cello', 15]])
  await operations.takeBackLast()
  expect(shown()).toEqual([['Piano', 12]])
  await operations.takeBackLast()
  expect(shown()).toEqual([['Piano', 10]])
  expect(await operations.takeBackLast()).toBe(false)
})

test('a series that becomes a single event is still there', async () => {
  const desk = await openDesk()
  const { visit, operations } = desk
  await calendarService.createEvent({ title: 'Run', start_at: at(0, 8).toISOString(), repeat: 'daily' })
  await visit.calendar.reload()
  const occurrence = () => expandOccurrences(visit.calendar.rows().events, at(0, 0), at(1, 0))[0]!
  const save = openForm(desk, today)
  await operations.skipOccurrenceWithUndo(occurrence(), dayKey(today))
  await save((form) => withRepeat(form, ''))
  expect(occurrence()).toMatchObject({ title: 'Run', exdates: null, repeat_until: null })
})

test('a task typed in one line is told as it was planned: for half an hour, once', async () => {
  const addTask = vi.fn(async () => testTask({}))
  const { showToast, operations } = await openDesk({ addTask })
  await operations.quickAddCalendar('Stretch every day at 9', 'task')
  expect(addTask).toHaveBeenCalledWith(expect.objectContaining({ planned_minutes: 30 }))
  expect(addTask).toHaveBeenCalledWith(expect.objectContaining({ title: 'Stretch every day' }))
  expect(showToast).toHaveBeenCalledWith(expect.stringMatching(/9am – 9:30am$/), 'success')
})

test('the first day on which a series is shown offers no "following"; its only day takes the whole row along', async () => {
  const confirm = vi.fn(async () => false)
  const { database, visit, operations } = await openDesk({ confirm })
  const saturday = new Date(2026, 2, 7, 9)
  const monday = new Date(2026, 2, 9, 9)
  await calendarService.createEvent({
    title: 'Standup',
    start_at: saturday.toISOString(),
    repeat: 'weekdays',
  })
  await visit.calendar.reload()
  const shownOn = (day: Date) => expandOccurrences(visit.calendar.rows().events, day, addDays(day, 1))[0]!
  const offered = async (day: Date) => {
    await operations.deleteEventWithRepeatChoice(shownOn(day), day)
    const [{ alternatives }] = confirm.mock.lastCall as unknown as [
      { readonly alternatives: readonly (false | { readonly label: string })[] },
    ]
    return alternatives.flatMap((choice) => (choice ? [choice.label] : []))
  }
  expect(await offered(monday)).toEqual(['This event'])
  expect(await offered(addDays(monday, 1))).toEqual(['This event', 'This and following'])

  await calendarService.endSeriesBefore(shownOn(monday), dayKey(addDays(monday, 1)))
  await visit.calendar.reload()
  await operations.deleteEventWithRepeatChoice(shownOn(monday), monday)
  expect(await database.query('SELECT id FROM events')).toEqual([])
})

test('the week that is planned on its eve is the coming one', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 8, 10) })
  onTestFinished(() => void vi.useRealTimers())
  const openPlanner = vi.fn()
  const setPlannedWeek = vi.fn()
  const task = testTask({ title: 'Write the offer', estimated_minutes: 60 })
  const { database, operations } = await openDesk({
    tasks: () => [task],
    goals: () => ({ goals: [], milestones: [], steps: [], activity: [] }),
    openPlanner,
    setPlannedWeek,
  })
  await database.query(
    `INSERT INTO task_completions (id, task_id, title, completed_at) VALUES ('c', 't', 'Friday work', ?)`,
    [new Date(2026, 2, 6, 12).toISOString()],
  )
  await operations.openWeekPlanner()
  const [{ isComingWeek, lookBack, candidates }] = openPlanner.mock.lastCall as [WeekToPlan]
  expect({ isComingWeek, ...lookBack }).toMatchObject({ isComingWeek: true, tasksDone: 1 })

  const placements = operations.placeAll(candidates)
  expect(placements.map(({ slot }) => slot?.start)).toEqual([new Date(2026, 2, 9, 9)])
  await operations.applyWeekPlan(placements)
  expect(setPlannedWeek).toHaveBeenCalledWith('2026-03-09')
})
