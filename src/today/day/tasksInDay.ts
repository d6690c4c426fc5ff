import { addDays } from 'date-fns'
import { plannedInterval } from '@/calendar/days/freeSlot.ts'
import { dueDateOf, type Task } from '@/tasks/task.ts'

type OpenTasks = {
  readonly open: readonly Task[]
  /** Today's picks among them. */
  readonly focusOpen: readonly Task[]
  readonly midnight: Date
}

/** The open tasks that have their time on this day, and those that are due on it and have none. */
export function tasksInDay({ open, focusOpen, midnight }: OpenTasks) {
  const nextMidnight = addDays(midnight, 1)
  const isToday = (time: Date) => time >= midnight && time < nextMidnight
  const planned = new Set<string>()
  const taskBlocks = open.flatMap((task) => {
    const interval = plannedInterval(task)
    if (!interval || !isToday(interval.start)) return []
    planned.add(task.id)
    return [{ id: task.id, title: task.title, ...interval }]
  })
  const picked = new Set(focusOpen)
  const dueToday = open.filter((task) => {
    const due = dueDateOf(task)
    return due && isToday(due) && !planned.has(task.id) && !picked.has(task)
  })
  return { taskBlocks, dueToday }
}
