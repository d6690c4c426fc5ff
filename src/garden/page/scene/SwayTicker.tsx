import { useEffect } from 'react'
import { useThree } from '@react-three/fiber'

const everyMs = 90
/** What a frame may take before the breeze costs more than it is worth. */
const slowFrameMs = 120
const patience = 5

/** Resolves when the frame that was asked for has been shown. */
const shown = () => new Promise<number>((done) => requestAnimationFrame(() => requestAnimationFrame(done)))

/**
 * Asks for a frame now and then, which is all that a breeze needs. Where frames are slow, as on a PC without a graphics
 * chip, the plants stand still and the page stays quick.
 */
export function SwayTicker() {
  const invalidate = useThree((state) => state.invalidate)
  useEffect(() => {
    let slow = 0
    let waiting = false
    const sway = async () => {
      if (document.hidden || waiting) return
      waiting = true
      const start = performance.now()
      invalidate()
      await shown()
      waiting = false
      slow = performance.now() - start > slowFrameMs ? slow + 1 : 0
      if (slow >= patience) window.clearInterval(timer)
    }
    const timer = window.setInterval(() => void sway(), everyMs)
    return () => window.clearInterval(timer)
  }, [invalidate])
  return null
}
