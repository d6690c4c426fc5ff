import { useContext, useState } from 'react'
import { ConfirmContext } from './confirm.tsx'

/**
 * Closes a form at once while it holds what it held when it came up, and asks first when something was typed, chosen or
 * drawn since. `holds` is plain data; null for a dialog with nothing in it to lose. What was typed elsewhere and brought
 * along is `unsavedAtFirst`, and asked about as well.
 */
export function useCloseWithCare(onClose: () => void, holds: unknown, unsavedAtFirst = false): () => void {
  const confirm = useContext(ConfirmContext)
  const [atFirst] = useState(() => (unsavedAtFirst ? null : JSON.stringify(holds)))
  return () => {
    if (!confirm || JSON.stringify(holds) === atFirst) return onClose()
    void confirm({
      title: 'Close without saving?',
      body: 'What you entered here will be lost.',
      tone: 'danger',
      confirmLabel: 'Discard',
      cancelLabel: 'Keep editing',
    }).then((isGivenUp) => isGivenUp && onClose())
  }
}
