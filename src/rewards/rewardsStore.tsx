import { createContext, useContext } from 'react'
import type { ReconcileResult } from './reconcile/reconcileService.ts'
import type { Standing } from './reconcile/standing.ts'
import { levelFor, type LevelInfo } from './rules/levels.ts'

export type { LevelInfo }

/** What the rewards have come to, for the whole window. */
export type RewardsValue = Standing & {
  /** Screens show nothing of rewards while this is false. */
  readonly enabled: boolean
  /** Once there is something to show. */
  readonly ready: boolean
  readonly level: LevelInfo
  /** Grows with every refresh; screens read theirs again. */
  readonly version: number
  /** Pays what is not paid yet and shows the new sums. Never rejects; quiet ones tell the user nothing. */
  refresh(options?: { readonly quiet?: boolean }): Promise<ReconcileResult | null>
}

export const nothingEarned: Standing = {
  balance: 0,
  xp: 0,
  earnedToday: 0,
  unseenBadges: 0,
  claimableQuests: 0,
  showedUpToday: false,
}

export const RewardsContext = createContext<RewardsValue>({
  ...nothingEarned,
  enabled: false,
  ready: false,
  level: levelFor(0),
  version: 0,
  refresh: async () => null,
})
export const useRewards = (): RewardsValue => useContext(RewardsContext)
