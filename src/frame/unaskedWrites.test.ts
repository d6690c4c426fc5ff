import { addDays } from 'date-fns'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { Row } from '@bridge/appBridge.ts'
import { syncOff, type SyncStatus } from '@bridge/status.ts'
import { diaryService } from '@/diary/diaryService.ts'
import { gardenService } from '@/garden/gardenService.ts'
import { buyItem } from '@/garden/shop/buyItem.ts'
import { goalService } from '@/goals/goalService.ts'
import { habitService } from '@/habits/habitService.ts'
import { restoreNote } from '@/notes/noteActions.ts'
import { notesService } from '@/notes/notesService.ts'
import { syncApi } from '@/platform/syncApi.ts'
import { openLedgerAppender } from '@/rewards/ledger/ledgerService.ts'
import { getRewardMeta } from '@/rewards/ledger/rewardMetaService.ts'
import type { StreakFreezes } from '@/rewards/ledger/streakFreezes.ts'
import { rewardService } from '@/rewards/rewardService.ts'
import { createTasksStore } from '@/tasks/createTasksStore.ts'
import type { Task } from '@/tasks/task.ts'
import { completionOf, taskService } from '@/tasks/taskService.ts'
import { syncedStore } from '@/store/syncedState.ts'
import { openPc } from '../../app/sync/testPc.ts'
import { newAccount } from '../../tests/cloud.ts'
import { bridgeTo } from '../../tests/pageDatabase.ts'

/** Two PCs of one account on the real database, on one clock that the test moves. */
async function twoPcs() {
  const account = await newAccount()
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 4, 4, 9) })
  onTestFinished(() => void vi.useRealTimers())
  let told: Partial<SyncStatus> = {}
  const status = vi
    .spyOn(syncApi, 'status')
    .mockImplementation(async () => ({ ...syncOff, state: 'synced', ...told }))
  onTestFinished(() => status.mockRestore())

  const open = async () => {
    const pc = await openPc({ ...account, now: () => Date.now() })
    const pages = bridgeTo(pc.store)
    /** The user sits down at this PC, a minute later. */
    const sit = (how: Partial<SyncStatus> = {}) => {
      vi.setSystemTime(Date.now() + 60_000)
      told = how
      pages.use()
    }
    return { ...pc, query: pages.query, sit }
  }
  const [desk, laptop] = [await open(), await open()]
  const meet = async (...order: readonly (typeof desk)[]) => {
    for (const pc of order.length > 0 ? order : [desk, laptop, desk, laptop]) await pc.engine.cycle()
  }
  await meet()
  desk.sit()
  // They have seen no time before this one.
  syncedStore.remove('clock-seen')
  return { desk, laptop, both: [desk, laptop], meet }
}

const passDays = (days: number) => vi.setSystemTime(addDays(Date.now(), days))
const behind = { copy: 'behind', state: 'offline' } as const

const finish = (task: Task) =>
  taskService.updateWithHistory(task, { status: 'completed' }, completionOf(task, false))

async function finishTask() {
  const task = await taskService.create({ title: 'Book the ferry' })
  await finish(task)
  return { ...task, status: 'completed' } as const
}

/** What the pages do by themselves when the application opens. */
async function keepHouse() {
  const tasks = createTasksStore()
  tasks.connect({ autoDeleteHours: 1, playCue: vi.fn(), celebrateCategory: vi.fn(), showError: vi.fn() })
  await tasks.value.getState().refreshTasks()
  await notesService.tidy()
  await rewardService.settle()
  await gardenService.syncSunshine()
}

const freezes = async () => {
  await rewardService.settle()
  return (await getRewardMeta<StreakFreezes>('freezes'))!
}
const giveCoins = async () =>
  (await openLedgerAppender()).append({ day: '2026-05-01', source: 'quest', source_id: 'gift', coins: 500 })

test('a task reopened and a note taken out of the Trash outlive the tidying of a PC that knew of neither', async () => {
  const { desk, laptop, both, meet } = await twoPcs()
  const [reopened, forgotten] = [await finishTask(), await finishTask()]
  const note = await notesService.create({
    title: 'Thesis',
    labelIds: [await notesService.createLabel('Uni')],
  })
  const other = await notesService.create({ title: 'Ferries' })
  await notesService.addLink(note, 'goal', 'degree')
  await notesService.addLink(other, 'task', reopened.id)
  await notesService.addLink(other, 'task', forgotten.id)
  await notesService.trash(note)
  await meet()

  desk.sit(behind)
  await taskService.updateWithHistory(reopened, { status: 'pending' }, completionOf(reopened, false))
  await restoreNote(note)
  passDays(31)
  laptop.sit()
  await keepHouse()
  expect(laptop.rows('tasks')).toEqual([])
  expect(laptop.rows('notes')).toHaveLength(1)

  await meet(laptop, desk, laptop)
  for (const { rows } of both) {
    expect(rows('tasks')).toMatchObject([{ id: reopened.id, status: 'pending' }])
    expect(rows('notes')).toHaveLength(2)
    expect(rows('note_labels')).toHaveLength(1)
    expect(new Set(rows('note_links').map((link) => link.target_id))).toEqual(
      new Set(['degree', reopened.id]),
    )
  }
})

test('what the user deletes counts from that moment, also a done task and a note in the Trash', async () => {
  const { desk, laptop, both, meet } = await twoPcs()
  const task = await finishTask()
  const note = await notesService.create({ title: 'Thesis' })
  await notesService.trash(note)
  await meet()
  desk.sit()
  await taskService.update(task.id, { title: 'Book the train' })
  await notesService.restore(note)
  laptop.sit()
  await taskService.delete(task.id)
  await notesService.emptyTrash()
  await meet()
  for (const { rows } of both) expect([...rows('tasks'), ...rows('notes')]).toEqual([])
})

test('what was done on both PCs before they met was done once, and is taken back once', async () => {
  const { desk, laptop, both, meet } = await twoPcs()
  const task = await taskService.create({ title: 'Call the framer' })
  const habit = await habitService.create({ title: 'Read' })
  await meet()
  for (const pc of both) {
    pc.sit(behind)
    await finish(task)
    await habitService.toggleLog(habit, new Date())
  }
  await meet()
  for (const { rows } of both)
    expect([rows('task_completions'), rows('habit_logs')].map(({ length }) => length)).toEqual([1, 1])

  desk.sit()
  const finished = { ...task, status: 'completed' } as const
  await taskService.updateWithHistory(finished, { status: 'pending' }, completionOf(finished, false))
  await habitService.toggleLog(habit, new Date())
  await meet()
  expect([...laptop.rows('task_completions'), ...laptop.rows('habit_logs')]).toEqual([])
})

test('a task finished on two PCs on two days has a line on each, also where an older version noted one too', async () => {
  const { desk, laptop, both, meet } = await twoPcs()
  await rewardService.settle()
  const task = await taskService.create({ title: 'Call the framer' })
  await meet()
  desk.sit(behind)
  await finish(task)
  passDays(2)
  laptop.sit(behind)
  await finish(task)
  await laptop.query(
    "INSERT INTO task_completions (id, task_id, title, completed_at) SELECT 'done:' || id, id, title, ? FROM tasks",
    [new Date().toISOString()],
  )
  await meet()
  for (const pc of both) {
    pc.sit()
    await keepHouse()
    await meet()
  }
  const days = (rows: readonly Row[]) => rows.map((row) => String(row.completed_at).slice(0, 10)).toSorted()
  for (const { rows } of both) {
    expect(days(rows('task_completions'))).toEqual(['2026-05-04', '2026-05-06'])
    expect(rows('reward_ledger').filter(({ source }) => source === 'task')).toHaveLength(1)
  }
})

test.for([
  { name: 'in its first download', status: { copy: 'downloading', state: 'offline' }, pays: false },
  { name: 'catching up', status: { copy: 'behind', state: 'syncing' }, pays: false },
  { name: 'offline', status: behind, pays: true },
] as const)('a PC that is $name deletes nothing; it pays: $pays', async ({ status, pays }) => {
  const { desk } = await twoPcs()
  await rewardService.settle()
  await finishTask()
  await notesService.trash(await notesService.create({ title: 'Thesis' }))
  passDays(31)
  desk.sit(status)
  await keepHouse()
  expect([...desk.rows('tasks'), ...desk.rows('notes')]).toHaveLength(2)
  expect(desk.rows('reward_ledger').length > 0).toBe(pays)
})

test('a PC that is signed out tidies only for itself, but what was finished on it does not come back open', async () => {
  const { desk, laptop, both, meet } = await twoPcs()
  const kept = await finishTask()
  const finishedThere = await taskService.create({ title: 'Pack' })
  desk.sit()
  await meet()
  laptop.engine.stop()
  laptop.sit({ state: 'off' })
  await finish(finishedThere)
  passDays(1)
  await keepHouse()
  expect(laptop.rows('tasks')).toEqual([])
  await meet(laptop, desk)
  for (const { rows } of both) expect(rows('tasks')).toMatchObject([{ id: kept.id }])
})

test('a note and a diary entry that go for being empty stay when they were written in elsewhere', async () => {
  const { desk, laptop, both, meet } = await twoPcs()
  const note = await notesService.create({})
  await desk.query("INSERT INTO diary_entries (id, title, content) VALUES ('e', '', '')")
  const [entry] = desk.rows('diary_entries')
  await meet()
  laptop.sit()
  await notesService.update(note, { title: 'Thesis' })
  desk.sit()
  expect(await notesService.discardIfEmpty(note)).toBe(true)
  await diaryService.delete('e', true)
  await meet()
  for (const { rows } of both) expect(rows('notes')).toMatchObject([{ title: 'Thesis' }])
  // Without a passphrase the diary stays here: its delete waits with the time that it will carry.
  const waiting = desk.store.changes
    .getOutbox()
    .filter(({ tbl, op }) => tbl === 'diary_entries' && op === 'delete')
  expect(waiting).toMatchObject([{ at: entry!.updated_at }])
})

test('a step that was unticked on one PC is not ticked again for its task on the other', async () => {
  const { desk, laptop, both, meet } = await twoPcs()
  const step = { id: 's', goal_id: 'g', title: 'Pack' }
  const task = await finishTask()
  await taskService.delete(task.id)
  await desk.query(
    "INSERT INTO goal_steps (id, goal_id, phase_id, title, done, task_id) VALUES ('s', 'g', 'p', 'Pack', 0, ?)",
    [task.id],
  )
  await meet()
  desk.sit()
  await goalService.tickFinished()
  expect(desk.rows('goal_steps')).toMatchObject([{ done: 1 }])
  desk.sit()
  await goalService.setStepDone(step, false)
  for (const status of [behind, {}]) {
    laptop.sit(status)
    await goalService.tickFinished()
    await meet(laptop, desk, laptop)
    for (const { rows } of both) {
      expect(rows('goal_steps')).toMatchObject([{ done: 0 }])
      expect(rows('goal_activity')).toHaveLength(1)
    }
  }
})

test('from the second day on both PCs come to rest, also when they differ about the date', async () => {
  const { desk, laptop, both, meet } = await twoPcs()
  for (let day = 0; day < 3; day += 1) {
    desk.sit()
    await finishTask()
    await keepHouse()
    await meet()
    passDays(1)
  }
  const today = Date.now()
  const sent: number[] = []
  for (let round = 0; round < 4; round += 1)
    for (const pc of both) {
      vi.setSystemTime(pc === laptop ? addDays(today, -2) : today)
      pc.sit()
      await keepHouse()
      sent.push(pc.engine.pending())
      await meet(pc)
    }
  expect(sent.slice(-4)).toEqual([0, 0, 0, 0])
})

test('days closed on two PCs that had not met all count', async () => {
  const { laptop, both, meet } = await twoPcs()
  await rewardService.markDayClosed('2026-05-03')
  laptop.sit(behind)
  await rewardService.markDayClosed('2026-05-04')
  await meet()
  for (const pc of both) {
    pc.sit()
    expect(await getRewardMeta('closed_days')).toEqual(['2026-05-03', '2026-05-04'])
  }
})

test('a freeze bought on one PC stays when the other buys and uses its own before it has heard of it', async () => {
  const { laptop, both, meet } = await twoPcs()
  await giveCoins()
  await finishTask()
  await rewardService.settle()
  await meet()
  await buyItem('streak-freeze')
  passDays(3)
  laptop.sit(behind)
  await buyItem('streak-freeze')
  await finishTask()
  const frozenDays = ['2026-05-05', '2026-05-06']
  expect(await freezes()).toMatchObject({ held: 0, frozenDays })
  await meet()
  laptop.sit()
  await rewardService.settle()
  await meet()
  for (const pc of both) {
    pc.sit()
    expect(await freezes()).toMatchObject({ held: 1, frozenDays })
  }
})

test.for([
  { name: 'gets back the freeze that it used', away: 2, held: 1, frozenDays: [] },
  { name: 'covers the one day that was really missed', away: 3, held: 0, frozenDays: ['2026-05-06'] },
])('a PC that had not heard of a day of work $name', async ({ away, held, frozenDays }) => {
  const { desk, laptop, both, meet } = await twoPcs()
  await rewardService.settle()
  await finishTask()
  await rewardService.settle()
  await meet()
  passDays(1)
  await finishTask()
  await rewardService.settle()
  passDays(away - 1)
  laptop.sit(behind)
  await finishTask()
  await rewardService.settle()
  for (const pc of [laptop, desk, laptop]) {
    await meet(laptop, desk, laptop)
    pc.sit()
    await rewardService.settle()
  }
  await meet()
  for (const pc of both) {
    pc.sit()
    expect(await freezes()).toMatchObject({ held, frozenDays })
  }
})

test('a freeze that is there again, because the return was undone, is so on both PCs', async () => {
  const { desk, laptop, both, meet } = await twoPcs()
  await rewardService.settle()
  await finishTask()
  await rewardService.settle()
  passDays(2)
  const task = await finishTask()
  const frozenDays = ['2026-05-05']
  expect(await freezes()).toMatchObject({ held: 0, frozenDays })
  await meet()
  laptop.sit()
  expect(await freezes()).toMatchObject({ held: 0, frozenDays })
  desk.sit()
  await taskService.updateWithHistory(task, { status: 'pending' }, completionOf(task, false))
  await rewardService.settle()
  await meet()
  for (const pc of both) {
    pc.sit()
    expect(await freezes()).toMatchObject({ held: 1, frozenDays: [] })
    expect(pc.engine.pending()).toBe(0)
  }
})

test('the garden keeps the seeds bought on each PC, its used sunshine and its seen badges', async () => {
  const { desk, laptop, both, meet } = await twoPcs()
  await giveCoins()
  await gardenService.ensureStarter()
  await desk.query(
    "INSERT INTO pomodoro_sessions (id, start_at, duration_minutes, type) VALUES ('s', ?, 25, 'focus')",
    [new Date().toISOString()],
  )
  await meet()
  desk.sit()
  await keepHouse()
  await gardenService.applySunshine('starter-sunflower')
  await rewardService.markBadgesSeen()
  await buyItem('garden-sunflower')
  laptop.sit(behind)
  await keepHouse()
  await buyItem('garden-sunflower')
  await gardenService.plant({ species: 'sunflower', x: 2, z: 2 })
  await meet()
  for (const pc of both) {
    pc.sit()
    expect(await gardenService.listSeeds()).toEqual({ sunflower: 8, daisy: 2 })
    expect(await gardenService.sunshineHeld()).toBe(0)
    expect(new Set(pc.rows('reward_badges').map(({ seen }) => seen))).toEqual(new Set([1]))
  }
})
