import { expect, test, vi } from 'vitest'
import { openPageDatabase } from '../../../tests/pageDatabase.ts'
import { setToastSink, type ShowToast } from '@/ui/toasts/toastSink.ts'
import { createOpenGoal } from './openGoal.ts'

vi.mock('@/sound/cues.ts', () => ({ playCue: vi.fn() }))

/** A goal with the milestones A and B; A has the steps 1, 2 and 3. */
async function setUp() {
  const database = await openPageDatabase()
  await database.query(`INSERT INTO goals (id, title) VALUES ('g', 'Run')`)
  await database.query(
    `INSERT INTO goal_phases (id, goal_id, title, status, order_index)
     VALUES ('a', 'g', 'A', 'pending', 0), ('b', 'g', 'B', 'pending', 1)`,
  )
  await database.query(
    `INSERT INTO goal_steps (id, goal_id, phase_id, title, done, order_index)
     VALUES ('1', 'g', 'a', '1', 0, 0), ('2', 'g', 'a', '2', 0, 1), ('3', 'g', 'a', '3', 1, 2)`,
  )
  const toasts = vi.fn<ShowToast>(() => '')
  setToastSink(toasts)
  const goal = createOpenGoal('g')
  goal.store.open()
  await vi.waitFor(() => expect(goal.store.state.getState().loading).toBe(false))
  const shown = () => ({
    phases: goal.store.rows().phases.map(({ title }) => title),
    steps: goal.store.rows().steps.map(({ title }) => title),
  })
  return { database, goal, toasts, shown }
}

test('a milestone is deleted with its steps at once, and Undo brings back also what was changed just before', async () => {
  const { goal, toasts, shown } = await setUp()
  const renamed = goal.editStep('2', { title: 'two' })
  const deleted = goal.deleteMilestone('a')
  expect(shown()).toEqual({ phases: ['B'], steps: [] })
  expect([await renamed, await deleted]).toEqual([true, true])
  const [message, , options] = toasts.mock.lastCall!
  expect(message).toBe('Milestone deleted, with 3 steps.')
  options!.action!.onClick()
  await vi.waitFor(() => expect(shown()).toEqual({ phases: ['A', 'B'], steps: ['1', 'two', '3'] }))
})

test('a deleted step comes back after its milestone, never without it', async () => {
  const { database, goal, toasts, shown } = await setUp()
  const lastUndo = () => toasts.mock.lastCall![2]!.action!.onClick
  await goal.deleteStep('1')
  const undoStep = lastUndo()
  await goal.deleteMilestone('a')
  const undoMilestone = lastUndo()
  undoStep()
  await vi.waitFor(() => expect(toasts.mock.lastCall![0]).toBe('Could not undo that. Nothing was changed.'))
  expect(await database.query('SELECT id FROM goal_steps')).toEqual([])
  const tryAgain = lastUndo()
  undoMilestone()
  await vi.waitFor(() => expect(shown().phases).toEqual(['A', 'B']))
  tryAgain()
  await vi.waitFor(() => expect(shown().steps).toEqual(['1', '2', '3']))
})

test('a milestone that could not be finished stays open, and the logbook says nothing of it', async () => {
  const { database, goal, toasts } = await setUp()
  vi.spyOn(console, 'error').mockReturnValue()
  const [milestone] = goal.store.rows().phases
  const repair = database.failWhen((sql) => sql.startsWith('UPDATE goal_phases'))
  expect(await goal.finishMilestone(milestone!, 'Ha!')).toBe(false)
  repair()
  expect(goal.store.rows().phases[0]).toMatchObject({ status: 'pending' })
  expect(toasts).toHaveBeenCalledOnce()
  expect(await database.query('SELECT * FROM goal_activity')).toEqual([])

  expect(await goal.finishMilestone(milestone!, 'Ha!')).toBe(true)
  expect(await database.query('SELECT type, payload FROM goal_activity')).toEqual([
    { type: 'milestone_done', payload: '{"title":"A","note":"Ha!"}' },
  ])
})

test('what is added goes last, also when something before it has gone', async () => {
  const { goal, shown } = await setUp()
  const [milestone] = goal.store.rows().phases
  await goal.deleteStep('1')
  await goal.addStep(milestone!, '4')
  await goal.deleteMilestone('b')
  await goal.addMilestone({ title: 'C', description: '', start_date: null, deadline: null }, null)
  await goal.moveMilestone('a', 1)
  await goal.store.reload()
  expect(shown()).toEqual({ phases: ['C', 'A'], steps: ['2', '3', '4'] })
  expect(await goal.moveMilestone('a', 1), 'beyond the end').toBe(false)
})
