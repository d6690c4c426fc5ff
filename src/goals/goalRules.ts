/*
 * Turns stored goals, milestones, steps and logbook lines into the labels, shares and forecasts
 * that are shown. The current time is passed in by the caller, so equal input gives equal output.
 * Stored dates go through `parseDateValue`, and one that yields nothing leads to a fallback, not
 * an error. Goal statuses are first reduced to three buckets, on which the deadline label and the
 * quiet check build. The forecast takes progress as a fraction from 0 to 1, the scale on which
 * `goalProgress` answers.
 */
import { countLabel, parseDateValue } from '@/dates/dates.ts'
import { addDays, differenceInCalendarDays, format, formatDistance, isValid } from 'date-fns'
import { itemColors, type ItemColor } from '@/ui/theme/itemColors.ts'
import type { Goal, GoalActivity, GoalListRow, GoalPhase, GoalStatus, GoalStep } from './goal.ts'

/** With more active goals than this, the page suggests finishing one first. */
export const activeGoalNudgeLimit = 3
/**
 * The limit itself counts: a goal is quiet after 10 days, not yet after 9.
 */
export const goalQuietDays = 10
export const goalColors = itemColors
export type GoalColor = ItemColor
export const goalEmojis: readonly string[] = [
  '🎯',
  '🚀',
  '📚',
  '💪',
  '🎨',
  '💻',
  '🎸',
  '✍️',
  '🌱',
  '🏃',
  '💰',
  '🧠',
  '🏠',
  '✈️',
  '🎓',
  '🛠️',
]
/**
 * Lengths are fixed day counts, so "1 month" is 30 days whatever month it starts in.
 */
export const goalHorizons = [
  { id: '1m', label: '1 month', days: 30 },
  { id: '3m', label: '3 months', days: 91 },
  { id: '6m', label: '6 months', days: 182 },
  { id: '1y', label: '1 year', days: 365 },
] as const

export type HorizonLabel = { readonly text: string; readonly tone: 'done' | 'neutral' | 'late' | 'soon' }
export type PaceForecast = {
  readonly eta: Date
  readonly verdict: 'ahead' | 'on-track' | 'behind' | 'no-target'
}

type Statused = { readonly status?: string | null }

/**
 * Both 'achieved' and 'completed' mean achieved. Null, a missing status and any unknown word fall
 * into 'active', so such a goal does not drop out of sight.
 */
export function goalStatusBucket(goal: Statused): GoalStatus {
  if (goal.status === 'someday') return 'someday'
  return goal.status === 'achieved' || goal.status === 'completed' ? 'achieved' : 'active'
}

export const goalColor = (goal: { readonly color?: string | null }): GoalColor =>
  goalColors.find((color) => color === goal.color) ?? 'blue'

type Dated = Partial<Pick<GoalListRow, 'last_activity_at' | 'updated_at' | 'created_at'>>

/**
 * The first readable date in this order decides, not the newest of the three. A date in the future
 * counts as 0 days, and so does a goal without dates, which keeps both from being called quiet.
 */
export function daysSinceGoalActivity(goal: Dated, now: Date): number {
  const latest =
    parseDateValue(goal.last_activity_at) ??
    parseDateValue(goal.updated_at) ??
    parseDateValue(goal.created_at)
  return latest ? Math.max(0, differenceInCalendarDays(now, latest)) : 0
}

export const isGoalQuiet = (goal: Dated & Statused, now: Date): boolean =>
  goalStatusBucket(goal) === 'active' && daysSinceGoalActivity(goal, now) >= goalQuietDays

const dayText = (date: Date) => format(date, 'MMM d, yyyy')

/**
 * The achieved case must come first, or a reached goal with a past deadline would be asked for a
 * new date.
 */
export function goalHorizonLabel(
  goal: Partial<Pick<Goal, 'status' | 'achieved_at' | 'deadline'>>,
  now: Date,
): HorizonLabel {
  if (goalStatusBucket(goal) === 'achieved') {
    const achieved = parseDateValue(goal.achieved_at)
    return { text: achieved ? `Achieved ${dayText(achieved)}` : 'Achieved', tone: 'done' }
  }
  const target = parseDateValue(goal.deadline)
  if (!target) return { text: 'No target date', tone: 'neutral' }
  // Counts calendar days, not spans of 24 hours, so a target earlier today is still 0 and not
  // late.
  const days = differenceInCalendarDays(target, now)
  if (days < 0) return { text: 'Needs a new date', tone: 'late' }
  if (days === 0) return { text: 'Target is today', tone: 'soon' }
  if (days < 14) return { text: `${countLabel(days, 'day')} left`, tone: 'soon' }
  // From 14 days up the rounded number is at least 2, so the plural is fixed; the same holds for
  // months from 60 days up.
  if (days < 60) return { text: `${Math.round(days / 7)} weeks left`, tone: 'neutral' }
  return { text: `${Math.round(days / 30.4)} months left`, tone: 'neutral' }
}

/**
 * The plural is made by adding an s, so `noun` must be a singular that allows it. The zero check
 * comes first because the share below divides by `total`.
 */
export function milestoneCountLabel(done: number, total: number, noun: string = 'milestone'): string {
  if (!total) return `No ${noun}s yet`
  if (done >= total) return `${total > 1 ? 'All ' : ''}${countLabel(total, noun)} done`
  // From half way on the label counts what remains: 2 of 4 reads "2 milestones to go", while 1 of
  // 3 still reads "1 of 3 milestones done".
  if (done / total >= 0.5) return `${countLabel(total - done, noun)} to go`
  return done === 0 ? `${countLabel(total, noun)} planned` : `${done} of ${total} ${noun}s done`
}

/** The first milestone still open, the last one when all are reached, -1 without any. */
export function currentPhaseIndex(phases: readonly Statused[]): number {
  // Anything but exactly 'completed' is open, a null status included.
  const open = phases.findIndex((phase) => phase.status !== 'completed')
  return open === -1 ? phases.length - 1 : open
}

/**
 * An empty list is 0, where the division would give NaN.
 */
const shareDone = (steps: readonly Pick<GoalStep, 'done'>[]): number =>
  steps.length === 0 ? 0 : steps.filter((step) => step.done).length / steps.length

/** 0 to 1. Every milestone weighs the same; steps outside them count only when there are none. */
export function goalProgress(
  phases: readonly Pick<GoalPhase, 'id' | 'status'>[],
  steps: readonly Pick<GoalStep, 'phase_id' | 'done'>[],
): number {
  if (phases.length === 0) return shareDone(steps)
  // A completed milestone counts in full even if some of its steps are open, and an open one
  // without steps counts 0.
  const parts = phases.map(({ id, status }) =>
    status === 'completed' ? 1 : shareDone(steps.filter((step) => step.phase_id === id)),
  )
  return parts.reduce((sum, part) => sum + part, 0) / phases.length
}

export const goalPercent = ({ progress }: Pick<GoalListRow, 'progress'>): number => Math.round(100 * progress)

/** Goes on in a straight line from the progress so far; nothing while there is too little to go by. */
export function goalPaceForecast(
  goal: Partial<Pick<Goal, 'start_date' | 'created_at' | 'deadline'>>,
  progress: number,
  now: Date,
): PaceForecast | null {
  const start = parseDateValue(goal.start_date) ?? parseDateValue(goal.created_at)
  // Written as a negated range so that NaN is turned away too. At 0 the division below has no
  // answer, and at 1 there is nothing left to forecast.
  if (!start || !(progress > 0 && progress < 1)) return null
  const elapsed = differenceInCalendarDays(now, start)
  if (elapsed < 1) return null
  // The whole length is the elapsed time divided by the share done: 10 days at 0.25 make 40,
  // counted from the start and not from now.
  const eta = addDays(start, Math.round(elapsed / progress))
  // A tiny share can push the end past the last day a Date can hold, which gives an invalid date.
  if (!isValid(eta)) return null
  const target = parseDateValue(goal.deadline)
  if (!target) return { eta, verdict: 'no-target' }
  const spare = differenceInCalendarDays(target, eta)
  // Positive `spare` means the target lies after the expected end. 7 days or more is ahead, 6 down
  // to -7 is on track, -8 and below is behind.
  return { eta, verdict: spare >= 7 ? 'ahead' : spare >= -7 ? 'on-track' : 'behind' }
}

export function relativeAgo(time: Date | string | null | undefined, now: Date): string {
  const date = parseDateValue(time)
  if (!date) return ''
  // A time in the future gives a negative difference and so reads "just now"; "ago" is therefore
  // put only behind past times.
  return now.getTime() - date.getTime() < 60_000 ? 'just now' : `${formatDistance(date, now)} ago`
}

export function goalActivityText(line: Partial<Pick<GoalActivity, 'type' | 'payload'>>): string {
  const { title, deadline } = line.payload ?? {}
  const quoted = title ? `"${title}"` : ''
  switch (line.type) {
    case 'goal_created':
      return 'Started this goal'
    case 'milestone_added':
      return `Added milestone ${quoted}`
    case 'milestone_done':
      return `Reached milestone ${quoted}`
    case 'step_done':
      return `Finished ${quoted}`
    case 'step_sent':
      return `Sent ${quoted} to Tasks`
    case 'note':
      return 'Left a note'
    case 'goal_achieved':
      return 'Achieved the goal 🏆'
    case 'goal_reopened':
      return 'Reopened the goal'
    case 'goal_someday':
      return 'Moved to Someday'
    case 'goal_active':
      return 'Made it active again'
    case 'date_changed': {
      const target = parseDateValue(deadline)
      return target ? `Set the target to ${dayText(target)}` : 'Removed the target date'
    }
    // A type unknown here still gets a readable line.
    default:
      return 'Updated the goal'
  }
}
