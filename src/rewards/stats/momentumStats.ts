import { dayKey, dayOfKey, startOfMondayWeek } from '@/dates/dates.ts'
import { goalStatusBucket } from '@/goals/goalRules.ts'
import { addDays, differenceInCalendarDays } from 'date-fns'
import { activeDaysOf, bestShowUpStreak, showUpStreak } from './activeDays.ts'
import { countDays, emptyDay, numberOf, taskKeyOf, type CountedDays, type DayRows } from './dayCounters.ts'
import {
  allCheckedInRule,
  bestHabitStreak,
  dueHabits,
  isActiveHabit,
  type AllCheckedIn,
  type MomentumHabit,
} from './habitHistory.ts'

/** Everything of the user's history that the rewards look at. */
export type MomentumRows = DayRows & {
  readonly tasks: readonly { readonly planned_start: string | null }[]
  readonly habits: readonly MomentumHabit[]
  readonly goals: readonly { readonly status: string | null }[]
  readonly plants: number
  /** Things that stand in the room. */
  readonly roomPlaced: number
  /** Times that the user came back after a break. */
  readonly restarts: number
  readonly openSteps: number
}

export type MomentumOptions = {
  readonly now?: Date
  readonly freezes?: { readonly frozenDays?: readonly string[] }
  /** Day keys of the days that the user closed. */
  readonly closedDays?: readonly string[]
}

export type MomentumStats = {
  /** Of all time: what badges are earned with. */
  readonly stats: AllTimeStats
  /** What quests count. The reader of the database adds `planned`, the tasks picked for today. */
  readonly today: ReturnType<typeof statsOfToday> & {
    readonly closedToday: number
    readonly planned?: number
  }
  readonly week: ReturnType<typeof statsOfWeek>
  /** Which quests make sense at all. */
  readonly caps: QuestCaps
}
export type AllTimeStats = ReturnType<typeof statsOfActiveDays> &
  ReturnType<typeof statsOfDays> &
  ReturnType<typeof statsOfRows> & {
    readonly bestHabitStreak: number
    readonly closedDays: number
    readonly perfectDays: number
  }
/** What a badge can ask for. */
export type BadgeStat = Exclude<keyof AllTimeStats, 'activeDays'>
export type QuestCaps = {
  /** A habit is due today; weekly ones are due on no day. */
  readonly habitDue: boolean
  readonly habits2: boolean
  /** Three days of this week have two habits due. */
  readonly perfectWeek: boolean
  readonly goalsOpen: boolean
}

const sum = (values: readonly number[]): number => values.reduce((total, value) => total + value, 0)
const highest = (values: readonly number[]): number =>
  values.reduce((best, value) => Math.max(best, value), 0)
const isDecember = (key: string): boolean => key.slice(5, 7) === '12'

export function momentumStats(
  rows: MomentumRows,
  { now = new Date(), freezes, closedDays = [] }: MomentumOptions = {},
): MomentumStats {
  const counted = countDays(rows)
  const active = activeDaysOf(counted.days)
  const dueOn = dueHabits(rows.habits, dayKey(now))
  const allCheckedIn = allCheckedInRule(dueOn)
  const perfectDays = [...counted.days]
    .filter(([key, { habits }]) => habits.size > 0 && allCheckedIn(key, habits, 2))
    .map(([key]) => key)
  const fullDays = daysOfWeek(now).filter((key) => dueOn(key).length >= 2)
  return {
    stats: {
      ...statsOfActiveDays(active, freezes?.frozenDays, now),
      ...statsOfDays(counted),
      ...statsOfRows(rows),
      bestHabitStreak: bestHabitStreak(rows.habits, rows.habitLogs, now),
      closedDays: closedDays.length,
      perfectDays: perfectDays.length,
    },
    today: {
      ...statsOfToday(dayKey(now), counted.days, allCheckedIn),
      closedToday: closedDays.includes(dayKey(now)) ? 1 : 0,
    },
    week: statsOfWeek(now, counted.days, active, perfectDays),
    caps: {
      habitDue: dueOn(dayKey(now)).length > 0,
      habits2: rows.habits.filter(isActiveHabit).length >= 2,
      perfectWeek: fullDays.length >= 3,
      goalsOpen: rows.openSteps > 0,
    },
  }
}

const daysOfWeek = (now: Date): readonly string[] =>
  Array.from({ length: 7 }, (_, index) => dayKey(addDays(startOfMondayWeek(now), index)))

/** Whether a day is a Sunday and `sixth`, the sixth active day before it, the Monday of its week. */
function endsFullWeek(key: string, sixth: string | undefined): boolean {
  const day = dayOfKey(key)
  return day?.getDay() === 0 && dayKey(startOfMondayWeek(day)) === sixth
}

/** The only numbers that streak freezes change. */
export const streaksOf = (
  active: readonly string[],
  frozenDays: readonly string[] | undefined,
  now: Date,
) => ({
  showUpStreak: showUpStreak(active, frozenDays, now),
  bestShowUpStreak: bestShowUpStreak(active, frozenDays),
})

function statsOfActiveDays(active: readonly string[], frozenDays: readonly string[] | undefined, now: Date) {
  const first = dayOfKey(active[0] ?? '')
  return {
    activeDays: active,
    activeDayCount: active.length,
    ...streaksOf(active, frozenDays, now),
    fullWeeks: active.filter((key, index) => endsFullWeek(key, active[index - 6])).length,
    decemberDays: active.filter(isDecember).length,
    newYearDay: active.some((key) => key.endsWith('-01-01')) ? 1 : 0,
    firstWeekDays: first
      ? active.slice(0, 7).filter((key) => differenceInCalendarDays(dayOfKey(key)!, first) < 7).length
      : 0,
  }
}

function statsOfDays({ days, earlyTasks, focusSessions, fullSessions }: ReturnType<typeof countDays>) {
  const list = [...days.values()]
  return {
    earlyTasks,
    focusSessions,
    fullSessions,
    planDays: list.filter((day) => day.focusPick > 0).length,
    bestDayFocus: highest(list.map((day) => day.focusMin)),
    bestDayTasks: highest(list.map((day) => day.tasks.size)),
    bestDaySteps: highest(list.map((day) => day.steps)),
    decemberFocus: sum([...days].map(([key, day]) => (isDecember(key) ? day.focusMin : 0))),
  }
}

function statsOfRows(rows: MomentumRows) {
  const minutes = rows.sessions.map((session) => numberOf(session.duration_minutes))
  return {
    tasksDone: new Set(rows.completions.map(taskKeyOf)).size,
    plannedTasks: rows.tasks.filter((task) => task.planned_start).length,
    focusMinutes: sum(minutes),
    longestSession: highest(minutes),
    habitCheckins: rows.habitLogs.filter((log) => log.kind !== 'skip').length,
    goalsCreated: rows.goals.length,
    goalsAchieved: rows.goals.filter((goal) => goalStatusBucket(goal) === 'achieved').length,
    stepsDone: rows.steps.length,
    diaryDays: rows.diaryDays.length,
    notesCount: rows.notes.length,
    sketches: rows.notes.filter((note) => numberOf(note.has_sketch) === 1).length,
    wellnessCount: rows.wellness.length,
    wellnessKinds: new Set(rows.wellness.map(({ kind }) => kind)).size,
    wellnessMinutes: Math.floor(sum(rows.wellness.map(({ seconds }) => numberOf(seconds))) / 60),
    comebacks: rows.restarts,
    plantsPlanted: rows.plants,
    sectionsTried: [
      rows.completions.length + rows.tasks.length,
      rows.sessions.length,
      rows.habits.length,
      rows.goals.length,
      rows.notes.length,
      rows.diaryDays.length,
      rows.wellness.length,
      rows.events.length,
      rows.plants + rows.roomPlaced,
    ].filter((uses) => uses > 0).length,
  }
}

function statsOfToday(today: string, days: CountedDays, allCheckedIn: AllCheckedIn) {
  const day = days.get(today) ?? emptyDay()
  return {
    tasksDone: day.tasks.size,
    highTasksDone: day.high,
    focusTaskDone: day.focusPick,
    focusMinutes: day.focusMin,
    longestSession: day.longest,
    fullSessions: day.full,
    earlySessions: day.earlySessions,
    habitsChecked: day.habits.size,
    habitsAllDone: allCheckedIn(today, day.habits, 1) ? 1 : 0,
    wellness: day.wellness,
    breakAfter: day.breakAfter,
    diary: day.diary,
    notesToday: day.notes,
    stepsToday: day.steps,
    eventsToday: day.events,
  }
}

function statsOfWeek(
  now: Date,
  days: CountedDays,
  active: readonly string[],
  perfectDays: readonly string[],
) {
  const week = new Set(daysOfWeek(now))
  const isThisWeek = (key: string) => week.has(key)
  const list = [...days].filter(([key]) => isThisWeek(key)).map(([, day]) => day)
  return {
    focusMinutes: sum(list.map((day) => day.focusMin)),
    tasksDone: sum(list.map((day) => day.tasks.size)),
    habitsChecked: sum(list.map((day) => day.habits.size)),
    stepsDone: sum(list.map((day) => day.steps)),
    wellness: sum(list.map((day) => day.wellness)),
    diaryDays: sum(list.map((day) => day.diary)),
    perfectDays: perfectDays.filter(isThisWeek).length,
    showUpDays: active.filter(isThisWeek).length,
  }
}
