import { useContext, useState } from 'react'
import { ConfirmContext } from './confirm.tsx'
import { useHeldPage } from './pageForms.ts'
import { useHeldWindow } from './useHeldWindow.ts'
import { useInFlight } from './useInFlight.ts'

/**
 * Closes a form at once while it holds what it held when it came up, and asks first when something was typed, chosen or
 * drawn since. `holds` is plain data; null for a dialog with nothing in it to lose. What was typed elsewhere and brought
 * along is `unsavedAtFirst`, and asked about as well. What is being saved is not lost.
 */
export function useCloseWithCare(
  onClose: () => void,
  holds: unknown,
  unsavedAtFirst = false,
  isSaving = false,
): () => void {
  const confirm = useContext(ConfirmContext)
  const [atFirst] = useState(() => (unsavedAtFirst ? null : JSON.stringify(holds)))
  const asking = useInFlight()
  const isEmpty = () => !confirm || JSON.stringify(holds) === atFirst

  const ask = () =>
    asking.run(async () => {
      const isGivenUp = await confirm?.({
        title: 'Close without saving?',
        body: 'What you entered here will be lost.',
        tone: 'danger',
        confirmLabel: 'Discard',
        cancelLabel: 'Keep editing',
      })
      if (isGivenUp) onClose()
      return isGivenUp
    })
  const mayGo = () => isSaving || isEmpty()
  useHeldWindow(() => !isEmpty(), ask)
  useHeldPage(() => !mayGo(), ask)

  return () => (mayGo() ? onClose() : void ask())
}
