/*
 * Runs the goals store against a database of its own in each test and checks both sides: what the
 * store shows and which rows end up in the tables. Most tests start from the same two goals, put
 * in before the store opens so that its first load finds them. A change is either awaited, to look
 * at its outcome, or left running, to look at what shows before the write has ended. Failures are
 * made by letting chosen SQL statements fail, and Undo is pressed through the action of the last
 * toast.
 */
import { expect, test, vi } from 'vitest'
import { openPageDatabase, type PageDatabase } from '../../tests/pageDatabase.ts'
import { setToastSink, type ShowToast } from '@/ui/toasts/toastSink.ts'
import { coverMark } from './covers/coverPresets.ts'
import type { GoalPatch } from './goal.ts'
import { goalService } from './goalService.ts'
import { newStep } from './newRows.ts'
import { openGoalsStore } from './testGoalsStore.ts'

// Vitest moves this call above the imports, so whatever loads the cues module below gets a playCue
// that does nothing.
vi.mock('@/sound/cues.ts', () => ({ playCue: vi.fn() }))

/**
 * The form fields besides the title. They are spread into a milestone's fields, and in the test of
 * the open form they stand for values left as they were.
 */
const noDates = { description: '', start_date: null, deadline: null }

/** A goal with the milestones A and B; A has the steps 1, 2 and 3. Another goal has one of each. */
async function setUp() {
  // The order counts: the rows must be in the tables before the store opens, as the tests read
  // milestones and steps from it without a refresh.
  const database = await openPageDatabase()
  await database.query(`INSERT INTO goals (id, title) VALUES ('g', 'Run'), ('h', 'Read')`)
  await database.query(
    `INSERT INTO goal_phases (id, goal_id, title, status, order_index) VALUES
     ('a', 'g', 'A', 'pending', 0), ('b', 'g', 'B', 'pending', 1), ('other', 'h', 'Other', 'pending', 0)`,
  )
  await database.query(
    `INSERT INTO goal_steps (id, goal_id, phase_id, title, done, order_index) VALUES
     ('1', 'g', 'a', '1', 0, 0), ('2', 'g', 'a', '2', 0, 1), ('3', 'g', 'a', '3', 1, 2),
     ('x', 'h', 'other', 'X', 0, 0)`,
  )
  // The sink is shared by the whole module, so every setUp puts a fresh mock in place of the one
  // before and call counts start at zero.
  const toasts = vi.fn<ShowToast>(() => '')
  setToastSink(toasts)
  const store = await openGoalsStore()
  // Keeps to goal g, so step X and milestone Other never turn up in the lists compared below.
  const titles = (rows: readonly { readonly goal_id: string; readonly title: string }[]) =>
    rows.filter((row) => row.goal_id === 'g').map(({ title }) => title)
  return {
    database,
    store,
    toasts,
    // Reads the store anew at every call, so it can be used inside waitFor.
    shown: () => ({ milestones: titles(store().milestones), steps: titles(store().steps) }),
    // Hands over the handler without calling it. A test can thus keep the Undo of one toast while
    // later toasts come, and lastUndo()() fetches and presses it in one go. It throws when the
    // last toast has no action.
    lastUndo: () => toasts.mock.lastCall![2]!.action!.onClick,
  }
}

test('a milestone is deleted with its steps at once, and Undo brings back also what was changed just before', async () => {
  // The rename is not awaited, so the delete starts while that write is still under way. That
  // 'two' comes back at the end shows that the rows kept for Undo already held the new title.
  const { store, toasts, shown, lastUndo } = await setUp()
  const renamed = store().editStep('2', { title: 'two' })
  const deleted = store().deleteMilestone('a')
  // Looked at before either promise is awaited: the milestone and its steps have to be gone from
  // the store at once.
  expect(shown()).toEqual({ milestones: ['B'], steps: [] })
  expect([await renamed, await deleted]).toEqual([true, true])
  expect(toasts.mock.lastCall![0]).toBe('Milestone deleted, with 3 steps.')
  lastUndo()()
  await vi.waitFor(() => expect(shown()).toEqual({ milestones: ['A', 'B'], steps: ['1', 'two', '3'] }))
})

test('a deleted milestone comes back as it was, and one that could not be deleted stays whole', async () => {
  const { database, store, lastUndo } = await setUp()
  // A failed change is logged with console.error, which would clutter the test output.
  vi.spyOn(console, 'error').mockReturnValue()
  // Whole rows straight from the tables, so a column lost on the way back would show as well.
  const rows = () => Promise.all(['goal_phases', 'goal_steps'].map(rowsOf(database)))
  const before = await rows()
  // Makes the matching statements fail until the function it answers is called. The failing one
  // deletes the milestone, so steps removed without it would show in the comparison below.
  const repair = database.failWhen((sql) => sql.startsWith('DELETE FROM goal_phases'))
  expect(await store().deleteMilestone('a')).toBe(false)
  expect(await rows(), 'after a delete that failed half way').toEqual(before)
  repair()

  await store().deleteMilestone('a')
  // Of three milestones b and other are left, and of four steps only x.
  expect((await rows()).map(({ length }) => length)).toEqual([2, 1])
  lastUndo()()
  await vi.waitFor(async () => expect(await rows()).toEqual(before))
})

test('a deleted step comes back after its milestone, never without it', async () => {
  const { database, store, toasts, shown, lastUndo } = await setUp()
  await store().deleteStep('1')
  // Must be fetched now, because deleting the milestone brings a newer toast whose Undo would be
  // taken instead.
  const undoStep = lastUndo()
  await store().deleteMilestone('a')
  const undoMilestone = lastUndo()
  undoStep()
  await vi.waitFor(() => expect(toasts.mock.lastCall![0]).toBe('Could not undo that. Nothing was changed.'))
  // Step 1 was not put back without its milestone; the one row left belongs to the other goal.
  expect(await database.query('SELECT id FROM goal_steps')).toEqual([{ id: 'x' }])
  // The toast of the failed undo carries an action too, which tries the same step again. It is
  // fetched before the milestone's Undo runs, since that could bring a newer toast.
  const tryAgain = lastUndo()
  undoMilestone()
  await vi.waitFor(() => expect(shown().milestones).toEqual(['A', 'B']))
  // Succeeds this time, as milestone a is back, and step 1 stands in its old place before 2 and 3.
  tryAgain()
  await vi.waitFor(() => expect(shown().steps).toEqual(['1', '2', '3']))
})

test('a milestone that could not be finished stays open, and the logbook says nothing of it', async () => {
  const { database, store, toasts } = await setUp()
  vi.spyOn(console, 'error').mockReturnValue()
  // The row as it was before the attempt. Finding an equal one afterwards shows that the status
  // and comment shown early were put back.
  const milestone = store().milestones.find(({ id }) => id === 'a')!
  const repair = database.failWhen((sql) => sql.startsWith('UPDATE goal_phases'))
  expect(await store().finishMilestone(milestone, 'Ha!')).toBe(false)
  repair()
  expect(store().milestones).toContainEqual(milestone)
  // The one toast is that of the failure.
  expect(toasts).toHaveBeenCalledOnce()
  expect(await database.query('SELECT * FROM goal_activity')).toEqual([])

  expect(await store().finishMilestone(milestone, 'Ha!')).toBe(true)
  // The payload is compared as stored text, so the order of its keys counts as well.
  expect(await database.query('SELECT type, payload FROM goal_activity')).toEqual([
    { type: 'milestone_done', payload: '{"title":"A","note":"Ha!"}' },
  ])
})

test('what is added goes last, also when something before it has gone', async () => {
  const { store, shown } = await setUp()
  // Looks the row up at each use, as a change may replace the object.
  const milestone = (id: string) => store().milestones.find((row) => row.id === id)!
  await store().deleteStep('1')
  // Steps 2 and 3 are left with the indexes 1 and 2, so the new one gets 3. Counting the rows
  // would give 2, the same as step 3.
  await store().addStep(milestone('a'), '4')
  await store().deleteMilestone('b')
  await store().addMilestone('g', { title: 'C', ...noDates })
  await store().moveMilestone(milestone('a'), 1)
  // After this the order comes from the database and not from what the store showed early.
  await store().refreshGoals()
  expect(shown()).toEqual({ milestones: ['C', 'A'], steps: ['2', '3', '4'] })
  expect(await store().moveMilestone(milestone('a'), 1), 'beyond the end').toBe(false)
})

test('a goal given only its title has every other value of a new goal', async () => {
  // Without setUp, so the goal added is the only one and can be taken as the first of the list.
  await openPageDatabase()
  const store = await openGoalsStore()
  const id = await store().addGoal({ title: 'Run 10 km' })
  const [goal] = store().goals
  expect(goal).toMatchObject({
    id,
    title: 'Run 10 km',
    emoji: '🎯',
    color: 'blue',
    status: 'active',
    start_date: goal!.created_at,
    deadline: null,
    total_phases: 0,
    done_steps: 0,
  })
})

test('changes write their logbook line; one that cannot be written fails nothing', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const database = await openPageDatabase()
  const store = await openGoalsStore()
  // The goal comes with one milestone, whose logbook line is the milestone_added expected at the
  // end.
  const id = await store().addGoal({ title: 'Run' }, ['Start'])
  await store().addStep(store().milestones[0]!, 'Buy shoes')
  const [step] = store().steps
  await store().tickStep(step!, true)
  // Hits inserts into the logbook alone; the insert of the milestone Ready goes through.
  const repair = database.failWhen((sql) => sql.includes('goal_activity') && sql.startsWith('INSERT'))
  await store().addMilestone(id, { title: 'Ready', ...noDates })
  repair()
  // A lost line ends as one warning, while the milestone it was about stays saved.
  expect(warn).toHaveBeenCalledOnce()
  await store().tickStep(step!, false)
  await store().refreshGoals()
  // Newest first. Ready has no line because its insert failed, and unticking neither added a line
  // nor took step_done away.
  const types = store().activity.map(({ type }) => type)
  expect(types).toEqual(['step_done', 'milestone_added', 'goal_created'])
  expect(store().milestones).toMatchObject([{ title: 'Start' }, { title: 'Ready' }])
  expect(store().steps).toMatchObject([{ done: 0, done_at: null }])
})

test('a change writes the known columns only', async () => {
  const { store } = await setUp()
  // The cast lets the extra keys past the type. The last one reads as a piece of SQL: put into the
  // statement as a column name, it would set why to 'y'.
  await store().updateGoal('g', { title: 'New', shared_id: 'x', "title = 'x', why": 'y' } as GoalPatch)
  // Without a fresh read the test would look at the fields as they were handed in, not at what was
  // written.
  await store().refreshGoals()
  expect(store().goals.find(({ id }) => id === 'g')).toMatchObject({
    title: 'New',
    why: null,
    shared_id: null,
  })
})

test('what another PC has deleted meanwhile is not called saved', async () => {
  const { database, store } = await setUp()
  // Taken before the rows go, as a window would still hold them.
  const [goal, [milestone], [step]] = ['g', store().milestones, store().steps]
  // Deletes past the store, which therefore still has the rows when the edits begin.
  for (const table of ['goal_steps', 'goal_phases', 'goals']) await database.query(`DELETE FROM ${table}`)
  // An update that finds no row counts as failed, and must not bring the goal back either, as the
  // last line checks.
  expect(await store().updateGoal(goal, { why: 'Joy' })).toBe(false)
  expect(await store().editMilestone(milestone!, { title: 'Later', ...noDates })).toBe(false)
  expect(await store().editStep(step!.id, { title: 'Later' })).toBe(false)
  expect(await database.query('SELECT id FROM goals')).toEqual([])
})

test('deleting a goal takes all of it and nothing of another', async () => {
  const { database, store } = await setUp()
  // setUp writes no logbook lines. With one for each goal there is something to delete and
  // something that has to stay.
  for (const id of ['g', 'h']) await goalService.logActivity(id, { type: 'goal_created' })
  await store().deleteGoal('g')
  const left = await database.query<{ goal_id: string }>(
    `SELECT goal_id FROM goal_phases UNION ALL SELECT goal_id FROM goal_steps
    UNION ALL SELECT goal_id FROM goal_activity UNION ALL SELECT id FROM goals`,
  )
  // One row each from milestones, steps, logbook and goals.
  expect(left.map((row) => row.goal_id)).toEqual(Array(4).fill('h'))
})

test('what is added to a shared goal belongs to it, and its steps to nobody yet', async () => {
  const { database, store } = await setUp()
  await database.query(`UPDATE goals SET shared_id = id WHERE id = 'h'`)
  // Needed because addMilestone takes the shared id from the rows in the store, which do not yet
  // know of the update above.
  await store().refreshGoals()
  for (const id of ['g', 'h']) {
    const milestone = await store().addMilestone(id, { title: 'New', ...noDates })
    // The step gets its shared id from the milestone passed in, not from the goal.
    await store().addStep(milestone!, 'New')
  }
  // Holds a single logbook line: adding the milestone writes one, adding the step none.
  const added = (sharedId: string | null, assignee: string | null) => [
    { kind: 'line', shared_id: sharedId, assignee_id: null },
    { kind: 'milestone', shared_id: sharedId, assignee_id: null },
    { kind: 'step', shared_id: sharedId, assignee_id: assignee },
  ]
  const rows = (goalId: string) =>
    database.query(
      `SELECT 'line' AS kind, shared_id, NULL AS assignee_id FROM goal_activity WHERE goal_id = '${goalId}'
      UNION ALL SELECT 'milestone', shared_id, NULL FROM goal_phases WHERE goal_id = '${goalId}' AND title = 'New'
      UNION ALL SELECT 'step', shared_id, assignee_id FROM goal_steps WHERE goal_id = '${goalId}' AND title = 'New'`,
    )
  expect(await rows('g')).toEqual(added(null, null))
  expect(await rows('h')).toEqual(added('h', ''))
  // An assignee that is given is kept, also in a shared goal.
  expect(newStep({ goal_id: 'h', title: 'Theirs', assignee_id: 'partner' }, 'h').assignee_id).toBe('partner')
})

test('what a friend or another PC has written shows without being asked for', async () => {
  const { database, store } = await setUp()
  const at = '2026-01-01T00:00:00.000Z'
  // Written past the store's own operations and without a refresh, so the goal can appear only if
  // the store notices the change by itself.
  database.store.sharedGoals.applyShared('goals', [{ id: 's', title: 'Ours', updated_at: at }])
  // The goal's single step, already done, which makes its progress 1.
  database.store.sharedGoals.applyShared('goal_steps', [
    { id: 'theirs', goal_id: 's', title: 'Bake', done: 1, done_by: 'partner', updated_at: at },
  ])
  await vi.waitFor(() =>
    expect(store().goals).toContainEqual(expect.objectContaining({ title: 'Ours', progress: 1 })),
  )
  expect(store().steps).toContainEqual(expect.objectContaining({ title: 'Bake', done_by: 'partner' }))
})

test('an uploaded cover stands in the list by its mark, a chosen scene as it is', async () => {
  const { store } = await setUp()
  const cover = () => store().goals.find(({ id }) => id === 'g')?.cover
  // A long picture: 5 × 999 + 2 × 40 + 1 = 5076 characters after the comma.
  const picture = `data:image/webp;base64,${'UklGR'.repeat(999)}${'AB'.repeat(40)}=`
  await store().updateGoal('g', { cover: picture })
  // The mark is what a read of the list gives. The whole picture has to be asked for with
  // getCover.
  await store().refreshGoals()
  expect(cover()).toBe(coverMark(picture))
  expect(await goalService.getCover('g')).toBe(picture)
  await store().updateGoal('g', { cover: 'preset:lake' })
  await store().refreshGoals()
  expect(cover()).toBe('preset:lake')
})

test('a tick shows at once and reads only what it has changed, once', async () => {
  const { database, store } = await setUp()
  // Kept to be compared by identity at the end, not by its values.
  const [before] = store().goals.filter(({ id }) => id === 'h')
  // Statements up to here belong to setting up and are cut off below.
  const from = database.statements.length
  const ticked = store().tickStep(
    store().steps.find(({ id }) => id === '1')!,
    true,
  )
  // Before the write has ended. Step 3 was done already, so done_steps is 2. The progress equals
  // the mean of 2/3 for A and 0 for B, which has no steps: 1/3.
  expect(store().goals.find(({ id }) => id === 'g')).toMatchObject({ done_steps: 2, progress: 1 / 3 })
  await ticked
  // The new logbook line can show only after the write and the read that follows it, so the
  // statements are complete by now.
  await vi.waitFor(() => expect(store().activity).toHaveLength(1))
  const read = database.statements.slice(from).filter((sql) => sql.includes('GROUP BY block'))
  // A table read twice would be listed twice. Milestones and goals must not be read at all.
  expect(read.map((sql) => /FROM (\w+)/.exec(sql)![1]).toSorted()).toEqual(['goal_activity', 'goal_steps'])
  expect(store().goals, 'a goal without a change stays the same object').toContain(before)
})

/**
 * Takes the database first so that the rest can be handed to map. Sorting by id makes two readings
 * comparable whatever order the rows were written in.
 */
const rowsOf = (database: PageDatabase) => (table: string) =>
  database.query(`SELECT * FROM ${table} ORDER BY id`)

test("a milestone's form takes back nothing that was changed elsewhere while it was open", async () => {
  const { database, store } = await setUp()
  // The row as the form got it, before the change from elsewhere.
  const opened = store().milestones.find(({ id }) => id === 'a')!
  await database.query(`UPDATE goal_phases SET title = 'Renamed', deadline = '2030-01-01' WHERE id = 'a'`)
  // Title 'A' and the null deadline equal the opened row, so they count as untouched and are not
  // written. The description alone differs.
  await store().editMilestone(opened, { ...noDates, title: 'A', description: 'Mine' })
  expect(await database.query(`SELECT title, description, deadline FROM goal_phases WHERE id = 'a'`)).toEqual(
    [{ title: 'Renamed', description: 'Mine', deadline: '2030-01-01' }],
  )
})
