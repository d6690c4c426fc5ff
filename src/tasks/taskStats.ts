import { addDays, format } from 'date-fns'
import { dayKey, parseDateValue, startOfLastWeek, startOfMondayWeek } from '@/dates/dates.ts'
import { isOverdue, isTaskDone, smartOrder, type Task, type TaskCompletion } from './task.ts'

export type FocusCounts = {
  readonly open: readonly Task[]
  readonly done: number
  readonly total: number
}

/** A focus task that was completed today and deleted since still counts as done, through its completion. */
export function todayFocusCounts({
  tasks,
  completions,
  now = new Date(),
}: {
  readonly tasks: readonly Task[]
  readonly completions: readonly TaskCompletion[]
  readonly now?: Date
}): FocusCounts {
  const today = dayKey(now)
  const picked = tasks.filter((task) => task.focus_date === today)
  const open = smartOrder(picked.filter((task) => !isTaskDone(task)))

  const done = new Set(picked.filter(isTaskDone).map((task) => task.id))
  for (const completion of completions) {
    const completed = completion.was_focus === 1 ? parseDateValue(completion.completed_at) : null
    if (completed && dayKey(completed) === today) done.add(completion.task_id)
  }
  for (const task of open) done.delete(task.id)
  return { open, done: done.size, total: done.size + open.length }
}

export type ActiveDay = {
  readonly key: string
  /** One letter. */
  readonly label: string
  readonly name: string
  readonly active: boolean
  readonly isToday: boolean
  readonly isFuture: boolean
}
export type WeekTaskStats = {
  readonly doneToday: number
  readonly thisWeek: number
  /** Last week up to the same weekday and time as now. */
  readonly lastWeekSoFar: number
  readonly delta: number
  /** Monday first. */
  readonly activeDays: readonly ActiveDay[]
  readonly activeCount: number
  readonly needNewDate: readonly Task[]
}

export function weekTaskStats({
  completions,
  tasks,
  now = new Date(),
}: {
  readonly completions: readonly TaskCompletion[]
  readonly tasks: readonly Task[]
  readonly now?: Date
}): WeekTaskStats {
  const today = dayKey(now)
  const monday = startOfMondayWeek(now)
  const lastMonday = startOfLastWeek(now)
  const sameMomentLastWeek = addDays(now, -7)

  let doneToday = 0
  let thisWeek = 0
  let lastWeekSoFar = 0
  const active = new Set<string>()
  for (const completion of completions) {
    const completed = parseDateValue(completion.completed_at)
    if (!completed) continue
    const key = dayKey(completed)
    if (key === today) doneToday += 1
    if (completed >= monday && completed <= now) {
      thisWeek += 1
      active.add(key)
    } else if (completed >= lastMonday && completed <= sameMomentLastWeek) {
      lastWeekSoFar += 1
    }
  }

  return {
    doneToday,
    thisWeek,
    lastWeekSoFar,
    delta: thisWeek - lastWeekSoFar,
    activeDays: Array.from({ length: 7 }, (_, index) => {
      const day = addDays(monday, index)
      const key = dayKey(day)
      return {
        key,
        label: format(day, 'EEEEE'),
        name: format(day, 'EEEE'),
        active: active.has(key),
        isToday: key === today,
        isFuture: key > today,
      }
    }),
    activeCount: active.size,
    needNewDate: tasks.filter((task) => isOverdue(task, now)),
  }
}

export type CategoryStats = {
  readonly open: number
  readonly inProgress: number
  readonly needDate: number
  readonly doneThisWeek: number
  /** Done this week of all that is done or open, 0 to 1. */
  readonly ratio: number
}

export function categoryStats({
  tasks,
  completions,
  categoryName,
  now = new Date(),
}: {
  readonly tasks: readonly Task[]
  readonly completions: readonly TaskCompletion[]
  readonly categoryName: string
  readonly now?: Date
}): CategoryStats {
  const monday = startOfMondayWeek(now)
  const open = tasks.filter((task) => task.category === categoryName && !isTaskDone(task))
  const doneThisWeek = completions.filter((completion) => {
    if (completion.category !== categoryName) return false
    const completed = parseDateValue(completion.completed_at)
    return completed !== null && completed >= monday
  }).length
  const all = doneThisWeek + open.length
  return {
    open: open.length,
    inProgress: open.filter((task) => task.status === 'progress').length,
    needDate: open.filter((task) => isOverdue(task, now)).length,
    doneThisWeek,
    ratio: all === 0 ? 0 : doneThisWeek / all,
  }
}
