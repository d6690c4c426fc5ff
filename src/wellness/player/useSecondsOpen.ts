import { useEffect, useRef } from 'react'

/** Counted and not read from the clock, which goes on while the PC sleeps; its timers sleep, too. */
export function useSecondsOpen(): () => number {
  const halves = useRef(0)
  useEffect(() => {
    const timer = setInterval(() => (halves.current += 1), 500)
    return () => clearInterval(timer)
  }, [])
  return () => Math.round(halves.current / 2)
}
