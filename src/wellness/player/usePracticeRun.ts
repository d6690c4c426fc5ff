/*
 * Drives the countdown of a practice: an interval ticks once a second, `tickRun` works out the
 * next state, and the caller hears of the moves that matter.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import type { Practice } from '../practices/practices.ts'
import { startRun, tickRun, timedItems, type PracticeRun, type TimedItem } from './practiceRun.ts'

type Countdown = {
  readonly items: readonly TimedItem[]
  readonly run: PracticeRun
  readonly isPaused: boolean
  readonly togglePause: () => void
}

/** Counts a timed practice down, second by second. `onMove` hears each new step and the end; breaths go on in silence. */
export function usePracticeRun(practice: Practice, onMove: (isFinished: boolean) => void): Countdown {
  // Taken from the first render only; another practice needs a fresh mount.
  const [items] = useState(() => timedItems(practice))
  const [run, setRun] = useState(() => startRun(items))
  const [isPaused, setPaused] = useState(false)
  const isCounting = items.length > 0 && !isPaused && !run.isFinished

  // Reads the latest `run` and `onMove`, so the interval need not restart with every second.
  const tick = useEffectEvent(() => {
    const next = tickRun(items, run)
    setRun(next)
    if (next.isFinished || (practice.type === 'steps' && next.index !== run.index)) onMove(next.isFinished)
  })
  useEffect(() => {
    if (!isCounting) return undefined
    const timer = setInterval(() => tick(), 1000)
    return () => clearInterval(timer)
  }, [isCounting])

  return { items, run, isPaused, togglePause: () => setPaused(!isPaused) }
}
