import { addDays, format, startOfDay } from 'date-fns'
import { dayKey, parseDateValue, startOfCalendarWeek } from '@/dates/dates.ts'
import type { Goal, GoalStep } from '@/goals/goal.ts'
import { openSteps, stepsToDo, type Roads } from '@/goals/goalLists.ts'
import { goalStatusBucket } from '@/goals/goalRules.ts'
import { dueDateOf, isTaskDone, type Task } from '@/tasks/task.ts'
import type { CalendarEvent, OpenStep, RestBlock } from '../calendarService.ts'
import type { CalendarItem } from '../days/calendarItem.ts'
import { eventItem, plannedItem } from '../days/itemsOfRows.ts'
import { findFreeSlot, plannedInterval, plannedMinutes, type Interval } from '../days/freeSlot.ts'
import { expandOccurrences } from '../days/recurrence.ts'

export const lateLimit = 10
export const openLimit = 25
export const stepLimit = 15
const nextUpLimit = 4

/** What the planner offers to place in the week. */
export type BigRock = {
  readonly key: string
  readonly type: 'step' | 'task'
  readonly id: string
  readonly title: string
  readonly emoji?: string | null
  readonly color: string | null
  readonly meta: string
  readonly minutes: number
}
export type RockPlacement = { readonly rock: BigRock; readonly slot: Interval | null }

export function isPlannedFromToday(task: Pick<Task, 'planned_start'>, now: Date = new Date()): boolean {
  const start = parseDateValue(task.planned_start)
  return start !== null && start >= startOfDay(now)
}

type Standing = { readonly late: boolean; readonly due: number | null }

/** Null for a task that is done or already has its place in the plan. */
function standingOf(task: Task, today: Date): Standing | null {
  if (isTaskDone(task) || isPlannedFromToday(task, today)) return null
  const due = dueDateOf(task)
  return { late: due !== null && due < today, due: due && due.getTime() }
}

/** Tasks whose day has passed. A deadline earlier today is not late yet. */
export function lateTasks(tasks: readonly Task[], now: Date = new Date(), limit = lateLimit): Task[] {
  const today = startOfDay(now)
  return tasks.filter((task) => standingOf(task, today)?.late).slice(0, limit)
}

/** What is still to plan: today's picks first, then by deadline, then by priority. */
export function openTasks(tasks: readonly Task[], now: Date = new Date(), limit = openLimit): Task[] {
  const today = startOfDay(now)
  const todayKey = dayKey(now)
  return tasks
    .flatMap((task) => {
      const standing = standingOf(task, today)
      if (!standing || standing.late) return []
      return [{ task, picked: task.focus_date === todayKey, due: standing.due ?? Infinity }]
    })
    .sort((a, b) => {
      if (a.picked !== b.picked) return a.picked ? -1 : 1
      if (a.due !== b.due) return a.due - b.due
      return (b.task.priority ?? 0) - (a.task.priority ?? 0)
    })
    .slice(0, limit)
    .map((entry) => entry.task)
}

/** Those that are not in Tasks yet. */
function outsideTasks(steps: readonly GoalStep[], roads: Roads): readonly OpenStep[] {
  const goals = new Map(roads.goals.map((goal) => [goal.id, goal]))
  const milestones = new Map(roads.milestones.map(({ id, title }) => [id, title]))
  return steps.flatMap((step) => {
    const goal = goals.get(step.goal_id)
    if (step.task_id || !goal) return []
    return {
      ...step,
      goal_title: goal.title,
      goal_emoji: goal.emoji,
      goal_color: goal.color,
      phase_title: milestones.get(step.phase_id ?? '') ?? null,
    }
  })
}

/** Steps that I can give a time, in the order of their milestones. */
export const stepsToPlan = (roads: Roads): readonly OpenStep[] => outsideTasks(stepsToDo(roads), roads)

/** Steps that stand on their day, whoever does them. */
export const datedSteps = (roads: Roads): readonly OpenStep[] =>
  outsideTasks(openSteps(roads), roads).filter((step) => step.due_at)

/** What is still ahead today, whichever calendar layers are shown. */
export function nextUp(
  tasks: readonly Task[],
  events: readonly CalendarEvent[],
  now: Date = new Date(),
): CalendarItem[] {
  const today = startOfDay(now)
  const tomorrow = addDays(today, 1)
  const planned = tasks.flatMap((task): CalendarItem[] => {
    const interval = isTaskDone(task) ? null : plannedInterval(task)
    if (!interval || interval.start < today || interval.start >= tomorrow || interval.end <= now) return []
    return [plannedItem(task, interval)]
  })
  const occurrences = expandOccurrences(events, today, tomorrow)
    .filter((occurrence) => !occurrence.allDay && occurrence.end > now)
    .map(eventItem)
  return [...planned, ...occurrences]
    .sort((a, b) => a.start.getTime() - b.start.getTime())
    .slice(0, nextUpLimit)
}

export function nearestGoal<G extends Pick<Goal, 'status' | 'deadline'>>(
  goals: readonly G[],
  now: Date = new Date(),
): G | null {
  const today = startOfDay(now)
  let nearest: { goal: G; deadline: Date } | null = null
  for (const goal of goals) {
    const deadline = goalStatusBucket(goal) === 'active' ? parseDateValue(goal.deadline) : null
    if (deadline && deadline >= today && (!nearest || deadline < nearest.deadline))
      nearest = { goal, deadline }
  }
  return nearest?.goal ?? null
}

/** The first day of the week that is planned now. On its last day a week is looked back on, and the next one planned. */
export const startOfPlanWeek = (now: Date = new Date()): Date => startOfCalendarWeek(addDays(now, 1))

/** The key under which a plan of that week is remembered as made or dismissed. */
export const planWeekKey = (now: Date = new Date()): string => dayKey(startOfPlanWeek(now))

export const showPlanPrompt = (now: Date, dismissedWeek: unknown): boolean =>
  now.getDay() <= 1 && dismissedWeek !== planWeekKey(now)

/** Everything the free-slot search must keep clear of in the next days, whichever calendar layers are shown. */
export function busyIntervals({
  tasks,
  events,
  now = new Date(),
  days = 14,
  extra = [],
}: {
  readonly tasks: readonly Task[]
  readonly events: readonly CalendarEvent[]
  readonly now?: Date
  readonly days?: number
  readonly extra?: readonly Interval[]
}): Interval[] {
  const from = startOfDay(now)
  const to = addDays(from, days)
  const planned = tasks.flatMap((task) => {
    const interval = isTaskDone(task) ? null : plannedInterval(task)
    return interval && interval.end > from && interval.start < to ? [interval] : []
  })
  const occurrences = expandOccurrences(events, from, to)
    .filter((occurrence) => !occurrence.allDay)
    .map(({ start, end }) => ({ start, end }))
  return [...extra, ...planned, ...occurrences]
}

export function weekPlanCandidates(
  steps: readonly OpenStep[],
  late: readonly Task[],
  open: readonly Task[],
): BigRock[] {
  const firstSteps = new Map<string, OpenStep>()
  for (const step of steps) if (!firstSteps.has(step.goal_id)) firstSteps.set(step.goal_id, step)

  const stepRocks = [...firstSteps.values()].slice(0, 5).map((step): BigRock => ({
    key: `step-${step.id}`,
    type: 'step',
    id: step.id,
    title: step.title,
    emoji: step.goal_emoji,
    color: step.goal_color,
    meta: `Next step of ${step.goal_title}`,
    minutes: step.estimate_minutes || 60,
  }))
  const taskRocks = [...late, ...open]
    .sort((a, b) => (b.priority ?? 0) - (a.priority ?? 0))
    .slice(0, 6)
    .map((task): BigRock => {
      const due = parseDateValue(task.due_at)
      return {
        key: `task-${task.id}`,
        type: 'task',
        id: task.id,
        title: task.title,
        color: 'blue',
        meta: `Task · ${due ? `due ${format(due, 'EEE MMM d')}` : task.category || 'Inbox'}`,
        minutes: plannedMinutes(task),
      }
    })
  return [...stepRocks, ...taskRocks]
}

/** Gives each rock the first free time, in the order in which they were picked. */
export function placeRocks({
  rocks,
  busy,
  rest,
  workStart,
  workEnd,
  now = new Date(),
}: {
  readonly rocks: readonly BigRock[]
  /** The `busyIntervals` of the next 14 days. */
  readonly busy: readonly Interval[]
  readonly rest: readonly RestBlock[]
  readonly workStart?: string
  readonly workEnd?: string
  readonly now?: Date
}): RockPlacement[] {
  const taken = [...busy]
  return rocks.map((rock) => {
    const minutes = Math.max(30, rock.minutes || 60)
    const slot = findFreeSlot({ minutes, busy: taken, rest, workStart, workEnd, from: now })
    if (slot) taken.push(slot)
    return { rock, slot }
  })
}
