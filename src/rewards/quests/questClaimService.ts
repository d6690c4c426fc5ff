import { dayKey } from '@/dates/dates.ts'
import type { AppendedEntry } from '../ledger/ledgerEntry.ts'
import { openLedgerAppender, readLedger } from '../ledger/ledgerService.ts'
import { earnedTodayCapped } from '../ledger/ledgerSums.ts'
import { getRewardMeta } from '../ledger/rewardMetaService.ts'
import { defaultFreezes } from '../ledger/streakFreezes.ts'
import { besideThePage } from '../background/besideThePage.ts'
import { offeredQuests, questValue } from '../reconcile/standing.ts'
import { dailyLimitNote, joinNotes, payWithinDailyCap } from '../rules/rewardRules.ts'
import type { OfferedQuest } from './quests.ts'

/**
 * Pays the prize of a quest if it is offered now and truly done, whatever the screen may still show. Always called
 * through `runSerialized`.
 */
export async function claimQuest(
  { key, target }: Pick<OfferedQuest, 'key' | 'target'>,
  shownValue: number,
  now: Date = new Date(),
): Promise<AppendedEntry | undefined> {
  if (shownValue < target) return undefined
  const [freezes, closedDays] = await Promise.all([
    getRewardMeta('freezes', defaultFreezes),
    getRewardMeta<readonly string[]>('closed_days', []),
  ])
  const facts = await besideThePage().stats(null, freezes, closedDays, now)
  const quest = offeredQuests(now, facts).find((offered) => offered.key === key)
  if (!quest || questValue(quest, facts) < quest.target) return undefined

  const day = dayKey(now)
  const { paid, capped } = payWithinDailyCap(quest.coins, earnedTodayCapped(await readLedger(day), day))
  const appender = await openLedgerAppender()
  return appender.append({
    day,
    source: 'quest',
    source_id: quest.key,
    coins: paid,
    xp: quest.xp,
    note: joinNotes(quest.title, capped ? dailyLimitNote : ''),
    meta: { quest: quest.id, kind: quest.kind },
    at: now.toISOString(),
  })
}
