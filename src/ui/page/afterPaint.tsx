import { useEffect, useState, type ComponentType } from 'react'
import { firstPaint } from './firstPaint.ts'
import { onPaint } from './onPaint.ts'

/**
 * A part of a screen in a module of its own, fetched once the rest has been painted. From then on it is drawn at once:
 * a lazy component would show its fallback for at least 300 ms.
 */
export function afterPaint<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): ComponentType<Props> {
  let known: ComponentType<Props> | null = null
  return function Later(props: Props) {
    const [Shown, setShown] = useState(() => known)
    useEffect(() => {
      if (known) return undefined
      let gone = false
      const fetch = async () => {
        known = await load()
        if (!gone) setShown(() => known)
      }
      const callOff = onPaint(() => void firstPaint().then(fetch))
      return () => {
        gone = true
        callOff()
      }
    }, [])
    return Shown && <Shown {...props} />
  }
}
