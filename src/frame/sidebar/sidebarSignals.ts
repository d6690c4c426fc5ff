import type { CalendarOccurrence } from '@/calendar/days/recurrence.ts'
import { dayKey, minutesOfDay, parseDateValue } from '@/dates/dates.ts'
import type { HabitWithStats, TimeOfDay } from '@/habits/habit.ts'
import type { Task } from '@/tasks/task.ts'
import type { DayPhase } from '@/dates/dayPhase.ts'

/** Why a screen wants attention now. */
export type SidebarSignal = { readonly count: number; readonly reason: string }
/** By the id of the navigation item that shows it; without an entry an item is quiet. */
export type SidebarSignals = {
  readonly [id in 'today' | 'tasks' | 'calendar' | 'habits' | 'momentum' | 'grove']?: SidebarSignal
}

type SignalTask = Pick<Task, 'title' | 'status' | 'due_at' | 'focus_date'>
type SignalEvent = Pick<CalendarOccurrence, 'title' | 'start' | 'allDay'>
type SignalHabit = Pick<HabitWithStats, 'title' | 'time_of_day' | 'completedToday'> & {
  readonly status?: HabitWithStats['status'] | null
  readonly stats: Pick<HabitWithStats['stats'], 'dueToday' | 'todayKind'>
}

export type MomentumFacts = {
  readonly enabled: boolean
  readonly unseenBadges: number
  readonly claimableQuests: number
  readonly thirstyPlants: number
  readonly giftReady: boolean
}
type GroveFacts = { readonly enabled: boolean; readonly requests: number; readonly invites: number }

export const momentumSignalDefaults: MomentumFacts = {
  enabled: false,
  unseenBadges: 0,
  claimableQuests: 0,
  thirstyPlants: 0,
  giftReady: false,
}
const groveDefaults: GroveFacts = { enabled: false, requests: 0, invites: 0 }

const taskWindow = { past: 30, ahead: 60 } as const
const eventWindow = 30
const eventWindowInFocus = 10

const minutesUntil = (time: Date, now: Date): number => Math.round((time.getTime() - now.getTime()) / 60_000)

export function inMinutesText(minutes: number): string {
  if (minutes <= 0) return 'now'
  if (minutes < 60) return `in ${minutes} min`
  const rest = minutes % 60
  return `in ${Math.floor(minutes / 60)} h${rest ? ` ${rest} min` : ''}`
}

export const todaySignal = (phase: DayPhase, dayClosed: boolean): SidebarSignal | null =>
  phase === 'evening' && !dayClosed ? { count: 1, reason: 'Time to close your day' } : null

export function tasksSignal(tasks: readonly SignalTask[], now: Date): SidebarSignal | null {
  const today = dayKey(now)
  const due = tasks
    .flatMap((task) => {
      if (task.focus_date !== today || task.status === 'completed') return []
      const time = parseDateValue(task.due_at)
      return time ? [{ title: task.title, minutes: minutesUntil(time, now) }] : []
    })
    .filter(({ minutes }) => minutes >= -taskWindow.past && minutes <= taskWindow.ahead)
    .sort((a, b) => a.minutes - b.minutes)
  const first = due[0]
  if (!first) return null
  const when = first.minutes <= 0 ? 'is due now' : `is due ${inMinutesText(first.minutes)}`
  const others = due.length > 1 ? `, and ${due.length - 1} more` : ''
  return { count: due.length, reason: `${first.title || 'A task'} ${when}${others}` }
}

export function eventsSignal(
  events: readonly SignalEvent[],
  now: Date,
  within: number = eventWindow,
): SidebarSignal | null {
  const soon = events
    .filter((event) => !event.allDay)
    .map((event) => ({ title: event.title, minutes: minutesUntil(event.start, now) }))
    .filter(({ minutes }) => minutes >= 0 && minutes <= within)
    .sort((a, b) => a.minutes - b.minutes)
  const first = soon[0]
  if (!first) return null
  const when = first.minutes <= 0 ? 'is starting now' : inMinutesText(first.minutes)
  const others = soon.length > 1 ? `, and ${soon.length - 1} more soon after` : ''
  return { count: soon.length, reason: `${first.title || 'An event'} ${when}${others}` }
}

export function partOfDay(now: Date): Exclude<TimeOfDay, 'anytime'> {
  const hour = now.getHours()
  return hour < 12 ? 'morning' : hour < 18 ? 'afternoon' : 'evening'
}

export function habitsSignal(habits: readonly SignalHabit[], now: Date): SidebarSignal | null {
  const part = partOfDay(now)
  const waiting = habits.filter(
    ({ status, stats, completedToday, time_of_day }) =>
      (status ?? 'active') === 'active' &&
      stats.dueToday &&
      !completedToday &&
      stats.todayKind !== 'skip' &&
      time_of_day === part,
  )
  const first = waiting[0]
  if (!first) return null
  const title = first.title || 'A habit'
  const reason =
    waiting.length === 1
      ? `${title} is waiting for a check-in`
      : `${title} and ${waiting.length - 1} more are waiting for a check-in`
  return { count: waiting.length, reason }
}

type Part = readonly [count: number, one: string, many: string]

const joinParts = (parts: readonly Part[]): SidebarSignal | null => {
  const told = parts.filter(([count]) => count > 0)
  if (told.length === 0) return null
  return {
    count: told.reduce((sum, [count]) => sum + count, 0),
    reason: told.map(([count, one, many]) => (count === 1 ? one : many)).join('. '),
  }
}

export function momentumSignal(facts: MomentumFacts): SidebarSignal | null {
  if (!facts.enabled) return null
  const { unseenBadges: badges, claimableQuests: quests, thirstyPlants: plants } = facts
  return joinParts([
    [badges, 'A new badge is waiting', `${badges} new badges are waiting`],
    [quests, 'A quest is ready to claim', `${quests} quests are ready to claim`],
    [plants, 'A plant in your garden is thirsty', `${plants} plants in your garden are thirsty`],
    [facts.giftReady ? 1 : 0, "Today's seed is waiting in your garden", ''],
  ])
}

export function groveSignal({ enabled, requests, invites }: GroveFacts): SidebarSignal | null {
  if (!enabled) return null
  return joinParts([
    [requests, 'Someone wants to grow with you', `${requests} people want to grow with you`],
    [invites, 'You have an invite', `You have ${invites} invites`],
  ])
}

type SidebarFacts = {
  readonly now: Date
  readonly phase?: DayPhase
  readonly dayClosed?: boolean
  readonly quietNow?: boolean
  /** A focus session runs; a break does not count. */
  readonly focusSession?: boolean
  readonly tasks?: readonly SignalTask[]
  readonly events?: readonly SignalEvent[]
  readonly habits?: readonly SignalHabit[]
  readonly momentum?: MomentumFacts
  readonly grove?: GroveFacts
}

/** Quiet hours silence everything; a focus session lets only an event through that is about to start. */
export function computeSidebarSignals({
  now,
  phase = 'day',
  dayClosed = false,
  quietNow = false,
  focusSession = false,
  tasks = [],
  events = [],
  habits = [],
  momentum = momentumSignalDefaults,
  grove = groveDefaults,
}: SidebarFacts): SidebarSignals {
  if (quietNow) return {}
  const found = focusSession
    ? { calendar: eventsSignal(events, now, eventWindowInFocus) }
    : {
        today: todaySignal(phase, dayClosed),
        tasks: tasksSignal(tasks, now),
        calendar: eventsSignal(events, now),
        habits: habitsSignal(habits, now),
        momentum: momentumSignal(momentum),
        grove: groveSignal(grove),
      }
  return Object.fromEntries(Object.entries(found).filter(([, signal]) => signal !== null))
}

export type DayGlyph = 'sunrise' | 'sun' | 'sunset' | 'moon'

export function sidebarGlyph(now: Date, phase: DayPhase): DayGlyph {
  const minute = minutesOfDay(now)
  if (minute < 5 * 60 || (phase === 'evening' && minute >= 21 * 60)) return 'moon'
  return phase === 'morning' ? 'sunrise' : phase === 'evening' ? 'sunset' : 'sun'
}
