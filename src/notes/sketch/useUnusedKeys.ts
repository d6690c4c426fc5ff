import { useEffect, useEffectEvent } from 'react'
import { dialogLayers, topLayer } from '@/ui/dialogs/dialogLayers.ts'
import { isTextField } from '@/ui/page/typingTarget.ts'

/** Hears the keys that mean nothing else, wherever the focus is: no text, no "Undo" of a toast and no dialog in front. */
export function useUnusedKeys(onKey: (event: KeyboardEvent) => void): void {
  const onUnused = useEffectEvent(onKey)
  useEffect(() => {
    const layers = [...dialogLayers]
    const hear = (event: KeyboardEvent) => {
      const top = topLayer()
      const isBehind = top && !layers.includes(top)
      // A held key goes on meaning what it met first.
      if (event.defaultPrevented || event.repeat || isTextField(event.target) || isBehind) return
      onUnused(event)
    }
    // Behind everybody who has begun to listen since, as a toast does.
    const goLast = () => {
      window.removeEventListener('keydown', hear)
      window.addEventListener('keydown', hear)
    }
    window.addEventListener('keydown', goLast, true)
    return () => {
      window.removeEventListener('keydown', goLast, true)
      window.removeEventListener('keydown', hear)
    }
  }, [])
}
