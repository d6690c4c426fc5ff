import { format, isSameDay } from 'date-fns'
import { minuteMs } from '@/dates/milliseconds.ts'
import { atMinutes, formatMinutes, formatTimeOfDay, parseDateValue, quotedTitle } from '@/dates/dates.ts'
import { estimateOf, smartOrder, todayFocusSoftLimit, workdayEndHour, type Task } from '../task.ts'

type NudgeLook = {
  readonly id: string
  readonly tone: 'urgent' | 'amber' | 'info' | 'calm'
  /** Higher is more important. */
  readonly weight: number
  readonly text: string
}
export type TaskNudge = NudgeLook &
  (
    | {
        readonly kind: 'start-now' | 'start-by' | 'due-soon' | 'energy-first'
        readonly taskId: string
        readonly action: 'focus'
      }
    | { readonly kind: 'was-due'; readonly taskId: string; readonly action: 'reschedule' }
    | { readonly kind: 'over-budget' | 'full-day'; readonly taskId?: undefined; readonly action?: undefined }
  )

const startByMinutes = 90
const dueSoonMinutes = 120

function minutesLeftToday(now: Date): number {
  return Math.max(0, (atMinutes(now, workdayEndHour * 60).getTime() - now.getTime()) / minuteMs)
}

/** Said in steps of five minutes, so that the text does not count down. */
const aboutMinutes = (minutes: number) => formatMinutes(Math.floor(minutes / 5) * 5)

/** How far the work of these tasks exceeds what is left of today, or null. */
function overBudget(tasks: readonly Task[], now: Date): { needed: string; left: string } | null {
  const needed = tasks.reduce((sum, task) => sum + Math.max(0, estimateOf(task)), 0)
  const left = minutesLeftToday(now)
  return left > 0 && needed > left ? { needed: formatMinutes(needed), left: aboutMinutes(left) } : null
}

function deadlineNudge(task: Task, now: Date): TaskNudge | null {
  const due = parseDateValue(task.due_at)
  if (!due) return null
  const priority = Number(task.priority) || 0
  const title = quotedTitle(task.title)
  const today = isSameDay(due, now)

  if (due < now) {
    const when = today ? `at ${formatTimeOfDay(due)}` : `on ${format(due, 'MMM d')}`
    return {
      id: `was-due:${task.id}`,
      kind: 'was-due',
      taskId: task.id,
      tone: 'amber',
      action: 'reschedule',
      weight: 70 + 10 * priority,
      text: `${title} was due ${when}. Give it a new date?`,
    }
  }
  if (!today) return null

  const minutesToDue = (due.getTime() - now.getTime()) / minuteMs
  const estimate = estimateOf(task)
  const dueTime = formatTimeOfDay(due)
  const focus = { taskId: task.id, action: 'focus' } as const
  if (estimate <= 0) {
    if (minutesToDue > dueSoonMinutes) return null
    return {
      ...focus,
      id: `due-soon:${task.id}`,
      kind: 'due-soon',
      tone: 'info',
      weight: 60 + 10 * priority,
      text: `${title} is due at ${dueTime}, about ${formatMinutes(minutesToDue)} from now.`,
    }
  }
  if (minutesToDue <= estimate) {
    return {
      ...focus,
      id: `start-now:${task.id}`,
      kind: 'start-now',
      tone: 'urgent',
      weight: 100 + 10 * priority,
      text: `Start ${title} now. It needs about ${formatMinutes(estimate)} and is due at ${dueTime}.`,
    }
  }
  if (minutesToDue - estimate > startByMinutes) return null
  const startBy = formatTimeOfDay(new Date(due.getTime() - estimate * minuteMs))
  return {
    ...focus,
    id: `start-by:${task.id}`,
    kind: 'start-by',
    tone: 'info',
    weight: 80 + 10 * priority,
    text: `${title} is due at ${dueTime} and needs about ${formatMinutes(estimate)}. Start by ${startBy}.`,
  }
}

function overBudgetNudge(focusTasks: readonly Task[], now: Date): TaskNudge | null {
  const over = overBudget(focusTasks, now)
  return (
    over && {
      id: 'over-budget',
      kind: 'over-budget',
      tone: 'amber',
      weight: 90,
      text: `Your list needs about ${over.needed}, but only ${over.left} are left today. Move one to tomorrow?`,
    }
  )
}

function energyNudge(focusTasks: readonly Task[], now: Date): TaskNudge | null {
  if (now.getHours() >= 12 || focusTasks.some((task) => task.status === 'progress')) return null
  const hardest = smartOrder(focusTasks).find((task) => task.priority === 2 && task.status === 'pending')
  if (!hardest) return null
  return {
    id: `energy-first:${hardest.id}`,
    kind: 'energy-first',
    taskId: hardest.id,
    tone: 'calm',
    action: 'focus',
    weight: 50,
    text: `Start with ${quotedTitle(hardest.title)} while your energy is fresh.`,
  }
}

function fullDayNudge(focusTasks: readonly Task[]): TaskNudge | null {
  const count = focusTasks.length
  const estimated = focusTasks.filter((task) => estimateOf(task) > 0).length
  if (count <= todayFocusSoftLimit || estimated >= count / 2) return null
  return {
    id: 'full-day',
    kind: 'full-day',
    tone: 'calm',
    weight: 40,
    text: `That's a full day (${count} tasks). People finish more when they pick fewer. Keeping it to 5 can help.`,
  }
}

/** At most one nudge for each task and each matter of the whole day, the most important first. */
export function taskNudges({
  focusTasks,
  now = new Date(),
  dismissedIds = [],
}: {
  readonly focusTasks: readonly Task[]
  readonly now?: Date
  readonly dismissedIds?: readonly string[]
}): TaskNudge[] {
  const dismissed = new Set(dismissedIds)
  const best = new Map<string, TaskNudge>()
  for (const nudge of [
    ...focusTasks.map((task) => deadlineNudge(task, now)),
    overBudgetNudge(focusTasks, now),
    energyNudge(focusTasks, now),
    fullDayNudge(focusTasks),
  ]) {
    if (!nudge || dismissed.has(nudge.id)) continue
    const key = nudge.taskId ?? nudge.id
    const kept = best.get(key)
    if (!kept || nudge.weight > kept.weight) best.set(key, nudge)
  }
  return [...best.values()].sort((a, b) => b.weight - a.weight)
}

/** Said while the user picks tasks for today. */
export function planWarning({
  openFocusCount,
  selectedTasks,
  now = new Date(),
}: {
  readonly openFocusCount: number
  readonly selectedTasks: readonly Task[]
  readonly now?: Date
}): string | null {
  const count = openFocusCount + selectedTasks.length
  if (count > todayFocusSoftLimit) {
    return `That's ${count} tasks for today. People finish more when they pick fewer, so 5 is a good limit.`
  }
  const over = overBudget(selectedTasks, now)
  return over && `These need about ${over.needed}, and about ${over.left} are left today.`
}
