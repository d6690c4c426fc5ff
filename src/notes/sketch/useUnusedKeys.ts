import { useEffect, useEffectEvent } from 'react'
import { dialogLayers, isCovered } from '@/ui/dialogs/dialogLayers.ts'
import { isTextField } from '@/ui/page/typingTarget.ts'

/** Hears the keys that mean nothing else, wherever the focus is: no text, no "Undo" of a toast and no dialog in front. */
export function useUnusedKeys(onKey: (event: KeyboardEvent) => void): void {
  const onUnused = useEffectEvent(onKey)
  useEffect(() => {
    const layers = [...dialogLayers]
    const hear = (event: KeyboardEvent) => {
      // A held key goes on meaning what it met first.
      if (event.repeat || isTextField(event.target) || isCovered(layers)) return
      // Once everybody else has heard it.
      setTimeout(() => event.defaultPrevented || onUnused(event))
    }
    window.addEventListener('keydown', hear)
    return () => window.removeEventListener('keydown', hear)
  }, [])
}
