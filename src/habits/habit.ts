export type HabitStatus = 'active' | 'paused' | 'archived'
export type HabitLogKind = 'done' | 'more' | 'skip'
export type TimeOfDay = 'morning' | 'afternoon' | 'evening' | 'anytime'
export type HabitColor = (typeof habitColors)[number]

/** One check-in or rest day. */
export type HabitLog = {
  readonly id: string
  readonly habit_id: string
  readonly completed_at: string | null
  /** Empty counts as "done". */
  readonly kind: HabitLogKind | null
  /** Local day key; older rows have none and take the day of `completed_at`. */
  readonly day: string | null
}

/** What the rules need of a log. */
export type HabitDayLog = Pick<HabitLog, 'day' | 'kind'>

/** The columns that a caller may write. */
export type HabitFields = {
  readonly title: string
  readonly category: string | null
  readonly emoji: string | null
  readonly color: string | null
  readonly identity: string | null
  readonly tiny_version: string | null
  readonly full_version: string | null
  readonly cue_type: string | null
  readonly cue: string | null
  readonly place: string | null
  readonly schedule_type: string | null
  /** Weekday numbers joined by commas, 0 = Sunday. */
  readonly schedule_days: string | null
  readonly weekly_target: number | null
  readonly time_of_day: string | null
  readonly goal_id: string | null
  readonly status: HabitStatus
  readonly is_replacement: number | null
  readonly paused_at: string | null
  /** The habit-buddy item that this habit is linked to. */
  readonly shared_habit_id: string | null
}

export type Habit = HabitFields & {
  readonly id: string
  readonly created_at: string | null
  readonly updated_at: string | null
  readonly max_streak: number | null
  /** See `scheduleHistory`. */
  readonly past_schedules?: string | null
  readonly logs: readonly HabitDayLog[]
}

export type NewHabit = Partial<HabitFields> & { readonly title: string }
export type HabitPatch = Partial<HabitFields> & { readonly max_streak?: number }

export type HabitSchedule = {
  readonly type: 'daily' | 'weekdays' | 'weekly'
  readonly days: ReadonlySet<number>
  /** Check-ins wanted in a week. */
  readonly target: number
  readonly perWeek: number
}

export type HabitStats = {
  readonly streak: number
  readonly best: number
  readonly unit: 'day' | 'week'
  /** 0 to 1. */
  readonly strength: number
  readonly totalDone: number
  readonly todayKind: HabitLogKind | null
  /** The last scheduled day was missed and the one before it was not. */
  readonly missedLast: boolean
  /** The last two scheduled days were missed and there was a streak to lose. */
  readonly broken: boolean
  readonly dueToday: boolean
  readonly week: { readonly done: number; readonly target: number }
  /** Share of the due days of the last 30 days; null with fewer than 3 of them. */
  readonly rate30: number | null
}

export type HabitWithStats = Habit & {
  readonly stats: HabitStats
  readonly streak: number
  readonly maxStreak: number
  readonly completedToday: boolean
}

export type HabitDayState = 'future' | 'before' | HabitLogKind | 'miss' | 'off'
export type HeatmapCell = { readonly key: string; readonly state: HabitDayState; readonly date: Date }

export const habitColumns = [
  'title',
  'category',
  'emoji',
  'color',
  'identity',
  'tiny_version',
  'full_version',
  'cue_type',
  'cue',
  'place',
  'schedule_type',
  'schedule_days',
  'weekly_target',
  'time_of_day',
  'goal_id',
  'status',
  'is_replacement',
  'paused_at',
  'shared_habit_id',
] as const satisfies readonly (keyof HabitFields)[]

/** The first one is the default. */
export const habitColors = ['teal', 'blue', 'green', 'amber', 'coral', 'rose', 'violet', 'slate'] as const

export const streakMilestones: readonly number[] = [7, 21, 30, 66, 100]

/** Days of practice after which a habit counts as automatic. */
export const daysToAutomatic = 66

type PartOfDay = { readonly id: TimeOfDay; readonly label: string; readonly emoji: string }

export const timesOfDay: readonly [PartOfDay, PartOfDay, PartOfDay, PartOfDay] = [
  { id: 'morning', label: 'Morning', emoji: '🌅' },
  { id: 'afternoon', label: 'Afternoon', emoji: '☀️' },
  { id: 'evening', label: 'Evening', emoji: '🌙' },
  { id: 'anytime', label: 'Anytime', emoji: '⏳' },
]

/** The part of the day that a habit is planned for. */
export const timeOfDayOf = (habit: Pick<Habit, 'time_of_day'>) =>
  timesOfDay.find(({ id }) => id === habit.time_of_day) ?? timesOfDay[3]

export const weekdayShortNames: readonly string[] = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat']
export const weekdayPluralNames: readonly string[] = [
  'Sundays',
  'Mondays',
  'Tuesdays',
  'Wednesdays',
  'Thursdays',
  'Fridays',
  'Saturdays',
]
