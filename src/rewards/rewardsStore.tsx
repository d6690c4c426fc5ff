import { createContext, useContext, type ReactNode } from 'react'
import { levelFor, type LevelInfo } from './rules/levels.ts'

export type { LevelInfo }

export type RewardsValue = {
  /** Screens show nothing of rewards while this is false. */
  readonly enabled: boolean
  readonly ready: boolean
  readonly balance: number
  readonly level: LevelInfo
  readonly unseenBadges: number
  /** Grows after every reload. */
  readonly version: number
  refresh(options?: { readonly quiet?: boolean }): Promise<void>
}

const noRewards: RewardsValue = {
  enabled: false,
  ready: false,
  balance: 0,
  level: levelFor(0),
  unseenBadges: 0,
  version: 0,
  refresh: async () => {},
}

export const RewardsContext = createContext<RewardsValue>(noRewards)
export const useRewards = (): RewardsValue => useContext(RewardsContext)

/** Rewards stay off until there is a ledger that pays them: a balance that never moves would be a broken promise. */
export function RewardsProvider({ children }: { readonly children: ReactNode }) {
  return <RewardsContext value={noRewards}>{children}</RewardsContext>
}
