import { useContext, useEffect, useEffectEvent, useRef, useState } from 'react'
import { closeEvent } from '@bridge/closing.ts'
import { getBridge } from '@/platform/index.ts'
import { ConfirmContext } from './confirm.tsx'

/**
 * Closes a form at once while it holds what it held when it came up, and asks first when something was typed, chosen or
 * drawn since. `holds` is plain data; null for a dialog with nothing in it to lose. What was typed elsewhere and brought
 * along is `unsavedAtFirst`, and asked about as well.
 */
export function useCloseWithCare(onClose: () => void, holds: unknown, unsavedAtFirst = false): () => void {
  const confirm = useContext(ConfirmContext)
  const [atFirst] = useState(() => (unsavedAtFirst ? null : JSON.stringify(holds)))
  const isAsking = useRef(false)
  const isEmpty = () => !confirm || JSON.stringify(holds) === atFirst

  const ask = async (after?: () => unknown) => {
    if (isAsking.current) return
    isAsking.current = true
    const isGivenUp = await confirm?.({
      title: 'Close without saving?',
      body: 'What you entered here will be lost.',
      tone: 'danger',
      confirmLabel: 'Discard',
      cancelLabel: 'Keep editing',
    })
    isAsking.current = false
    if (!isGivenUp) return
    onClose()
    after?.()
  }

  const onWindowCloses = useEffectEvent((event: Event) => {
    if (isEmpty()) return
    event.preventDefault()
    void ask(() => getBridge()?.invoke('close-app'))
  })
  useEffect(() => {
    const hold = (event: Event) => onWindowCloses(event)
    window.addEventListener(closeEvent, hold)
    return () => window.removeEventListener(closeEvent, hold)
  }, [])

  return () => (isEmpty() ? onClose() : void ask())
}
