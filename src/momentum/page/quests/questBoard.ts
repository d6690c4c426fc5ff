import { dayOfKey } from '@/dates/dates.ts'
import type { RewardLedgerEntry } from '@/rewards/ledger/ledgerEntry.ts'
import { dailyQuests, weeklyQuests, type OfferedQuest } from '@/rewards/quests/quests.ts'
import type { MomentumStats } from '@/rewards/stats/momentumStats.ts'

export type QuestBoard = {
  readonly daily: readonly OfferedQuest[]
  readonly weekly: readonly OfferedQuest[]
  /** By quest key. */
  readonly values: Readonly<Record<string, number>>
  readonly claimed: ReadonlySet<string>
}

export function questBoard(
  counters: Pick<MomentumStats, 'today' | 'week' | 'caps'>,
  ledger: readonly Pick<RewardLedgerEntry, 'source' | 'source_id'>[],
  today: string,
): QuestBoard {
  const now = dayOfKey(today)!
  const daily = dailyQuests(now, counters.caps)
  const weekly = weeklyQuests(now, counters.caps)
  const valueIn = (stats: Readonly<Partial<Record<string, number>>>) => (quest: OfferedQuest) =>
    [quest.key, stats[quest.stat] ?? 0] as const
  return {
    daily,
    weekly,
    values: Object.fromEntries([
      ...daily.map(valueIn(counters.today)),
      ...weekly.map(valueIn(counters.week)),
    ]),
    claimed: new Set(ledger.filter(({ source }) => source === 'quest').map(({ source_id }) => source_id)),
  }
}
