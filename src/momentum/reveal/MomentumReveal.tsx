import { useEffect, useState } from 'react'
import { dayKey } from '@/dates/dates.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useArrivalOpen, useTourOpen } from '@/ui/dialogs/overlayFlags.ts'
import { rewardService, type RewardsState } from '@/rewards/rewardService.ts'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { beatBadgeIds, planReveal, revealBeats, type RevealBeat } from './planReveal.ts'
import { markStreakSeen, markXpSeen, readSeenMarkers } from './seenMarkers.ts'
import { SinceLastTimeReveal } from './SinceLastTimeReveal.tsx'

/** Without reveals, new badges count as seen once the user has had the time to notice them on the page. */
const noticeMs = 2500

const markBadgesSeen = (ids?: readonly string[]): void =>
  // What is not marked now comes back at the next visit.
  void rewardService.markBadgesSeen(ids).catch(() => undefined)

function persist(beat: RevealBeat): void {
  if (beat.type === 'streak') markStreakSeen(dayKey())
  if (beat.type === 'xp') markXpSeen(beat.to)
  const ids = beatBadgeIds(beat)
  if (ids.length > 0) markBadgesSeen(ids)
}

/**
 * Shows what is new since the last visit of the Momentum page. It stands there from the first state on: that is the
 * one moment at which the visit's reveal is planned.
 */
export function MomentumReveal({ state }: { readonly state: RewardsState }) {
  const { enabled } = useRewards()
  const { momentum } = useSettings().settings
  const isOn = enabled && momentum.reveals !== false
  const [plan] = useState(() => planReveal(state, readSeenMarkers(), dayKey()))
  const [beats, setBeats] = useState<readonly RevealBeat[]>(() => (isOn ? revealBeats(plan) : []))
  const isActive = beats.length > 0

  const arrivalOpen = useArrivalOpen()
  const tourOpen = useTourOpen()
  const isSessionOver = useTimer((timer) => timer.mode === 'completed')

  useEffect(() => {
    if (!isActive || plan.markXpSilently) markXpSeen(state.xp)
  }, [isActive, plan, state])

  useEffect(() => {
    if (isOn) return
    const timer = setTimeout(markBadgesSeen, noticeMs)
    return () => clearTimeout(timer)
  }, [isOn, state])

  if (!isActive || arrivalOpen || tourOpen || isSessionOver) return null
  return <SinceLastTimeReveal beats={beats} state={state} onPersist={persist} onDone={() => setBeats([])} />
}
