import { startOfDay } from 'date-fns'
import { useEffect, useEffectEvent, useState } from 'react'
import { useRewards } from '@/rewards/rewardsStore.tsx'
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

/** Shorter sessions may earn nothing, so nothing is waited for. */
const surelyRewardedMinutes = 10
const secondReadMs = 1400

type Reading = {
  readonly sessionId: string | null
  readonly minutes: number
  readonly isWanted: () => boolean
}

const countToday = async () =>
  (await focusSessionLog.since(startOfDay(new Date()).toISOString())).filter(
    (session) => !session.interrupted,
  ).length

async function readReward({ sessionId, minutes, isWanted }: Reading, refresh: () => Promise<unknown>) {
  const read = async () => rewardLine(await rewardOfSession(sessionId))
  const first = await read()
  if (first || minutes < surelyRewardedMinutes) return first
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

/** What a focus session has brought, read in the background: nothing of it is there at first, and none of it may be. */
export function useSessionOutcome(endedAt: string | undefined, sessionId: string | null, minutes: number) {
  const rewards = useRewards()
  const [outcome, setOutcome] = useState(nothingYet)

  const refresh = useEffectEvent(() => rewards.refresh({ quiet: true }).catch(() => undefined))
  const read = useEffectEvent(async (isWanted: () => boolean) => {
    const hasRewards = rewards.enabled
    if (hasRewards) await refresh()
    const sessionsToday = await countToday().catch(() => 0)
    if (!hasRewards || !sessionId) return { ...nothingYet, sessionsToday }
    const reward = await readReward({ sessionId, minutes, isWanted }, refresh).catch(() => null)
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

  return outcome
}
