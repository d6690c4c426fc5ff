import { startOfDay } from 'date-fns'
import { useEffect, useEffectEvent, useState } from 'react'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { focusReward } from '@/rewards/rules/rewardRules.ts'
import { rewardOfSession } from '@/rewards/sessionRewardService.ts'
import { focusSessionLog } from '@/timer/focusSessionService.ts'
import { rewardLine } from './sessionWords.ts'

export type SessionOutcome = {
  /** Finished sessions of today, this one included. */
  readonly sessionsToday: number
  readonly reward: string | null
  readonly hasSunshine: boolean
}

const nothingYet: SessionOutcome = { sessionsToday: 0, reward: null, hasSunshine: false }
const secondReadMs = 1400

const countToday = async () =>
  (await focusSessionLog.since(startOfDay(new Date()).toISOString())).filter(
    (session) => !session.interrupted,
  ).length

async function readReward(sessionId: string, isWanted: () => boolean, refresh: () => Promise<unknown>) {
  const read = async () => rewardLine(await rewardOfSession(sessionId))
  const first = await read()
  if (first) return first
  // The ledger may book a session a moment after its end.
  await new Promise((resolve) => setTimeout(resolve, secondReadMs))
  if (!isWanted()) return null
  await refresh()
  return read()
}

async function readSunshine(sessionId: string): Promise<boolean> {
  const { gardenService } = await import('@/garden/gardenService.ts')
  return gardenService.sunshineForSession(sessionId)
}

/**
 * What a focus session has brought, read in the background. `isRewarded` says at once whether there will be anything:
 * what is about to be pressed must not move when it comes.
 */
export function useSessionOutcome(endedAt: string | undefined, sessionId: string | null, minutes: number) {
  const rewards = useRewards()
  const [outcome, setOutcome] = useState(nothingYet)
  const isRewarded =
    rewards.enabled && sessionId !== null && focusReward({ duration_minutes: minutes }, 0) !== null

  const refresh = useEffectEvent(() => rewards.refresh({ quiet: true }).catch(() => undefined))
  const read = useEffectEvent(async (isWanted: () => boolean) => {
    if (rewards.enabled) await refresh()
    const sessionsToday = await countToday().catch(() => 0)
    if (!isRewarded) return { ...nothingYet, sessionsToday }
    const reward = await readReward(sessionId, isWanted, refresh).catch(() => null)
    const hasSunshine = await readSunshine(sessionId).catch(() => false)
    return { sessionsToday, reward, hasSunshine }
  })

  useEffect(() => {
    let isShown = true
    void read(() => isShown).then((result) => isShown && setOutcome(result))
    return () => {
      isShown = false
    }
  }, [endedAt, sessionId, rewards.enabled])

  return { ...outcome, isRewarded }
}
