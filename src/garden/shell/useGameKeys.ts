import { useEffect } from 'react'
import { useTimer } from '@/timer/timerStore.tsx'
import { dialogLayers } from '@/ui/dialogs/dialogLayers.ts'
import { isTypingTarget } from '@/ui/page/typingTarget.ts'
import { useLatest } from '@/ui/page/useLatest.ts'

/** A key that is meant for the scene: nothing is being typed, and no dialog is open. */
export const isGameKey = ({ ctrlKey, metaKey, altKey, target }: KeyboardEvent): boolean =>
  !(ctrlKey || metaKey || altKey) &&
  dialogLayers.length === 0 &&
  !isTypingTarget(target) &&
  !isTypingTarget(document.activeElement)

/** Hands the keys to a game, except while its scene is covered; `act` answers whether a key meant something. */
export function useGameKeys(act: (event: KeyboardEvent) => boolean): void {
  const isCovered = useTimer((timer) => timer.isActive)
  const actNow = useLatest(act)
  useEffect(() => {
    if (isCovered) return undefined
    const onKey = (event: KeyboardEvent) => {
      if (isGameKey(event) && actNow.current(event)) event.preventDefault()
    }
    window.addEventListener('keydown', onKey)
    return () => window.removeEventListener('keydown', onKey)
  }, [isCovered, actNow])
}
