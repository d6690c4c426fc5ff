/*
 * Runs the tasks store against a page database that is opened anew for each test, and compares
 * what the store shows with the rows that were written. `openTasks` connects the store to a list
 * that records cues, celebrations and errors, and to a clock that a test can move. Tests of Undo
 * put a mock in place of the toast sink and click the action that it was handed. Several tests
 * start changes without waiting for them, since the order in which they overlap is what is being
 * checked.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import { createTakeBacks } from '@/store/takeBack.ts'
import { setToastSink, type ShowToast } from '@/ui/toasts/toastSink.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { createTasksStore } from './createTasksStore.ts'
import type { Task } from './task.ts'
import { taskService } from './taskService.ts'

/**
 * The clock is an object so that a test can replace `now` later: the store reads it again at each
 * use. With null for the hours, completed tasks stay.
 */
async function openTasks({ autoDeleteHours = null as number | null, clock = { now: new Date() } } = {}) {
  const database = await openPageDatabase()
  const told: string[] = []
  const created = createTasksStore(() => clock.now)
  const { getState, subscribe } = created.value
  // The spread copies the operations, but also the state of this moment, which goes stale. Current
  // tasks have to be read through `getState()` or `task`.
  const store = { ...getState(), getState, subscribe }
  created.connect({
    autoDeleteHours,
    // Cues, celebrations and errors share one list, so a test can check their order as well as
    // their number.
    playCue: (name) => told.push(name),
    celebrateCategory: (name) => told.push(`${name} is clear`),
    showError: (message) => told.push(message),
  })
  await store.refreshTasks()
  return {
    database,
    store,
    told,
    clock,
    task: (id: string) => store.getState().tasks.find((entry) => entry.id === id),
  }
}

test('a change shows at once, and a write that fails is put back and told', async () => {
  const { database, store, told, task } = await openTasks()
  const { id } = await store.addTask({ title: 'Old', category: 'Work' })
  const heal = database.failWhen((sql) => sql.startsWith('UPDATE tasks'))
  const failed = store.updateTask(id, { title: 'New', status: 'completed' })
  // Checked before the promise is awaited: the new title has to show while the write is still
  // under way.
  expect(task(id)?.title).toBe('New')
  await expect(failed).rejects.toThrow('The disk is full')
  // The whole change is put back, its status included, and the list below holds only the error, so
  // nothing was celebrated.
  expect(task(id)).toMatchObject({ title: 'Old', status: 'pending' })
  expect(told).toEqual(['Could not save the task. Restart the app if this keeps happening.'])
  heal()
  await store.updateTask(id, { title: 'New' })
  // Reading again from the database proves that the title was written and not just shown.
  await store.refreshTasks()
  expect(task(id)?.title).toBe('New')
})

test('completing logs the task as it was, and reopening takes the line back', async () => {
  const { database, store, told } = await openTasks()
  const { id } = await store.addTask({ title: 'Old', category: 'Work', focus_date: dayKey() })
  const log = () => database.query('SELECT title, was_focus FROM task_completions')
  await store.updateTask(id, { title: 'New', status: 'completed' })
  // The line is made from the task before the new fields apply, hence "Old". The focus date of
  // today gives `was_focus` 1.
  expect(await log()).toEqual([{ title: 'Old', was_focus: 1 }])
  expect(store.getState().completions).toHaveLength(1)
  // No other open task is in "Work", so the category is celebrated, and that comes before the cue.
  expect(told).toEqual(['Work is clear', 'taskDone'])
  await store.toggleTaskStatus(id, 'completed')
  expect(await log()).toEqual([])
  expect(store.getState().completions).toEqual([])
})

test('a double click completes a task once', async () => {
  const { database, store, told, task } = await openTasks()
  const { id } = await store.addTask({ title: 'Task' })
  // The first call already shows the task as completed when the second starts. The second then
  // finds a finished row, so it adds neither a line nor a cue.
  await Promise.all([store.updateTaskStatus(id, 'completed'), store.updateTaskStatus(id, 'completed')])
  expect([(await database.query('SELECT * FROM task_completions')).length, told]).toEqual([1, ['taskDone']])
  // The second toggle still names "completed" while the list shows "pending", so it returns
  // without a change. Otherwise it would move the task on again.
  await Promise.all([store.toggleTaskStatus(id, 'completed'), store.toggleTaskStatus(id, 'completed')])
  expect(task(id)?.status).toBe('pending')
  expect(await database.query('SELECT * FROM task_completions')).toEqual([])
})

test('the last of several focus tasks has its own cue', async () => {
  const { store, told } = await openTasks()
  const tasks: Task[] = []
  for (const title of ['A', 'B', 'C']) tasks.push(await store.addTask({ title }))
  const ids = tasks.map((task) => task.id)
  await store.setTodayFocus(ids, true)
  // Each call judges by the list as it was when that call began. For A and B another focus task is
  // still open; for C the other two already show as completed, which gives the last cue.
  await Promise.all(ids.map((id) => store.updateTaskStatus(id, 'completed')))
  expect(told).toEqual(['taskDone', 'taskDone', 'focusAllDone'])
})

test('completed tasks go away after their time and leave their history', async () => {
  const { database, store, task, clock } = await openTasks({ autoDeleteHours: 1 })
  const { id } = await store.addTask({ title: 'Task' })
  await store.updateTaskStatus(id, 'completed')
  const finished = Date.now()
  // The limit is the clock less one hour, here one minute before `finished`, so the task is too
  // recent to go.
  clock.now = new Date(finished + 59 * 60_000)
  await store.refreshTasks()
  expect(task(id)).toBeDefined()
  // Now the limit lies one minute after `finished`, and the task has expired.
  clock.now = new Date(finished + 61 * 60_000)
  await store.refreshTasks()
  await store.refreshTasks()
  expect(task(id)).toBeUndefined()
  expect(await database.query('SELECT * FROM tasks')).toEqual([])
  expect(await database.query('SELECT * FROM task_completions')).toHaveLength(1)
})

test('a load that was under way does not bring back what a change replaced', async () => {
  const { store, task } = await openTasks()
  const { id } = await store.addTask({ title: 'Task' })
  await store.refreshTasks()
  // A Set keeps the order of first sightings, so its last entry is the newest title to appear. A
  // return of the old title would be caught by the second check.
  const seen = new Set<string | undefined>()
  store.subscribe(() => seen.add(task(id)?.title))
  // The load starts before both changes, so what it reads may be older than what they show.
  const load = store.refreshTasks()
  await Promise.all([store.updateTask(id, { title: 'One' }), store.updateTask(id, { title: 'Two' }), load])
  await store.refreshTasks()
  expect([...seen].at(-1)).toBe('Two')
  expect(seen).not.toContain('Task')
})

test('a reload without changes tells nobody', async () => {
  const { store } = await openTasks()
  await store.addTask({ title: 'Task' })
  // Settles the list on what the database returns before anyone listens, so that only the next
  // reload is measured.
  await store.refreshTasks()
  const listener = vi.fn()
  store.subscribe(listener)
  await store.refreshTasks()
  expect(listener).not.toHaveBeenCalled()
})

test('a failed load keeps the list and says why', async () => {
  const { database, store } = await openTasks()
  await store.addTask({ title: 'Task' })
  await store.refreshTasks()
  // Only the query for tasks fails, but the two reads are awaited together, so the whole load
  // counts as failed.
  const heal = database.failWhen((sql) => sql.startsWith('SELECT * FROM tasks'))
  await store.refreshTasks()
  expect(store.getState()).toMatchObject({
    tasks: [{ title: 'Task' }],
    loading: false,
    error: expect.any(Error),
  })
  heal()
  await store.refreshTasks()
  expect(store.getState().error).toBeNull()
})

test('a deleted task comes back with Undo', async () => {
  const { database, store, task } = await openTasks()
  const { id } = await store.addTask({ title: 'Task' })
  // The link is written straight to its table, to show that deletion and Undo carry along rows
  // that belong to the task.
  await database.query(
    `INSERT INTO note_links (id, note_id, target_type, target_id) VALUES ('l', 'n', 'task', ?)`,
    [id],
  )
  const showToast = vi.fn<ShowToast>(() => 'toast')
  setToastSink(showToast)
  // The sink is shared by the whole module, so it must be reset even when the test fails.
  onTestFinished(() => setToastSink(null))
  await store.deleteTaskWithUndo(id)
  expect(task(id)).toBeUndefined()
  showToast.mock.calls[0]?.[2]?.action?.onClick()
  // The click returns nothing to wait for, so the result is polled.
  await vi.waitFor(() => expect(task(id)?.title).toBe('Task'))
  expect(await database.query('SELECT * FROM note_links')).toHaveLength(1)
})

test('Undo of a deletion keeps a change that was still on its way', async () => {
  const { store, task } = await openTasks()
  const { id } = await store.addTask({ title: 'Old' })
  const showToast = vi.fn<ShowToast>(() => 'toast')
  setToastSink(showToast)
  onTestFinished(() => setToastSink(null))
  // Neither change is awaited, so the deletion begins while both may still be unwritten. What it
  // captures for Undo must include them.
  void store.updateTask(id, { title: 'New' })
  void store.updateTaskStatus(id, 'completed')
  await store.deleteTaskWithUndo(id)
  // Completing shows a toast of its own, so the one for the deletion is the last.
  showToast.mock.lastCall?.[2]?.action?.onClick()
  await vi.waitFor(() => expect(task(id)).toMatchObject({ title: 'New', status: 'completed' }))
})

test('whoever finishes a task can take it back to where it was, with its line in the history', async () => {
  const { database, store, task } = await openTasks()
  const showToast = vi.fn<ShowToast>(() => 'toast')
  setToastSink(showToast)
  onTestFinished(() => setToastSink(null))
  const [first, last] = [await store.addTask({ title: 'A' }), await store.addTask({ title: 'B' })]
  await store.setTodayFocus([first.id, last.id], true)
  // Gives the first task a status other than the default, so that Undo has to restore the earlier
  // status and not simply reopen it.
  await store.updateTaskStatus(first.id, 'progress')
  const takeBacks = createTakeBacks()
  for (const { id } of [first, last]) await store.updateTaskStatus(id, 'completed', takeBacks)
  // When A is done, B is the one focus task left; when B is done, none is.
  expect(showToast.mock.calls.map(([message]) => message)).toEqual([
    'Done: A. 1 to go.',
    "That's everything you picked for today.",
  ])
  showToast.mock.calls[0]?.[2]?.action?.onClick()
  await vi.waitFor(() => expect(task(first.id)?.status).toBe('progress'))
  // The line of A goes although that of B is newer: lines are matched by task.
  expect(await database.query('SELECT title FROM task_completions')).toEqual([{ title: 'B' }])
  // A has been taken back through its toast, so B is what remains to take back.
  await takeBacks.takeBackLast()
  expect(await database.query('SELECT title FROM task_completions')).toEqual([])
})

test('a tick is taken back with its line, also while its task has come back but is not shown yet', async () => {
  const { database, store, task } = await openTasks()
  const showToast = vi.fn<ShowToast>(() => 'toast')
  setToastSink(showToast)
  onTestFinished(() => setToastSink(null))
  const { id } = await store.addTask({ title: 'Task' })
  await store.updateTaskStatus(id, 'completed')
  const captured = await taskService.capture(id)
  await store.deleteTask(id)
  // Going through the service puts the row back without telling the store, which is why the list
  // below still lacks it. Undo then has to fetch the row from the database to find the line it
  // must remove.
  await taskService.restore(captured)
  expect(task(id)).toBeUndefined()
  showToast.mock.calls[0]?.[2]?.action?.onClick()
  await vi.waitFor(async () =>
    expect(await database.query('SELECT status FROM tasks')).toEqual([{ status: 'pending' }]),
  )
  expect(await database.query('SELECT * FROM task_completions')).toEqual([])
})

test('a completed task whose reopening failed is not logged a second time', async () => {
  const { database, store } = await openTasks()
  const { id } = await store.addTask({ title: 'Task' })
  await store.updateTaskStatus(id, 'completed')
  let failures = 1
  // The counter drops only on updates of tasks, so the first of them fails and later ones pass.
  database.failWhen((sql) => sql.startsWith('UPDATE tasks') && failures-- > 0)
  // The second call starts while the list shows "pending", but the failed write left the row
  // completed. The history follows the row, so no second line is added. The first promise rejects,
  // hence `allSettled`.
  await Promise.allSettled([store.updateTaskStatus(id, 'pending'), store.updateTaskStatus(id, 'completed')])
  expect(await database.query('SELECT * FROM task_completions')).toHaveLength(1)
})
