/*
 * Shows the streak on its card, lights it and then counts up to the number. Two timed moments
 * drive this: the first sets `isLit` and plays the cue, the second starts the frame loop of
 * `useCountUp`, whose value goes to the card as `displayed`.
 */
import { useEffect, useState } from 'react'
import { playCue } from '@/sound/cues.ts'
import { ShowUpStreakCard } from '../../page/ShowUpStreakCard.tsx'
import type { RewardsState } from '@/rewards/rewardService.ts'
import { easeOutCount, type StreakBeat } from '../planReveal.ts'
import { useMoments } from '../useMoments.ts'
import styles from './RevealSteps.module.css'

const countMs = 1100

/** Counts up to the number, a value for each frame, once it may begin. */
function useCountUp(to: number, isRunning: boolean): number {
  // Stays at 0 until the counting may begin.
  const [shown, setShown] = useState(0)
  useEffect(() => {
    if (!isRunning) return
    const start = performance.now()
    let frame = 0
    const draw = () => {
      // Taken from the clock and not from the number of frames, so the count lasts equally long at
      // any frame rate. After 550 of 1100 ms a streak of 8 shows 7.
      const time = (performance.now() - start) / countMs
      setShown(easeOutCount(0, to, time))
      // The last draw has a time of 1 or more, which is clamped, so the count ends exactly on the
      // number.
      if (time < 1) frame = requestAnimationFrame(draw)
    }
    draw()
    // Without this, a step left midway would go on asking for frames.
    return () => cancelAnimationFrame(frame)
  }, [to, isRunning])
  return shown
}

type RevealStreakStepProps = { readonly beat: StreakBeat; readonly state: RewardsState }

export function RevealStreakStep({ beat, state }: RevealStreakStepProps) {
  const [isLit, setIsLit] = useState(false)
  const [isCounting, setIsCounting] = useState(false)
  const displayed = useCountUp(beat.streak, isCounting)
  // The counting starts 100 ms after the lighting.
  useMoments([
    [
      350,
      () => {
        setIsLit(true)
        playCue('streakIgnite')
      },
    ],
    [450, () => setIsCounting(true)],
  ])
  return (
    <div className={styles.streak}>
      <ShowUpStreakCard
        streak={beat.streak}
        best={beat.best}
        freezes={state.freezes}
        activeDays={state.stats.activeDays}
        pendingFreeze={false}
        balance={0}
        busy
        onBuy={() => undefined}
        ignite={isLit}
        displayed={displayed}
      />
      <p className={styles.line}>
        {beat.showedToday
          ? 'You showed up today. That is what keeps it going.'
          : 'Your streak is alive. Showing up today keeps it going.'}
      </p>
    </div>
  )
}
