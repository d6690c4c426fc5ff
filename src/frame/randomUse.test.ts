import { addDays, addMinutes, startOfDay } from 'date-fns'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { CalendarVisit } from '@/calendar/calendarVisit.ts'
import { createOperations } from '@/calendar/calendarOperations.ts'
import { createCalendarStore } from '@/calendar/calendarStore.ts'
import { eventItem } from '@/calendar/days/itemsOfRows.ts'
import { expandOccurrences, type CalendarOccurrence } from '@/calendar/days/recurrence.ts'
import { dayKey } from '@/dates/dates.ts'
import type { GoalPhase } from '@/goals/goal.ts'
import { openGoalsStore } from '@/goals/testGoalsStore.ts'
import { habitService } from '@/habits/habitService.ts'
import { seededRandom } from '@/random/seeded.ts'
import type { Lists, RowStore } from '@/store/rowStore.ts'
import { createTakeBacks } from '@/store/takeBack.ts'
import { createTasksStore } from '@/tasks/createTasksStore.ts'
import type { ConfirmOptions } from '@/ui/dialogs/ConfirmDialog.tsx'
import { setToastSink, type ToastAction } from '@/ui/toasts/toastSink.ts'
import { openPageDatabase, type PageDatabase } from '../../tests/pageDatabase.ts'

/** More of them after a change of the stores: `RANDOM_RUNS=500`. */
const runs = Number(process.env.RANDOM_RUNS) || 20
const steps = 40

type Pick = <T>(list: readonly T[]) => T | undefined
type Use = {
  readonly actions: readonly (() => unknown)[]
  /** What is shown and what is stored, once everything has come to rest. */
  readonly compare: () => Promise<readonly [shown: unknown, stored: unknown]>
}
type Chance = { readonly random: () => number; readonly pick: Pick }

/** Rows that no order of clicks, Undos and failed writes may leave behind. */
const wrongRows = {
  'completed tasks without their one line of history, or open ones with one': `SELECT t.id FROM tasks t
    WHERE (t.status = 'completed') != (SELECT COUNT(*) FROM task_completions c WHERE c.task_id = t.id)`,
  'steps without their milestone': `SELECT id FROM goal_steps
    WHERE phase_id IS NOT NULL AND phase_id NOT IN (SELECT id FROM goal_phases)`,
  'days with two logs': 'SELECT habit_id FROM habit_logs GROUP BY habit_id, day HAVING COUNT(*) > 1',
  'logs without their habit': 'SELECT id FROM habit_logs WHERE habit_id NOT IN (SELECT id FROM habits)',
}

async function useTasksAndHabits({ query }: PageDatabase, { pick }: Chance): Promise<Use> {
  const store = createTasksStore()
  onTestFinished(store.open())
  const { addTask, updateTaskStatus, toggleTaskStatus, deleteTaskWithUndo, updateTask, refreshTasks } =
    store.value.getState()
  for (const title of ['A', 'B', 'C']) await addTask({ title })
  const habit = await habitService.create({ title: 'Habit' })
  const days = [0, 1, 2].map((back) => addDays(new Date(), -back))
  const task = () => pick(store.value.getState().tasks)
  return {
    actions: [
      () => updateTaskStatus(task()?.id ?? '', pick(['pending', 'progress', 'completed'] as const)!),
      () => {
        const chosen = task()
        return chosen && toggleTaskStatus(chosen.id, chosen.status)
      },
      () => updateTask(task()?.id ?? '', { title: pick(['D', 'E', 'F'])! }),
      () => deleteTaskWithUndo(task()?.id ?? ''),
      () => habitService.toggleLog(habit, pick(days)!),
      () => habitService.setLog(habit, pick(days)!, pick(['done', 'more', 'skip', null] as const)),
    ],
    async compare() {
      await refreshTasks()
      return [
        store.value.getState().tasks.map(({ id, title, status }) => ({ id, title, status })),
        await query('SELECT id, title, status FROM tasks ORDER BY created_at DESC'),
      ]
    },
  }
}

async function compareLists<Rows extends Lists>(store: RowStore<Rows>) {
  const shown = structuredClone(store.rows())
  await store.reload()
  return [sorted(shown), sorted(store.rows())] as const
}

/** Without the moments of writing, empty columns and an order, in which a draft may differ from its row. */
const sorted = (lists: Lists) =>
  Object.entries(lists).map(([name, rows]) => [
    name,
    rows.map((row) => Object.entries(row).filter(isOfUser).toSorted().join()).toSorted(),
  ])
const isOfUser = ([column, value]: [string, unknown]) =>
  value !== null && !/^(updated_at|created_at|done_at|is_completed)$/.test(column)

async function useGoal({ query }: PageDatabase, { pick }: Chance): Promise<Use> {
  const store = await openGoalsStore()
  const id = await store().addGoal({ title: 'Goal' }, ['A', 'B'])
  const milestone = () => pick(store().milestones)
  const step = () => pick(store().steps)
  const withMilestone = (work: (chosen: GoalPhase) => unknown) => () => {
    const chosen = milestone()
    return chosen && work(chosen)
  }
  const fields = { title: 'C', description: '', start_date: null, deadline: null }
  return {
    actions: [
      () => store().addMilestone(id, fields),
      withMilestone((chosen) => store().moveMilestone(chosen, pick([-1, 1] as const)!)),
      withMilestone((chosen) => store().deleteMilestone(chosen.id)),
      withMilestone((chosen) => store().addStep(chosen, 'Step')),
      () => {
        const chosen = step()
        return chosen && store().tickStep(chosen, !chosen.done)
      },
      () => store().editStep(step()?.id ?? '', { title: pick(['X', 'Y'])! }),
      () => store().deleteStep(step()?.id ?? ''),
      () => store().orderSteps(store().steps.toReversed()),
    ],
    async compare() {
      const lists = () => sorted({ milestones: store().milestones, steps: store().steps })
      const shown = lists()
      await store().refreshGoals()
      const [storedMilestones = [], storedSteps = []] = await Promise.all(
        ['goal_phases', 'goal_steps'].map((table) => query<object>(`SELECT * FROM ${table}`)),
      )
      const stored = sorted({ milestones: storedMilestones, steps: storedSteps })
      return [
        [shown, lists()],
        [stored, stored],
      ]
    },
  }
}

async function useCalendar(_database: PageDatabase, { pick, random }: Chance): Promise<Use> {
  const visit = {
    tasks: () => [],
    calendar: createCalendarStore(),
    takeBacks: createTakeBacks(),
    workStart: '09:00',
    workEnd: '18:00',
    showDay: () => undefined,
    showTime: () => undefined,
    showToast: () => '',
    async confirm({ alternatives }: ConfirmOptions) {
      const chosen = pick([null, ...alternatives!])
      if (chosen) chosen.onSelect()
      return chosen === null
    },
  } as unknown as CalendarVisit
  // Not open, so that it never reads: what it shows is made of its drafts alone.
  const operations = createOperations(visit)
  const today = startOfDay(new Date())
  const event = () =>
    pick(expandOccurrences(visit.calendar.rows().events, addDays(today, -7), addDays(today, 7)))
  const withEvent = (work: (chosen: CalendarOccurrence) => unknown) => () => {
    const chosen = event()
    return chosen && work(chosen)
  }
  const withSingle = (work: (chosen: CalendarOccurrence) => unknown) =>
    withEvent((chosen) => !chosen.recurring && work(chosen))
  return {
    actions: [
      () => operations.quickAddCalendar(`Run ${pick(['', 'every day '])}tomorrow 10am`, 'event'),
      withSingle((chosen) =>
        operations.moveCalendarItem(eventItem(chosen), addMinutes(today, random() * 5000)),
      ),
      withSingle((chosen) =>
        operations.resizeCalendarItem(eventItem(chosen), 15 + Math.floor(random() * 90)),
      ),
      withEvent((chosen) => operations.skipOccurrenceWithUndo(chosen, dayKey(chosen.start))),
      withEvent((chosen) => operations.deleteEventWithRepeatChoice(chosen, chosen.start)),
      () => {
        const ids = visit.calendar.rows().rest.map(({ id }) => id)
        return operations.toggleRestDay(today, ids)
      },
      operations.takeBackLast,
      operations.takeBackLast,
    ],
    compare: () => compareLists(visit.calendar),
  }
}

test.each([
  ['tasks and habits', useTasksAndHabits],
  ['a goal', useGoal],
  ['the calendar', useCalendar],
])(
  'random use of %s with failing writes leaves no wrong row',
  { timeout: 60_000 + runs * 5000 },
  async (_name, setUp) => {
    vi.spyOn(console, 'error').mockReturnValue()
    vi.spyOn(console, 'warn').mockReturnValue()
    const undos: ToastAction[] = []
    setToastSink((_message, _type, options) => {
      if (options?.action) undos.push(options.action)
      return ''
    })
    onTestFinished(() => setToastSink(null))

    const found: unknown[] = []
    for (let run = 1; run <= runs; run += 1) {
      const random = seededRandom(run)
      const pick: Pick = (list) => list[Math.floor(random() * list.length)]
      const database = await openPageDatabase()
      const { actions, compare } = await setUp(database, { random, pick })
      undos.length = 0
      database.failWhen((sql) => !sql.startsWith('SELECT') && random() < 0.25)
      const underWay: Promise<unknown>[] = []
      for (let step = 0; step < steps; step += 1) {
        const act = pick([...actions, () => undos.pop()?.onClick()])!
        const work = Promise.resolve(act()).catch(() => undefined)
        underWay.push(work)
        if (random() < 0.6) await work
      }
      await Promise.all(underWay)
      database.failWhen(() => false)
      // An Undo answers nothing that could be waited for.
      await new Promise((resolve) => setTimeout(resolve, 10))

      for (const [complaint, sql] of Object.entries(wrongRows))
        if ((await database.query(sql)).length > 0) found.push({ run, complaint })
      const [shown, stored] = await compare()
      if (JSON.stringify(shown) !== JSON.stringify(stored)) found.push({ run, shown, stored })
    }
    expect(found).toEqual([])
  },
)
