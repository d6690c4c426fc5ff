import { startTransition, useEffect, useState } from 'react'

/**
 * True once the browser has painted what was drawn with this key: for what lies out of sight and may come a moment
 * later.
 */
export function usePainted(key = ''): boolean {
  const [painted, setPainted] = useState<string | null>(null)
  useEffect(() => {
    let timer = 0
    const frame = requestAnimationFrame(() => {
      // The frame itself is painted only after its callbacks.
      timer = window.setTimeout(() => startTransition(() => setPainted(key)))
    })
    return () => {
      cancelAnimationFrame(frame)
      clearTimeout(timer)
    }
  }, [key])
  return painted === key
}
