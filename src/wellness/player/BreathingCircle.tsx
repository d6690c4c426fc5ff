import { useEffect, useLayoutEffect, useRef } from 'react'
import { useReducedMotion } from '@/ui/page/useReducedMotion.ts'
import styles from './BreathingCircle.module.css'

const emptyLungs = 0.35

type CircleProps = {
  /** Changes with every phase. */
  readonly phase: number
  /** Sizes at the beginning and at the end of the phase. */
  readonly from?: number | undefined
  readonly to?: number | undefined
  /** Seconds of the phase, and what is left of them. */
  readonly length: number
  readonly left: number
  readonly isPaused: boolean
}

/** Grows and shrinks with the breath; the seconds stand in its middle. */
export function BreathingCircle({
  phase,
  from = emptyLungs,
  to = emptyLungs,
  length,
  left,
  isPaused,
}: CircleProps) {
  const disc = useRef<HTMLDivElement>(null)
  const breath = useRef<Animation>(undefined)
  const isStill = useReducedMotion()

  useLayoutEffect(() => {
    breath.current = disc.current?.animate([{ transform: `scale(${from})` }, { transform: `scale(${to})` }], {
      duration: isStill ? 0 : length * 1000,
      easing: 'cubic-bezier(0.4, 0, 0.5, 1)',
      fill: 'forwards',
    })
    return () => breath.current?.cancel()
  }, [phase, from, to, length, isStill])

  useEffect(() => {
    const motion = breath.current
    if (!motion || motion.playState === 'finished') return
    if (isPaused) {
      motion.pause()
    } else if (motion.playState === 'paused') {
      // The count takes up its second from the start, so the rest of the way has a little longer.
      const way = length * 1000 - Number(motion.currentTime)
      motion.updatePlaybackRate(way / (left * 1000))
      motion.play()
    }
    // oxlint-disable-next-line react/exhaustive-deps -- only pausing and going on; each phase begins by itself
  }, [isPaused])

  return (
    <div className={`centred ${styles.ring}`}>
      <div ref={disc} className={styles.disc} />
      <span className={styles.count} aria-hidden>
        {left}
      </span>
    </div>
  )
}
