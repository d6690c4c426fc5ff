import { addDays, isSameDay, startOfDay } from 'date-fns'
import { countLabel, dayKey, parseDateValue } from '@/dates/dates.ts'
import type { Goal, MilestoneSummary } from '@/goals/goal.ts'
import { goalStatusBucket } from '@/goals/goalRules.ts'
import type { Habit } from '@/habits/habit.ts'
import { habitLogsByDay, isCheckedInKind } from '@/habits/habitDays.ts'
import { isScheduledOn } from '@/habits/habitSchedule.ts'
import type { CalendarLayer } from '@/settings/defaultSettings.ts'
import { onceForEach } from '@/store/onceForEach.ts'
import { dueDateOf, isTaskDone, type Task } from '@/tasks/task.ts'
import type { CalendarEvent, CalendarStep, FocusSessionRow, RestBlock } from '../calendarService.ts'
import {
  dayLoad,
  plannedInterval,
  restMinutesOfDay,
  type DayLoad,
  type DayRest,
  type Interval,
} from './freeSlot.ts'
import { holidayOn } from './holidays.ts'
import { expandOccurrences, type CalendarOccurrence } from './recurrence.ts'

type HabitDot = {
  readonly id: string
  readonly color: string
  readonly done: boolean
  readonly title: string
}

type ItemLook = Interval & {
  /** Unique among the shown items. */
  readonly id: string
  readonly title: string
  /** The text of an all-day chip where it differs from the title. */
  readonly label?: string
  /** The text of a month cell. */
  readonly short?: string
  /** Second line of a timed block. */
  readonly sub?: string
  readonly tooltip?: string
  readonly emoji?: string | null
  /** One of the eight colour names; "blue" when missing. */
  readonly color?: string | null
  readonly allDay?: boolean
  readonly done?: boolean
  readonly late?: boolean
  readonly movable?: boolean
  readonly resizable?: boolean
  readonly recurring?: boolean
  /** Set by the overlap layout. */
  readonly col?: number
  readonly cols?: number
  readonly cluster?: number
}

/** One drawable thing of the calendar, and what it stands for. */
export type CalendarItem = ItemLook &
  (
    | { readonly kind: 'task' | 'due'; readonly ref: Task }
    | { readonly kind: 'event'; readonly ref: CalendarOccurrence }
    | {
        readonly kind: 'milestone'
        readonly ref: { readonly goal: Goal; readonly milestone: MilestoneSummary }
      }
    | { readonly kind: 'target'; readonly ref: { readonly goal: Goal } }
    | { readonly kind: 'step'; readonly ref: CalendarStep }
    | { readonly kind: 'habits'; readonly ref: { readonly dots: readonly HabitDot[]; readonly day: Date } }
    | { readonly kind: 'rest'; readonly ref: DayRest }
    | {
        readonly kind: 'more'
        readonly ref?: undefined
        readonly hidden: readonly CalendarItem[]
        readonly all: readonly CalendarItem[]
      }
  )
export type CalendarItemKind = CalendarItem['kind']

export type SessionBar = {
  readonly id: string
  readonly start: Date
  readonly minutes: number
  readonly task_title: string | null
  readonly task_id: string | null
}

type ByDay<T> = ReadonlyMap<string, T>
/** Everything that the shown days draw, each map by day key. */
export type CalendarDayMaps = {
  readonly timedByDay: ByDay<readonly CalendarItem[]>
  readonly allDayByDay: ByDay<readonly CalendarItem[]>
  readonly sessionsByDay: ByDay<readonly SessionBar[]>
  readonly restByDay: ByDay<readonly DayRest[]>
  readonly loadByDay: ByDay<DayLoad>
  readonly holidaysByDay: ByDay<string>
  readonly freshByDay: ByDay<FreshStart>
  readonly habitDotsByDay: ByDay<readonly HabitDot[]>
}

/** A layer that is missing is on. */
type CalendarLayers = { readonly [Layer in CalendarLayer]?: boolean }

export type CalendarSources = {
  readonly tasks: readonly Task[]
  readonly events: readonly CalendarEvent[]
  readonly milestones: readonly MilestoneSummary[]
  readonly datedSteps: readonly CalendarStep[]
  readonly sessions: readonly FocusSessionRow[]
  readonly rest: readonly RestBlock[]
  /** The active habits. */
  readonly habits: readonly Habit[]
  readonly goals: readonly Goal[]
  /** Local midnights, in order. */
  readonly days: readonly Date[]
  readonly layers?: CalendarLayers
  readonly workStart?: string
  readonly workEnd?: string
  readonly now: Date
}

export type FreshStart = 'New month' | 'New week'

const shortestSessionMinutes = 5

export const allDayKindOrder: Readonly<Partial<Record<CalendarItemKind, number>>> = {
  target: 0,
  milestone: 1,
  due: 2,
  step: 3,
  event: 4,
  habits: 5,
}
const allDayRank = (item: CalendarItem) => allDayKindOrder[item.kind] ?? 9

export function freshStartMark(day: Date, holiday?: unknown): FreshStart | null {
  if (day.getDate() === 1) return 'New month'
  return !holiday && day.getDay() === 1 ? 'New week' : null
}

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

const timesOf = onceForEach((task: Task) => ({
  planned: plannedInterval(task),
  due: isTaskDone(task) ? null : dueDateOf(task),
}))

function taskItems(task: Task, today: Date, isShown: (date: Date) => boolean): CalendarItem[] {
  const items: CalendarItem[] = []
  const { planned, due } = timesOf(task)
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

function goalItems({ goals, milestones, datedSteps }: CalendarSources): CalendarItem[] {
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

/** The habits of a day: scheduled then, or checked in all the same. */
const habitDots = (habits: readonly Habit[], day: Date, key: string): HabitDot[] =>
  habits.flatMap((habit) => {
    const { since, logs } = historyOf(habit)
    const done = isCheckedInKind(logs.get(key))
    if (since > key || !(done || isScheduledOn(habit, day))) return []
    return [{ id: habit.id, color: habit.color || 'teal', done, title: habit.title }]
  })

function habitsItem(dots: readonly HabitDot[], day: Date, key: string, isFuture: boolean): CalendarItem {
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

class ListByDay<T> extends Map<string, T[]> {
  add(date: Date, value: T): void {
    const key = dayKey(date)
    const list = this.get(key)
    if (list) list.push(value)
    else this.set(key, [value])
  }
}

/** The focus sessions long enough to be seen. */
export function sessionBars({
  sessions,
  days,
  layers,
}: Pick<CalendarSources, 'sessions' | 'days' | 'layers'>): ByDay<readonly SessionBar[]> {
  const bars = new ListByDay<SessionBar>()
  if (layers?.focus === false) return bars
  const shown = new Set(days.map((day) => dayKey(day)))
  for (const { id, start_at, duration_minutes, task_title, task_id } of sessions) {
    const start = parseDateValue(start_at)
    const minutes = Number(duration_minutes) || 0
    if (start && shown.has(dayKey(start)) && minutes >= shortestSessionMinutes)
      bars.add(start, { id, start, minutes, task_title, task_id })
  }
  return bars
}

/** Sorts every source into the shown days. */
export function buildCalendarDays(sources: CalendarSources): CalendarDayMaps {
  const { days, layers = {}, rest, workStart, workEnd, now } = sources
  const isOn = (layer: CalendarLayer) => layers[layer] !== false
  const today = startOfDay(now)
  const todayKey = dayKey(now)

  const timedByDay = new ListByDay<CalendarItem>()
  const allDayByDay = new ListByDay<CalendarItem>()
  const restByDay = new Map<string, DayRest[]>()
  const loadByDay = new Map<string, DayLoad>()
  const holidaysByDay = new Map<string, string>()
  const freshByDay = new Map<string, FreshStart>()
  const habitDotsByDay = new Map<string, HabitDot[]>()
  const maps = {
    timedByDay,
    allDayByDay,
    sessionsByDay: sessionBars(sources),
    restByDay,
    loadByDay,
    holidaysByDay,
    freshByDay,
    habitDotsByDay,
  }
  const [first] = days
  const last = days.at(-1)
  if (!first || !last) return maps

  const end = addDays(startOfDay(last), 1)
  const isShown = (date: Date) => date >= first && date < end
  const add = (item: CalendarItem) => {
    if (isShown(item.start)) (item.allDay ? allDayByDay : timedByDay).add(item.start, item)
  }

  if (isOn('tasks')) for (const task of sources.tasks) taskItems(task, today, isShown).forEach(add)
  if (isOn('events')) expandOccurrences(sources.events, first, end).map(eventItem).forEach(add)
  if (isOn('goals')) goalItems(sources).forEach(add)
  const habits = isOn('habits') ? sources.habits : []

  for (const day of days) {
    const key = dayKey(day)
    restByDay.set(key, restMinutesOfDay(rest, day))
    const holiday = isOn('holidays') ? holidayOn(key) : undefined
    if (holiday) holidaysByDay.set(key, holiday)
    const fresh = freshStartMark(day, holiday)
    if (fresh) freshByDay.set(key, fresh)

    const dots = habitDots(habits, day, key)
    if (dots.length > 0) {
      habitDotsByDay.set(key, dots)
      add(habitsItem(dots, day, key, key > todayKey))
    }
    const timed = timedByDay.get(key)
    timed?.sort((a, b) => a.start.getTime() - b.start.getTime() || a.end.getTime() - b.end.getTime())
    allDayByDay.get(key)?.sort((a, b) => allDayRank(a) - allDayRank(b))
    loadByDay.set(key, dayLoad({ day, busy: timed ?? [], rest, workStart, workEnd }))
  }
  return maps
}
