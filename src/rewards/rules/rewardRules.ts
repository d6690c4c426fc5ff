import { fnv1a } from '@/random/seeded.ts'

/** What work is worth. Every number of the economy that a screen states comes from here. */
export const rewardRules = {
  dailyCoinCap: 60,
  task: { coins: 4, focusBonus: 2, priorityBonus: 2, xp: 10, focusXp: 5 },
  /** Tasks already paid on the day from which the reward is halved, and from which only XP is paid. */
  taskFullUntil: 6,
  taskHalfUntil: 12,
  taskMinAgeMinutes: 3,
  quickTaskCoins: 1,
  focus: {
    minMinutes: 10,
    perFiveMinutes: 1,
    maxCoins: 12,
    fullSessionBonus: 2,
    fullSessionMinutes: 25,
    maxXp: 60,
  },
  /** Sessions already paid on the day from which the reward is halved. */
  focusFullSessionsPerDay: 6,
  habit: { done: 3, more: 4, xpDone: 8, xpMore: 10 },
  quest: { daily: { coins: 6, xp: 20 }, weekly: { coins: 20, xp: 80 } },
  surprise: { oneIn: 12, coins: 3 },
  restart: { coins: 8, afterDaysAway: 3 },
  freeze: { price: 45, maxHeld: 2, earnEveryStreakDays: 7 },
  badgeXp: { common: 30, rare: 80, epic: 200, legendary: 500 },
} as const

export const restartXp = 20
/** Paid for quick tasks, and for tasks beyond the day's paid ones. */
const smallXp = 2

export const dailyLimitNote = 'Daily limit reached'

/** Notes of a reward as one sentence each; empty ones are left out. */
export const joinNotes = (...notes: readonly string[]): string => notes.filter(Boolean).join('. ')

type Value = string | number | null | undefined
const numberOf = (value: Value): number => Number(value) || 0
/** Halves go upwards. */
const half = (value: number): number => Math.round(value / 2)

export type FinishedTask = {
  readonly id?: string
  readonly task_id?: string | null
  readonly title?: string | null
  readonly priority?: Value
  readonly was_focus?: Value
  readonly completed_at?: string | null
}
export type TaskBehind = {
  readonly title?: string | null
  readonly priority?: Value
  readonly created_at?: string | null
}

const milliseconds = (time: string | null | undefined): number => (time ? Date.parse(time) : Number.NaN)

/** Whether the task was real work: named with a word, and not made up just to be ticked off. */
export function taskQuality(
  completion: FinishedTask,
  task?: TaskBehind | null,
): { readonly ok: boolean; readonly reason: string } {
  const title = (completion.title || task?.title || '').trim()
  if (title.length < 3 || !/\p{L}/u.test(title)) return { ok: false, reason: 'Very short task title' }
  const age = milliseconds(completion.completed_at) - milliseconds(task?.created_at)
  if (age < rewardRules.taskMinAgeMinutes * 60_000) {
    return { ok: false, reason: 'Added and finished within 3 minutes' }
  }
  return { ok: true, reason: '' }
}

export type TaskReward = {
  readonly coins: number
  readonly xp: number
  readonly note: string
  /** The task carries a lucky find. */
  readonly surprise: boolean
  readonly wasFocus: boolean
}

export function taskReward(
  completion: FinishedTask,
  task: TaskBehind | null | undefined,
  paidToday: number,
): TaskReward {
  const rules = rewardRules.task
  const wasFocus = numberOf(completion.was_focus) === 1
  const isHigh = numberOf(completion.priority ?? task?.priority) >= 2
  const quality = taskQuality(completion, task)
  const full = quality.ok
    ? {
        coins: rules.coins + (wasFocus ? rules.focusBonus : 0) + (isHigh ? rules.priorityBonus : 0),
        xp: rules.xp + (wasFocus ? rules.focusXp : 0),
        note: '',
      }
    : { coins: rewardRules.quickTaskCoins, xp: smallXp, note: `${quality.reason}: small reward` }
  const isLucky =
    fnv1a(`lucky:${completion.task_id || completion.id || ''}`) % rewardRules.surprise.oneIn === 0
  const surprise = quality.ok && paidToday < rewardRules.taskFullUntil && isLucky

  if (paidToday >= rewardRules.taskHalfUntil) {
    const note = joinNotes(full.note, 'Lots of tasks today: XP only')
    return { coins: 0, xp: smallXp, note, surprise, wasFocus }
  }
  if (paidToday >= rewardRules.taskFullUntil) {
    const note = joinNotes(full.note, `Half reward after ${rewardRules.taskFullUntil} tasks`)
    return { coins: Math.floor(full.coins / 2), xp: half(full.xp), note, surprise, wasFocus }
  }
  return { ...full, surprise, wasFocus }
}

export type FocusReward = {
  readonly coins: number
  readonly xp: number
  readonly note: string
  readonly minutes: number
}

/** Null for a session that is too short to earn anything. */
export function focusReward(
  session: { readonly duration_minutes?: Value; readonly interrupted?: Value },
  paidToday: number,
): FocusReward | null {
  const rules = rewardRules.focus
  const minutes = Math.round(numberOf(session.duration_minutes))
  if (minutes < rules.minMinutes) return null
  const isFull = numberOf(session.interrupted) === 0 && minutes >= rules.fullSessionMinutes
  const coins =
    Math.min(rules.maxCoins, Math.floor(minutes / 5) * rules.perFiveMinutes) +
    (isFull ? rules.fullSessionBonus : 0)
  const xp = Math.min(rules.maxXp, minutes)
  if (paidToday < rewardRules.focusFullSessionsPerDay) return { coins, xp, note: '', minutes }
  const note = `Half reward after ${rewardRules.focusFullSessionsPerDay} sessions`
  return { coins: Math.floor(coins / 2), xp: half(xp), note, minutes }
}

export function habitReward(kind: string | null | undefined): {
  readonly coins: number
  readonly xp: number
} {
  const { done, more, xpDone, xpMore } = rewardRules.habit
  return kind === 'more' ? { coins: more, xp: xpMore } : { coins: done, xp: xpDone }
}

/** How much of the coins still fits into a day that has already paid some. */
export function payWithinDailyCap(
  coins: number,
  paidToday: number,
): { readonly paid: number; readonly capped: boolean } {
  const room = Math.max(0, rewardRules.dailyCoinCap - paidToday)
  const paid = Math.max(0, Math.min(coins, room))
  return { paid, capped: paid < coins }
}
