import { useEffect, useEffectEvent } from 'react'
import { closeEvent } from '@bridge/closing.ts'
import { getBridge } from '@/platform/index.ts'

const leaveEvent = 'pellmora:leave-page'

/** For a change of the page that comes from outside it: an open form with unsaved input may ask first, or stay. */
export function leavePage(go: () => void): void {
  if (window.dispatchEvent(new CustomEvent(leaveEvent, { cancelable: true, detail: go }))) go()
}

type LetGo = () => Promise<boolean | undefined>

function useHeld(kind: string, isHeld: () => boolean, letGo: LetGo, goOn: (event: Event) => unknown): void {
  const onLeaving = useEffectEvent(async (event: Event) => {
    if (!isHeld()) return
    event.preventDefault()
    if (await letGo()) await goOn(event)
  })
  useEffect(() => {
    const hold = (event: Event) => void onLeaving(event)
    window.addEventListener(kind, hold)
    return () => window.removeEventListener(kind, hold)
  }, [kind])
}

/** The window stays while `isHeld` says so, and closes after all once `letGo` has answered true. */
export const useHeldWindow = (isHeld: () => boolean, letGo: LetGo): void =>
  useHeld(closeEvent, isHeld, letGo, () => getBridge()?.invoke('close-app'))

/** The same for the page, when something calls `leavePage`. */
export const useHeldPage = (isHeld: () => boolean, letGo: LetGo): void =>
  useHeld(leaveEvent, isHeld, letGo, (event) => (event as CustomEvent<() => void>).detail())
