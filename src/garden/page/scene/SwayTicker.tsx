import { useEffect } from 'react'
import { useThree } from '@react-three/fiber'

const everyMs = 90

/** Asks for a frame now and then, which is all that a breeze needs. */
export function SwayTicker() {
  const invalidate = useThree((state) => state.invalidate)
  useEffect(() => {
    const timer = window.setInterval(() => document.hidden || invalidate(), everyMs)
    return () => window.clearInterval(timer)
  }, [invalidate])
  return null
}
