import { useEffect, useState } from 'react'

const minute = 60_000

function untilMidnight(now: Date): number {
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1).getTime() - now.getTime()
}

/** The time, refreshed every `every` ms and at midnight, so that an open page turns to the new day by itself. */
export function useNow(every = minute): Date {
  const [now, setNow] = useState(() => new Date())
  useEffect(() => {
    let timer: number
    const schedule = () => {
      timer = window.setTimeout(
        () => {
          setNow(new Date())
          schedule()
        },
        // A timer may fire a moment early; the margin keeps that from showing the old day for another minute.
        Math.min(every, untilMidnight(new Date()) + 20),
      )
    }
    schedule()
    return () => window.clearTimeout(timer)
  }, [every])
  return now
}
