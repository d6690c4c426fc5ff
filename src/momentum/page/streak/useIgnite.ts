import { useEffect, useRef, useState } from 'react'

const igniteMs = 700

/** True for a moment whenever the flag turns on, or the user shows up while the flame is on the screen. */
export function useIgnite(showedUpToday: boolean, ignite: boolean): boolean {
  const [isIgniting, setIgniting] = useState(false)
  const before = useRef({ showedUpToday, ignite: false })
  useEffect(() => {
    const turnedOn = (showedUpToday && !before.current.showedUpToday) || (ignite && !before.current.ignite)
    before.current = { showedUpToday, ignite }
    if (turnedOn) setIgniting(true)
  }, [showedUpToday, ignite])
  useEffect(() => {
    if (!isIgniting) return
    const timer = window.setTimeout(() => setIgniting(false), igniteMs)
    return () => window.clearTimeout(timer)
  }, [isIgniting])
  return isIgniting
}
