import { addDays, format } from 'date-fns'
import { dayKey, startOfMondayWeek } from '@/dates/dates.ts'
import { timeOfDayOf, timesOfDay, weekdayShortNames, type HabitWithStats, type TimeOfDay } from '../habit.ts'
import { isScheduledOn, parseSchedule, scheduleLabel } from '../habitSchedule.ts'

export function currentDayPart(now: Date): Exclude<TimeOfDay, 'anytime'> {
  const hour = now.getHours()
  return hour < 12 ? 'morning' : hour < 17 ? 'afternoon' : 'evening'
}

export function habitsGreeting(now: Date): string {
  if (now.getDate() === 1) return `A new month. ${format(now, 'MMMM')} is a fresh start.`
  if (now.getDay() === 1) return 'Monday: a fresh start for the week.'
  return 'Small steps, on the right days.'
}

/** The next of the coming seven days on which the habit is due; null for weekly habits. */
export function nextScheduledLabel(habit: HabitWithStats, now: Date): string | null {
  const next = [1, 2, 3, 4, 5, 6, 7]
    .map((ahead) => addDays(now, ahead))
    .find((day) => isScheduledOn(habit, day))
  return next ? `Next: ${weekdayShortNames[next.getDay()]}` : null
}

export function notTodayNote(habit: HabitWithStats, now: Date): string {
  const { done, target } = habit.stats.week
  return parseSchedule(habit).type === 'weekly'
    ? `${done}/${target} this week ✓`
    : (nextScheduledLabel(habit, now) ?? scheduleLabel(habit))
}

/** What the page shows of the habits today. */
export function habitDay(habits: readonly HabitWithStats[], allHabits: readonly HabitWithStats[]) {
  const isToday = ({ stats }: HabitWithStats) => stats.dueToday || stats.todayKind !== null
  const today = habits.filter(isToday)
  const ring = today.filter(({ stats }) => stats.todayKind !== 'skip')
  return {
    /** Without the habits that rest today. */
    ring,
    done: ring.filter((habit) => habit.completedToday).length,
    groups: timesOfDay
      .map((time) => ({
        ...time,
        habits: today.filter((habit) => timeOfDayOf(habit).id === time.id),
      }))
      .filter((group) => group.habits.length > 0),
    notToday: habits.filter((habit) => !isToday(habit)),
    paused: allHabits.filter((habit) => habit.status === 'paused'),
    archived: allHabits.filter((habit) => habit.status === 'archived'),
  }
}

/** Those whose streak has broken, until they are checked in again. */
export const brokenHabits = (habits: readonly HabitWithStats[]): readonly HabitWithStats[] =>
  habits.filter((habit) => habit.stats.broken && !habit.completedToday)

type Group = ReturnType<typeof habitDay>['groups'][number]

/** The groups up to so many habits in all. */
export function firstOfGroups(groups: readonly Group[], count: number): readonly Group[] {
  let left = count
  return groups.flatMap((group) => {
    const habits = group.habits.slice(0, left)
    left -= habits.length
    return habits.length > 0 ? [{ ...group, habits }] : []
  })
}

export type HabitDay = ReturnType<typeof habitDay>

export const reviewWeek = (now: Date): string => dayKey(startOfMondayWeek(now))
/** On Sunday and Monday, once there is a week to look back on. */
export const isReviewDue = (habits: readonly Pick<HabitWithStats, 'created_at'>[], now: Date): boolean =>
  now.getDay() <= 1 &&
  habits.some(({ created_at: made }) => !made || dayKey(new Date(made)) <= dayKey(addDays(now, -6)))

export function todayLines({ ring, done }: Pick<HabitDay, 'ring' | 'done'>): readonly [string, string?] {
  const open = ring.length - done
  if (ring.length === 0) return ['Nothing due today. Enjoy the rest.']
  if (open === 0) return [`${done === 1 ? 'Done' : `All ${done} done`}. That's who you are now.`]
  return [
    `${done} of ${ring.length} done`,
    open === 1 ? 'One to go. Even the two-minute version counts.' : 'Start with the easiest one.',
  ]
}
