import { useEffect, useEffectEvent } from 'react'
import { closeEvent } from '@bridge/closing.ts'
import { getBridge } from '@/platform/index.ts'

/** The window stays while `isHeld` says so, and closes after all once `letGo` has answered true. */
export function useHeldWindow(isHeld: () => boolean, letGo: () => Promise<boolean | undefined>): void {
  const onClosing = useEffectEvent(async (event: Event) => {
    if (!isHeld()) return
    event.preventDefault()
    if (await letGo()) await getBridge()?.invoke('close-app')
  })
  useEffect(() => {
    const hold = (event: Event) => void onClosing(event)
    window.addEventListener(closeEvent, hold)
    return () => window.removeEventListener(closeEvent, hold)
  }, [])
}
