import { useEffect, useEffectEvent, useState } from 'react'

const narrowest = 500

/** True in a window about as small as the mini timer, where the user may need help to get back. */
export function useRescueMode(onShrunk: () => void): boolean {
  const [isRescue, setIsRescue] = useState(() => window.innerWidth > 0 && window.innerWidth < narrowest)
  const onResize = useEffectEvent(() => {
    const width = window.innerWidth
    // A minimised window reports no width.
    if (width <= 0) return
    setIsRescue(width < narrowest)
    if (width < narrowest) onShrunk()
  })
  useEffect(() => {
    const listener = () => onResize()
    window.addEventListener('resize', listener)
    return () => window.removeEventListener('resize', listener)
  }, [])
  return isRescue
}
