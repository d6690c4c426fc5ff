import { isSameDay } from 'date-fns'
import { countLabel, dayKey, parseDateValue } from '@/dates/dates.ts'
import type { Goal, GoalPhase } from '@/goals/goal.ts'
import { goalStatusBucket } from '@/goals/goalRules.ts'
import type { Habit } from '@/habits/habit.ts'
import { habitLogsByDay, isCheckedInKind } from '@/habits/habitDays.ts'
import { scheduleHistory } from '@/habits/scheduleHistory.ts'
import { onceForEach } from '@/store/onceForEach.ts'
import { dueDateOf, isTaskDone, type Task } from '@/tasks/task.ts'
import type { OpenStep } from '../calendarService.ts'
import { plannedInterval, type Interval } from './freeSlot.ts'
import type { CalendarOccurrence } from './recurrence.ts'
import type { CalendarItem, HabitDot } from './calendarItem.ts'

/** A task at the time for which it is planned. */
export const plannedItem = (task: Task, { start, end }: Interval): CalendarItem => ({
  start,
  end,
  id: `t-${task.id}`,
  kind: 'task',
  title: task.title,
  sub: task.category ?? '',
  color: 'blue',
  done: isTaskDone(task),
  movable: true,
  resizable: true,
  ref: task,
})

type DatedTask = { readonly task: Task; readonly planned: Interval | null; readonly due: Date | null }

const datesOf = onceForEach((task: Task): DatedTask | null => {
  const planned = plannedInterval(task)
  const due = isTaskDone(task) ? null : dueDateOf(task)
  return planned || due ? { task, planned, due } : null
})

/** The tasks that stand on some day: the others are not looked at when the calendar turns. */
export const datedTasks = onceForEach((tasks: readonly Task[]) =>
  tasks.flatMap((task) => datesOf(task) ?? []),
)

export function taskItems(
  { task, planned, due }: DatedTask,
  today: Date,
  isShown: (date: Date) => boolean,
): CalendarItem[] {
  const items: CalendarItem[] = []
  if (planned && isShown(planned.start)) items.push(plannedItem(task, planned))
  if (due && isShown(due) && !(planned && isSameDay(planned.start, due))) {
    const late = due < today
    items.push({
      id: `d-${task.id}`,
      kind: 'due',
      title: task.title,
      label: task.title,
      tooltip: late ? `Needs a new date: ${task.title}. Drag it onto a time.` : `Due: ${task.title}`,
      color: late ? 'amber' : 'coral',
      late,
      allDay: true,
      start: due,
      end: due,
      ref: task,
    })
  }
  return items
}

export function eventItem(occurrence: CalendarOccurrence): CalendarItem {
  const free = !occurrence.recurring && !occurrence.allDay
  return {
    id: `e-${occurrence.occKey}`,
    kind: 'event',
    title: occurrence.title,
    sub: occurrence.place ?? '',
    color: occurrence.color || 'violet',
    start: occurrence.start,
    end: occurrence.end,
    allDay: occurrence.allDay,
    recurring: occurrence.recurring,
    movable: free,
    resizable: free,
    ref: occurrence,
  }
}

export function goalItems({
  goals,
  milestones,
  datedSteps,
}: {
  readonly goals: readonly Goal[]
  readonly milestones: readonly GoalPhase[]
  readonly datedSteps: readonly OpenStep[]
}): CalendarItem[] {
  const goalById = new Map(goals.map((goal) => [goal.id, goal]))
  const items: CalendarItem[] = []
  for (const milestone of milestones) {
    const deadline = parseDateValue(milestone.deadline)
    const goal = goalById.get(milestone.goal_id)
    if (!deadline || !goal || goalStatusBucket(goal) === 'achieved') continue
    items.push({
      id: `m-${milestone.id}`,
      kind: 'milestone',
      title: milestone.title,
      label: milestone.title,
      tooltip: `Milestone of ${goal.title}`,
      emoji: '🏁',
      color: goal.color || 'blue',
      done: milestone.status === 'completed',
      allDay: true,
      start: deadline,
      end: deadline,
      ref: { goal, milestone },
    })
  }
  for (const goal of goals) {
    const deadline = parseDateValue(goal.deadline)
    if (!deadline || goalStatusBucket(goal) !== 'active') continue
    items.push({
      id: `g-${goal.id}`,
      kind: 'target',
      title: goal.title,
      label: goal.title,
      tooltip: `Target: ${goal.title}`,
      emoji: goal.emoji || '🎯',
      color: goal.color || 'blue',
      allDay: true,
      start: deadline,
      end: deadline,
      ref: { goal },
    })
  }
  for (const step of datedSteps) {
    const due = parseDateValue(step.due_at)
    if (!due || step.done || step.task_id) continue
    items.push({
      id: `s-${step.id}`,
      kind: 'step',
      title: step.title,
      tooltip: `Step of ${step.goal_title}`,
      emoji: step.goal_emoji,
      color: step.goal_color || 'violet',
      allDay: true,
      start: due,
      end: due,
      ref: step,
    })
  }
  return items
}

const historyOf = onceForEach((habit: Habit) => {
  const created = parseDateValue(habit.created_at)
  return { since: created ? dayKey(created) : '', logs: habitLogsByDay(habit) }
})

/** The habits of a day: scheduled then, by what their schedule was, or checked in all the same. */
export const habitDots = (habits: readonly Habit[], day: Date, key: string, today: string): HabitDot[] =>
  habits.flatMap((habit) => {
    const { since, logs } = historyOf(habit)
    const done = isCheckedInKind(logs.get(key))
    if (since > key || !(done || scheduleHistory(habit, today).isDue(key, day.getDay()))) return []
    return [{ id: habit.id, color: habit.color || 'teal', done, title: habit.title }]
  })

export function habitsItem(
  dots: readonly HabitDot[],
  day: Date,
  key: string,
  isFuture: boolean,
): CalendarItem {
  const done = dots.filter((dot) => dot.done).length
  const count = countLabel(dots.length, 'habit')
  return {
    id: `h-${key}`,
    kind: 'habits',
    title: 'Habits',
    label: isFuture ? count : `${done} of ${count}`,
    short: `${done}/${dots.length}`,
    tooltip: isFuture ? `${count} scheduled` : `Habits: ${done} of ${dots.length} done`,
    color: 'teal',
    done: !isFuture && done === dots.length,
    allDay: true,
    start: day,
    end: day,
    ref: { dots, day },
  }
}
