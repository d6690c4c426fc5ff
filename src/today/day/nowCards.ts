import type { CalendarOccurrence } from '@/calendar/days/recurrence.ts'
import type { HabitWithStats } from '@/habits/habit.ts'
import type { Task } from '@/tasks/task.ts'
import type { DayPhase } from '@/dates/dayPhase.ts'
import { startsInLabel } from './words.ts'

type Words = {
  /** Unique in a list. */
  readonly id: string
  readonly eyebrow: string
  readonly title: string
  readonly detail: string
  readonly actionLabel: string
}
/** One suggestion for this moment. */
export type NowCard = Words &
  (
    | { readonly kind: 'timer' | 'clear'; readonly action: 'openFocus' }
    | { readonly kind: 'event'; readonly action: 'openCalendar' }
    | { readonly kind: 'close'; readonly action: 'closeDay' }
    | { readonly kind: 'closed'; readonly action: 'reopenDay' }
    | { readonly kind: 'plan'; readonly action: 'plan' }
    | { readonly kind: 'task'; readonly action: 'focusTask'; readonly payload: Task }
    | { readonly kind: 'habit'; readonly action: 'checkHabit'; readonly payload: HabitWithStats }
  )

/** What the cards read of an event's showing. */
export type NowEvent = Pick<
  CalendarOccurrence,
  'id' | 'title' | 'place' | 'start' | 'end' | 'allDay' | 'occKey'
>

export type NowFacts = {
  readonly now: Date
  readonly phase: DayPhase
  /** A running session; `left` is MM:SS. */
  readonly timer: { readonly left: string; readonly taskTitle: string | null } | null
  /** Today's. */
  readonly events: readonly NowEvent[]
  /** The open focus tasks of the day that is being lived, the first one first. */
  readonly focusOpen: readonly Task[]
  readonly focusDoneCount: number
  /** All open tasks. */
  readonly pendingCount: number
  /** Those that fit the phase. */
  readonly habitsDue: readonly HabitWithStats[]
  /** False on the first day with the application, as long as nothing is planned or done. */
  readonly hasDayToClose: boolean
  readonly closedToday: boolean
  readonly isNextDayPlanned: boolean
}

const soonMinutes = 30
const minutesUntil = (date: Date, now: Date) => Math.trunc((date.getTime() - now.getTime()) / 60_000)

function timerCard({ timer }: NowFacts): NowCard[] {
  if (!timer) return []
  return [
    {
      id: 'timer',
      kind: 'timer',
      eyebrow: 'Focusing now',
      title: timer.taskTitle || 'Focus session',
      detail: `${timer.left} left. Keep going, the rest can wait.`,
      action: 'openFocus',
      actionLabel: 'Open focus',
    },
  ]
}

function eventCard({ events, now }: NowFacts): NowCard[] {
  const near = events
    .filter(({ allDay, start, end }) => !allDay && end > now && minutesUntil(start, now) <= soonMinutes)
    .toSorted((a, b) => a.start.getTime() - b.start.getTime())
  const current = near.findLast(({ start }) => start <= now)
  const coming = near.find(({ start }) => start > now)
  // A talk within a long conference is the next thing, also while the conference runs.
  const next = current && coming && coming.start >= current.end ? current : (coming ?? current)
  if (!next) return []
  const hasStarted = next.start <= now
  const advice = hasStarted ? 'Give it your full attention.' : 'A good moment to wrap up what you are doing.'
  return [
    {
      id: `event-${next.occKey || next.id}`,
      kind: 'event',
      eyebrow: hasStarted ? 'Happening now' : `Starts ${startsInLabel(minutesUntil(next.start, now))}`,
      title: next.title || 'Event',
      detail: next.place ? `At ${next.place}.` : advice,
      action: 'openCalendar',
      actionLabel: 'Open calendar',
    },
  ]
}

function endOfDayCard({ phase, hasDayToClose, closedToday, isNextDayPlanned }: NowFacts): NowCard[] {
  if (phase !== 'evening') return []
  if (closedToday)
    return [
      {
        id: 'closed',
        kind: 'closed',
        eyebrow: 'Day closed',
        title: 'You can switch off now.',
        detail: isNextDayPlanned
          ? 'Tomorrow is planned. Anything else can wait until then.'
          : 'Anything else can wait until tomorrow.',
        action: 'reopenDay',
        actionLabel: 'Look again',
      },
    ]
  if (!hasDayToClose) return []
  return [
    {
      id: 'close',
      kind: 'close',
      eyebrow: 'End of the day',
      title: 'Close your day',
      detail: 'Two minutes: see what you got done, move the rest to tomorrow, and let it go.',
      action: 'closeDay',
      actionLabel: 'Close your day',
    },
  ]
}

function planCard(facts: NowFacts): NowCard[] {
  const { phase, focusOpen, focusDoneCount, pendingCount } = facts
  if (focusOpen.length > 0 || pendingCount === 0 || endOfDayCard(facts).length > 0) return []
  const hasDone = focusDoneCount > 0
  return [
    {
      id: 'plan',
      kind: 'plan',
      eyebrow: hasDone ? 'Nice work so far' : phase === 'morning' ? 'Plan your day' : 'No plan yet',
      title: hasDone ? 'Pick what comes next' : 'Pick up to 3 things for today',
      detail: 'A short list gets done. A long one gets avoided.',
      action: 'plan',
      actionLabel: "Pick today's three",
    },
  ]
}

const taskCards = ({ focusOpen }: NowFacts): NowCard[] =>
  focusOpen.slice(0, 3).map((task, index) => {
    const advice = 'Just start; the first five minutes are the hardest.'
    return {
      id: `task-${task.id}`,
      kind: 'task',
      eyebrow: index === 0 ? 'Your next task' : 'Or this one',
      title: task.title,
      detail: task.estimated_minutes ? `About ${task.estimated_minutes} min. ${advice}` : advice,
      action: 'focusTask',
      actionLabel: 'Start focus on this',
      payload: task,
    }
  })

const habitCards = ({ habitsDue }: NowFacts): NowCard[] =>
  habitsDue
    .filter((habit) => !habit.completedToday)
    .slice(0, 2)
    .map((habit) => ({
      id: `habit-${habit.id}`,
      kind: 'habit',
      ...(habit.stats.missedLast
        ? {
            eyebrow: "Don't miss twice",
            detail: `${habit.title} was missed last time. Today's tiny version keeps it alive.`,
          }
        : { eyebrow: 'A small habit', detail: `Two minutes for ${habit.title.toLowerCase()}.` }),
      title: habit.tiny_version || habit.title,
      action: 'checkHabit',
      actionLabel: 'Check in',
      payload: habit,
    }))

const clearCard: NowCard = {
  id: 'clear',
  kind: 'clear',
  eyebrow: 'All clear',
  title: 'Nothing pressing right now.',
  detail: 'Start a free focus session, or take a real break.',
  action: 'openFocus',
  actionLabel: 'Start a focus session',
}

/** The suggestions for this moment, the most useful one first; there is always one. */
export function buildNowCards(facts: NowFacts): readonly NowCard[] {
  const cards = [timerCard, eventCard, endOfDayCard, planCard, taskCards, habitCards].flatMap((build) =>
    build(facts),
  )
  return cards.length > 0 ? cards : [clearCard]
}
