import { addDays } from 'date-fns'
import { dayKey } from '@/dates/dates.ts'
import { runQuery } from '@/platform/index.ts'
import { earningSources, type RewardBadge, type RewardLedgerEntry } from './ledger/ledgerEntry.ts'
import { readLedger, readLedgerDays, readTotals } from './ledger/ledgerService.ts'
import { earnedTodayCapped } from './ledger/ledgerSums.ts'
import { getRewardMeta } from './ledger/rewardMetaService.ts'
import { defaultFreezes, type StreakFreezes } from './ledger/streakFreezes.ts'
import { besideThePage } from './background/besideThePage.ts'
import { readActiveDays } from './reconcile/activityService.ts'
import { daysBetween } from './reconcile/coveredDays.ts'
import type { QuestFacts } from './reconcile/standing.ts'
import { streaksOf, type MomentumStats } from './stats/momentumStats.ts'

type Streaks = Pick<MomentumStats['stats'], 'activeDays' | 'showUpStreak' | 'bestShowUpStreak'>

/** What a few quick questions tell at once, however long the history is. */
export type RewardsGlance = {
  /** The rows of the newest days, and at least of the last week; there may be years of older ones. */
  readonly ledger: readonly RewardLedgerEntry[]
  readonly balance: number
  readonly xp: number
  readonly stats: Streaks
  readonly freezes: StreakFreezes
  /** Absent before the first reconcile. */
  readonly startedAt: string | undefined
  /** Coins a day, lately. */
  readonly pace: number
  /** A day was missed, and a freeze will cover it once the user shows up again. */
  readonly pendingFreeze: boolean
  readonly earnedToday: number
  /** Those that the user has, by id. */
  readonly badges: Readonly<Partial<Record<string, RewardBadge>>>
  readonly quests?: undefined
}

/** Everything that the momentum page shows. */
export type RewardsState = Omit<RewardsGlance, 'stats' | 'quests'> & {
  readonly stats: MomentumStats['stats']
  readonly quests: QuestFacts
}

/** The average of the days with earnings among the last six, or else what today has brought. */
export function coinPace(ledger: readonly RewardLedgerEntry[], now: Date): number {
  const [since, today] = [dayKey(addDays(now, -7)), dayKey(now)]
  const days = new Map<string, number>()
  for (const { day, source, coins } of ledger) {
    if (day > since && day < today && earningSources.has(source) && coins > 0)
      days.set(day, (days.get(day) ?? 0) + coins)
  }
  if (days.size === 0) return Math.round(earnedTodayCapped(ledger, today))
  return Math.round([...days.values()].reduce((sum, coins) => sum + coins, 0) / days.size)
}

/** Whether the freezes at hand cover all that was missed until today. */
export function isFreezePending(
  activeDays: readonly string[],
  { frozenDays, held }: StreakFreezes,
  now: Date,
): boolean {
  const today = dayKey(now)
  const lastActive = activeDays.findLast((day) => day <= today)
  if (!lastActive || lastActive === today) return false
  const missed = daysBetween(lastActive, today).filter((day) => !frozenDays.includes(day))
  return missed.length > 0 && missed.length <= held
}

const weekBefore = (now: Date): string => dayKey(addDays(now, -7))

/** Coins a day, lately. */
export const readCoinPace = async (now: Date = new Date()): Promise<number> =>
  coinPace(await readLedger(weekBefore(now)), now)

async function readNewestDays(count: number, now: Date): Promise<readonly RewardLedgerEntry[]> {
  const oldest = (await readLedgerDays(count)).at(-1) ?? ''
  const week = weekBefore(now)
  return readLedger(oldest < week ? oldest : week)
}

/** `days`: of how many of the newest days the rows of the ledger are wanted. */
export async function readRewardsGlance(days = 8, now: Date = new Date()): Promise<RewardsGlance> {
  const [ledger, totals, badges, freezes, startedAt, activeDays] = await Promise.all([
    readNewestDays(days, now),
    readTotals(),
    runQuery<RewardBadge>('SELECT badge_id, unlocked_at, seen FROM reward_badges'),
    getRewardMeta('freezes', defaultFreezes),
    getRewardMeta<string>('started_at'),
    readActiveDays(),
  ])
  return {
    ledger,
    ...totals,
    stats: { activeDays, ...streaksOf(activeDays, freezes.frozenDays, now) },
    freezes,
    startedAt,
    pace: coinPace(ledger, now),
    pendingFreeze: isFreezePending(activeDays, freezes, now),
    earnedToday: earnedTodayCapped(ledger, dayKey(now)),
    badges: Object.fromEntries(badges.map((badge) => [badge.badge_id, badge])),
  }
}

export async function readRewardsState(days?: number, now: Date = new Date()): Promise<RewardsState> {
  const [glance, closedDays] = await Promise.all([
    readRewardsGlance(days, now),
    getRewardMeta<readonly string[]>('closed_days', []),
  ])
  const { stats, today, week, caps } = await besideThePage().stats(null, glance.freezes, closedDays, now)
  return { ...glance, stats, quests: { today, week, caps } }
}
