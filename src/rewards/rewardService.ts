import { dayKey } from '@/dates/dates.ts'
import { runQuery, syncApi } from '@/platform/index.ts'
import { isAlone, isHalfHere } from '@/store/housekeeping.ts'
import { badges, type Badge } from './badges/badges.ts'
import { besideThePage } from './background/besideThePage.ts'
import type { AppendedEntry, RewardBadge } from './ledger/ledgerEntry.ts'
import { verifyLedgerChain } from './ledger/ledgerCheckService.ts'
import { getRewardMeta, setRewardMeta } from './ledger/rewardMetaService.ts'
import { runSerialized } from './ledger/runSerialized.ts'
import { claimQuest } from './quests/questClaimService.ts'
import type { OfferedQuest } from './quests/quests.ts'
import { hasShownUpOn } from './reconcile/activityService.ts'
import { reconcileRewards, type ReconcileResult } from './reconcile/reconcileService.ts'
import { rewardOfSession } from './sessionRewardService.ts'
import { payFor, type Delivery, type Ware } from './ledger/purchaseService.ts'
import { readCoinPace, readRewardsGlance, readRewardsState } from './stateService.ts'

export type { LedgerIntegrity } from './ledger/ledgerCheckService.ts'
export type { ReconcileResult } from './reconcile/reconcileService.ts'
export type { RewardsGlance, RewardsState } from './stateService.ts'

export type UnlockedBadge = Badge & { readonly unlocked_at: string }

const closedDaysKept = 400

/** The one door to the rewards for every screen that shows or spends coins. */
export const rewardService = {
  /** Pays all work that is not paid yet, and puts right what has changed since. */
  sync: (): Promise<ReconcileResult> => runSerialized(() => reconcileRewards()),
  /** The same, with what the rewards have come to. While this PC catches up nothing is paid, and there is no result. */
  settle: () =>
    runSerialized(async () => {
      const status = await syncApi.status()
      if (isHalfHere(status)) return { result: null, standing: await besideThePage().standing(new Date()) }
      const otherPcs = isAlone(status) ? 'none' : status.copy === 'current' ? 'heard' : 'unheard'
      return besideThePage().settle(new Date(), otherPcs)
    }),

  getMeta: getRewardMeta,
  /** What can be told at once; `getState` has looked through the whole history. */
  getGlance: (days?: number) => readRewardsGlance(days),
  getState: (days?: number) => readRewardsState(days),
  getPace: () => readCoinPace(),
  forFocusSession: rewardOfSession,

  /** Nothing when there is nothing to pay: it is not done, not offered any more, or paid already. */
  claimQuest: (
    quest: Pick<OfferedQuest, 'key' | 'target'>,
    value: number,
  ): Promise<AppendedEntry | undefined> => runSerialized(() => claimQuest(quest, value)),

  /** Fails with the sentence to show when it cannot be bought. */
  buy: (ware: Ware, deliver: Delivery): Promise<AppendedEntry | undefined> =>
    runSerialized(() => payFor(ware, deliver)),

  hasShownUpToday: () => hasShownUpOn(new Date()),

  markDayClosed: (day: string = dayKey()): Promise<void> =>
    runSerialized(async () => {
      const closed = await getRewardMeta<readonly string[]>('closed_days', [])
      if (!closed.includes(day)) await setRewardMeta('closed_days', [...closed, day].slice(-closedDaysKept))
    }),

  /** The badges that the user has, the newest first. */
  async listBadges(): Promise<readonly UnlockedBadge[]> {
    const rows = await runQuery<Pick<RewardBadge, 'badge_id' | 'unlocked_at'>>(
      'SELECT badge_id, unlocked_at FROM reward_badges ORDER BY unlocked_at DESC',
    )
    return rows.flatMap(({ badge_id, unlocked_at }) => {
      const badge = badges.find(({ id }) => id === badge_id)
      return badge ? [{ ...badge, unlocked_at }] : []
    })
  },

  /** All of them without a list. */
  async markBadgesSeen(ids: readonly string[] = []): Promise<void> {
    const chosen = ids.length > 0 ? 'AND badge_id IN (SELECT value FROM json_each(?))' : ''
    await runQuery(
      `UPDATE reward_badges SET seen = 1 WHERE seen = 0 ${chosen}`,
      ids.length > 0 ? [JSON.stringify(ids)] : [],
    )
  },

  /** Whether anybody has changed the ledger outside the application. */
  verify: verifyLedgerChain,
}
