import { expect, test } from 'vitest'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import type { Task, TaskCompletion } from './task.ts'
import { taskService } from './taskService.ts'

test('a task given only its title has every other value of a new task', async () => {
  await openPageDatabase()
  const task = await taskService.create({ title: 'Water the plants' })
  expect(await taskService.getAll()).toEqual([
    expect.objectContaining({
      ...task,
      description: '',
      category: 'General',
      priority: 0,
      is_today_focus: 0,
      focus_date: null,
      status: 'pending',
      due_at: null,
      estimated_minutes: 0,
      planned_start: null,
      planned_minutes: null,
      updated_at: task.created_at,
    }),
  ])
})

test('an update writes the known columns only', async () => {
  await openPageDatabase()
  const { id, created_at } = await taskService.create({ title: 'Old' })
  const fields = { title: 'New', created_at: '1999', 'priority = 2, title': 'x' }
  await taskService.update(id, fields)
  expect(await taskService.getAll()).toEqual([
    expect.objectContaining({ title: 'New', priority: 0, created_at }),
  ])
  await expect(taskService.update(id, {})).rejects.toThrow('no column')
})

test.each([
  ['pending', 'progress'],
  ['progress', 'completed'],
  ['completed', 'pending'],
  ['constructor', 'pending'],
])('after "%s" comes "%s"', async (current, next) => {
  await openPageDatabase()
  const { id } = await taskService.create({ title: 'Task' })
  expect(await taskService.toggleStatus(id, current)).toBe(next)
  expect((await taskService.getAll())[0]?.status).toBe(next)
})

test('a deleted task comes back with its note links and without touching its subtasks', async () => {
  const database = await openPageDatabase()
  const { id } = await taskService.create({ title: 'Task', priority: 2 })
  await database.query(`INSERT INTO subtasks (id, task_id, title) VALUES ('s', ?, 'Part')`, [id])
  await database.query(
    `INSERT INTO note_links (id, note_id, target_type, target_id) VALUES ('l', 'n', 'task', ?), ('m', 'n', 'goal', ?)`,
    [id, id],
  )
  const rows = async () => [
    await database.query<Task>('SELECT * FROM tasks'),
    await database.query('SELECT * FROM subtasks'),
    await database.query('SELECT * FROM note_links ORDER BY id'),
  ]
  const before = await rows()
  const captured = await taskService.capture(id)
  await taskService.delete(id)
  expect((await rows()).map((list) => list.length)).toEqual([0, 1, 1])
  await taskService.restore(captured)
  expect(await rows()).toEqual(before)
})

test('a goal step whose task is deleted can be sent again, unless the task was finished', async () => {
  const { query } = await openPageDatabase()
  const [open, finished] = [
    await taskService.create({ title: 'A' }),
    await taskService.create({ title: 'B' }),
  ]
  await taskService.logCompletion(finished)
  await query(
    "INSERT INTO goal_steps (id, goal_id, title, task_id) VALUES ('open', 'g', 'A', ?), ('finished', 'g', 'B', ?)",
    [open.id, finished.id],
  )
  const links = () => query('SELECT id, task_id FROM goal_steps ORDER BY id')
  const before = await links()
  const captured = await taskService.capture(open.id)
  await taskService.delete(open.id)
  await taskService.delete(finished.id)
  expect(await links()).toEqual([
    { id: 'finished', task_id: finished.id },
    { id: 'open', task_id: null },
  ])
  await query("UPDATE goal_steps SET title = 'renamed' WHERE id = 'open'")
  await taskService.restore(captured)
  expect(await links()).toEqual(before)
  expect(await query("SELECT title FROM goal_steps WHERE id = 'open'")).toEqual([{ title: 'renamed' }])
})

test('the focus day is set and cleared for several tasks at once', async () => {
  await openPageDatabase()
  const tasks = [await taskService.create({ title: 'A' }), await taskService.create({ title: 'B' })]
  const ids = tasks.map((task) => task.id)
  const focus = async () => (await taskService.getAll()).map((task) => [task.focus_date, task.is_today_focus])
  await taskService.setFocusDay(ids, '2026-03-05')
  expect(await focus()).toEqual([
    ['2026-03-05', 1],
    ['2026-03-05', 1],
  ])
  await taskService.setFocusDay(ids)
  expect(await focus()).toEqual([
    [null, 0],
    [null, 0],
  ])
})

test('only the newest completion of a task is taken back', async () => {
  const database = await openPageDatabase()
  const task = await taskService.create({ title: 'Task' })
  for (const at of ['2026-03-01', '2026-03-03', '2026-03-02']) {
    await database.query(`INSERT INTO task_completions (id, task_id, completed_at) VALUES (?, ?, ?)`, [
      at,
      task.id,
      at,
    ])
  }
  await taskService.removeLatestCompletion('another')
  await taskService.removeLatestCompletion(task.id)
  const left: TaskCompletion[] = await taskService.getCompletionsSince('2026-03-01')
  expect(left.map((entry) => entry.id)).toEqual(['2026-03-02', '2026-03-01'])
})
