import type { InboxItem } from '@bridge/grove.ts'
import { minutesToHhmm } from '@/dates/dates.ts'
import { isRecord } from '@/platform/index.ts'
import { formChanges } from '@/store/formChanges.ts'
import { iconForEmoji } from '@/ui/icons/emoji.ts'
import {
  habitColors,
  timeOfDayOf,
  type Habit,
  type HabitColor,
  type HabitFields,
  type HabitPatch,
  type NewHabit,
  type TimeOfDay,
} from '../habit.ts'
import { scheduleColumns } from '../habitSchedule.ts'
import { intentionSentence, minutesOfCue } from '../habitWords.ts'
import { commonRoutines, type LibraryHabit } from '../library/habitLibrary.ts'

export type CueType = 'after' | 'time' | 'urge'
export type ScheduleType = 'daily' | 'weekdays' | 'weekly'
export type HabitPath = 'good' | 'bad'

export type HabitDraft = {
  readonly emoji: string
  readonly color: HabitColor
  readonly title: string
  /** The two-minute version, which a check-in counts. */
  readonly tiny: string
  readonly full: string
  readonly identity: string
  readonly cueType: CueType
  /** The routine before the habit, or the urge. */
  readonly cue: string
  /** 24-hour clock, hh:mm; empty while `timeLabel` is no time that a clock shows. */
  readonly time: string
  /** The stored words of a time cue, until the time is chosen anew. */
  readonly timeLabel: string
  readonly place: string
  readonly scheduleType: ScheduleType
  /** Weekday numbers, 0 = Sunday. */
  readonly days: ReadonlySet<number>
  readonly target: number
  readonly timeOfDay: TimeOfDay
  readonly goalId: string
}

export const emptyHabitDraft: HabitDraft = {
  emoji: '🌱',
  color: 'teal',
  title: '',
  tiny: '',
  full: '',
  identity: '',
  cueType: 'after',
  cue: '',
  time: '07:00',
  timeLabel: '',
  place: '',
  scheduleType: 'daily',
  days: new Set([1, 2, 3, 4, 5]),
  target: 3,
  timeOfDay: 'anytime',
  goalId: '',
}

/** What nobody would like to type again. The rest has sound defaults, which change with the path. */
export const wordsOfDraft = ({ title, tiny, full, identity, cue, place }: HabitDraft): readonly string[] => [
  title,
  tiny,
  full,
  identity,
  cue,
  place,
]

const defaultDays = '1,2,3,4,5'
const knownColor = (color: unknown): HabitColor => habitColors.find((known) => known === color) ?? 'teal'
const knownSchedule = (type: unknown): ScheduleType =>
  type === 'weekdays' || type === 'weekly' ? type : 'daily'
const knownDays = (days: unknown): ReadonlySet<number> =>
  new Set(
    String(days || defaultDays)
      .split(',')
      .filter((day) => /^\s*[0-6]\s*$/.test(day))
      .map(Number),
  )
const knownTarget = (target: unknown): number => Math.min(7, Math.max(1, Math.round(Number(target)) || 3))

function timeOfCue(cue: string): string {
  const minutes = minutesOfCue(cue)
  return minutes === null ? '' : minutesToHhmm(minutes)
}

export const draftFromHabit = (habit: Habit): HabitDraft => ({
  emoji: habit.emoji || '🌱',
  color: knownColor(habit.color),
  title: habit.title,
  tiny: habit.tiny_version ?? '',
  full: habit.full_version ?? '',
  identity: habit.identity ?? '',
  cueType: habit.cue_type === 'time' || habit.cue_type === 'urge' ? habit.cue_type : 'after',
  cue: habit.cue_type === 'time' ? '' : (habit.cue ?? ''),
  time: habit.cue_type === 'time' && habit.cue ? timeOfCue(habit.cue) : emptyHabitDraft.time,
  timeLabel: habit.cue_type === 'time' ? (habit.cue ?? '') : '',
  place: habit.place ?? '',
  scheduleType: knownSchedule(habit.schedule_type),
  days: knownDays(habit.schedule_days),
  target: knownTarget(habit.weekly_target),
  timeOfDay: timeOfDayOf(habit).id,
  goalId: habit.goal_id ?? '',
})

export type HabitInvite = Extract<InboxItem, { kind: 'invite' }>

/** The look comes from a friend's PC; cue, place and identity are each person's own. */
export function inviteHabitDraft(invite: HabitInvite): HabitDraft {
  const data = isRecord(invite.data) ? invite.data : {}
  const title = invite.title.slice(0, 60)
  const scheduleType = knownSchedule(data.scheduleType)
  return {
    ...emptyHabitDraft,
    emoji: typeof data.emoji === 'string' && iconForEmoji(data.emoji) ? data.emoji : '🌱',
    color: knownColor(data.color),
    title,
    tiny: typeof data.tiny === 'string' && data.tiny ? data.tiny.slice(0, 80) : title,
    scheduleType,
    days: scheduleType === 'weekdays' ? knownDays(data.scheduleDays) : emptyHabitDraft.days,
    target: knownTarget(data.weeklyTarget),
  }
}

export const libraryHabitDraft = ({ time, ...row }: LibraryHabit): HabitDraft => ({
  ...emptyHabitDraft,
  ...row,
  timeOfDay: time,
})

/** "7:00 AM" of "07:00". */
export function formatCueTime(time: string): string {
  const [hours = '', minutes = ''] = time.split(':')
  const hour = Number(hours || 0)
  if (Number.isNaN(hour)) return time
  return `${((hour + 11) % 12) + 1}:${(minutes || '0').padStart(2, '0')} ${hour < 12 ? 'AM' : 'PM'}`
}

export function timeOfDayForTime(time: string): TimeOfDay {
  const hour = Number(time.split(':')[0] || 0)
  if (Number.isNaN(hour)) return 'anytime'
  return hour < 12 ? 'morning' : hour < 17 ? 'afternoon' : 'evening'
}

const cueOf = (draft: HabitDraft, path: HabitPath): string =>
  path === 'good' && draft.cueType === 'time'
    ? draft.timeLabel || formatCueTime(draft.time)
    : draft.cue.trim()

/** The good path never keeps the urge of the other one. */
const cueTypeOf = (draft: HabitDraft, path: HabitPath): CueType =>
  path === 'bad' ? 'urge' : draft.cueType === 'urge' ? 'after' : draft.cueType

export const habitFieldsOf = (draft: HabitDraft, path: HabitPath): NewHabit => ({
  title: draft.title.trim(),
  emoji: draft.emoji,
  color: draft.color,
  identity: draft.identity.trim() || null,
  tiny_version: (draft.tiny || draft.title).trim(),
  full_version: draft.full.trim() || null,
  cue_type: cueTypeOf(draft, path),
  cue: cueOf(draft, path) || null,
  place: draft.place.trim() || null,
  schedule_type: draft.scheduleType,
  schedule_days: draft.scheduleType === 'weekdays' ? [...draft.days].sort().join(',') : null,
  weekly_target: draft.scheduleType === 'weekly' ? draft.target : null,
  time_of_day: draft.timeOfDay,
  goal_id: draft.goalId || null,
  is_replacement: path === 'bad' ? 1 : 0,
})

export const draftSentence = (draft: HabitDraft, path: HabitPath): string =>
  intentionSentence({
    title: draft.title,
    tiny_version: draft.tiny,
    cue_type: cueTypeOf(draft, path),
    cue: cueOf(draft, path),
    place: draft.place,
  })

export const habitBuilderSteps = {
  good: ['Identity', 'Habit', 'Cue', 'Schedule', 'Review'],
  bad: ['Urge', 'Replacement', 'Schedule', 'Review'],
} as const
export type BuilderStep = (typeof habitBuilderSteps)[HabitPath][number]

export function isStepValid(step: BuilderStep, draft: HabitDraft): boolean {
  const has = (text: string) => text.trim() !== ''
  switch (step) {
    case 'Habit':
      return has(draft.title) && has(draft.tiny)
    case 'Urge':
      return has(draft.cue)
    case 'Replacement':
      return has(draft.title)
    case 'Cue':
      return draft.cueType === 'time' || has(draft.cue)
    case 'Schedule':
      return draft.scheduleType !== 'weekdays' || draft.days.size > 0
    default:
      return true
  }
}

/** Each of these means something only together. */
const bound: readonly (readonly string[])[] = [scheduleColumns, ['cue_type', 'cue']]

/** What was changed in the form since it was opened on a habit. */
export const changedSince = (opened: Readonly<Partial<HabitFields>>, fields: NewHabit): HabitPatch =>
  formChanges(opened, fields, bound)

export const canSaveDraft = (draft: HabitDraft, path: HabitPath | null): boolean =>
  path !== null && draft.title.trim() !== '' && (path === 'good' || draft.cue.trim() !== '')

/** Routines to tie a habit to: first the other habits, then what everybody does. */
export function cueSuggestions(
  others: readonly Pick<Habit, 'id' | 'status' | 'title' | 'tiny_version'>[],
  edited?: string,
): readonly string[] {
  const own = others
    .filter((habit) => habit.status === 'active' && habit.id !== edited)
    .map((habit) => (habit.tiny_version || habit.title).trim())
    .filter(Boolean)
    .map((text) => text.charAt(0).toLowerCase() + text.slice(1))
  return [...new Set([...own, ...commonRoutines])]
}
