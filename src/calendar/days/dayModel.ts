import { addDays, startOfDay } from 'date-fns'
import { dayKey, parseDateValue } from '@/dates/dates.ts'
import type { Goal, GoalPhase } from '@/goals/goal.ts'
import type { Habit } from '@/habits/habit.ts'
import type { CalendarLayer } from '@/settings/defaultSettings.ts'
import type { Task } from '@/tasks/task.ts'
import type { CalendarEvent, FocusSessionRow, OpenStep, RestBlock } from '../calendarService.ts'
import { dayLoad, restMinutesOfDay, type DayLoad, type DayRest } from './freeSlot.ts'
import { holidayOn } from './holidays.ts'
import { expandOccurrences } from './recurrence.ts'
import type { CalendarItem, CalendarItemKind, HabitDot } from './calendarItem.ts'
import { datedTasks, eventItem, goalItems, habitDots, habitsItem, taskItems } from './itemsOfRows.ts'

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
  readonly milestones: readonly GoalPhase[]
  readonly datedSteps: readonly OpenStep[]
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
  const [from, to] = [first.getTime(), end.getTime()]
  const isShown = (date: Date) => date.getTime() >= from && date.getTime() < to
  const add = (item: CalendarItem) => {
    if (isShown(item.start)) (item.allDay ? allDayByDay : timedByDay).add(item.start, item)
  }

  if (isOn('tasks'))
    for (const task of datedTasks(sources.tasks)) taskItems(task, today, isShown).forEach(add)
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

    const dots = habitDots(habits, day, key, todayKey)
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
