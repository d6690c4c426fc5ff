import type { Goal, GoalPhase } from '@/goals/goal.ts'
import type { Task } from '@/tasks/task.ts'
import type { OpenStep } from '../calendarService.ts'
import type { DayRest, Interval } from './freeSlot.ts'
import type { CalendarOccurrence } from './recurrence.ts'

export type HabitDot = {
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
        readonly ref: { readonly goal: Goal; readonly milestone: GoalPhase }
      }
    | { readonly kind: 'target'; readonly ref: { readonly goal: Goal } }
    | { readonly kind: 'step'; readonly ref: OpenStep }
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

/** The habits of a day are a mark beside its name. */
export function withoutHabits(allDay: readonly CalendarItem[]) {
  const habits = allDay.find(({ kind }) => kind === 'habits')
  return { habits, others: allDay.filter((item) => item !== habits) }
}

export const isWeekend = (day: Date): boolean => day.getDay() % 6 === 0
