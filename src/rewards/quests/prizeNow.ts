import { payWithinDailyCap } from '@/rewards/rules/rewardRules.ts'
import type { OfferedQuest } from './quests.ts'

export type PrizeNow = {
  /** What today's limit leaves of the prize. */
  readonly coins: number
  /** A mission that today would pay short waits for another day of its week. */
  readonly waits: boolean
}

export function prizeNow(
  { coins, kind }: Pick<OfferedQuest, 'coins' | 'kind'>,
  earnedToday: number,
  now: Date,
): PrizeNow {
  const { paid, capped } = payWithinDailyCap(coins, earnedToday)
  const isLastDay = kind === 'daily' || now.getDay() === 0
  return { coins: paid, waits: capped && !isLastDay }
}
