import { dayKey } from '@/dates/dates.ts'
import type { LedgerRow } from '../ledger/ledgerEntry.ts'
import { earnedTodayCapped } from '../ledger/ledgerSums.ts'
import { dailyQuests, weeklyQuests, type OfferedQuest } from '../quests/quests.ts'
import type { MomentumStats } from '../stats/momentumStats.ts'

/** What the whole window shows of the rewards. */
export type Standing = {
  readonly balance: number
  readonly xp: number
  readonly earnedToday: number
  readonly unseenBadges: number
  /** Quests that are done and whose prize waits. */
  readonly claimableQuests: number
  readonly showedUpToday: boolean
}

export type QuestFacts = Pick<MomentumStats, 'today' | 'week' | 'caps'>

/** How far a quest has got. */
export function questValue({ kind, stat }: OfferedQuest, { today, week }: QuestFacts): number {
  const counters: Readonly<Partial<Record<string, number>>> = kind === 'weekly' ? week : today
  return counters[stat] ?? 0
}

export const offeredQuests = (now: Date, { caps }: Pick<QuestFacts, 'caps'>): readonly OfferedQuest[] => [
  ...dailyQuests(now, caps),
  ...weeklyQuests(now, caps),
]

const sumOf = (rows: readonly LedgerRow[], amount: 'coins' | 'xp'): number =>
  rows.reduce((sum, row) => sum + (Number(row[amount]) || 0), 0)

export const coinsOf = (rows: readonly LedgerRow[]): number => sumOf(rows, 'coins')
export const xpOf = (rows: readonly LedgerRow[]): number => sumOf(rows, 'xp')

export function standingOf(
  ledger: readonly LedgerRow[],
  facts: MomentumStats,
  unseenBadges: number,
  now: Date,
): Standing {
  const claimed = new Set(ledger.filter(({ source }) => source === 'quest').map(({ source_id }) => source_id))
  const claimable = offeredQuests(now, facts).filter(
    (quest) => questValue(quest, facts) >= quest.target && !claimed.has(quest.key),
  )
  return {
    balance: coinsOf(ledger),
    xp: xpOf(ledger),
    earnedToday: earnedTodayCapped(ledger, dayKey(now)),
    unseenBadges,
    claimableQuests: claimable.length,
    showedUpToday: facts.stats.activeDays.includes(dayKey(now)),
  }
}
