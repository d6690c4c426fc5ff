import { createContext, useCallback, useContext, useEffect, useMemo, useRef } from 'react'
import { flushSync } from 'react-dom'
import { savedOrTold, type Save } from '../toasts/savedOrTold.ts'
import { useLatest } from '../page/useLatest.ts'
import { useInFlight } from './useInFlight.ts'

export type { Save }

export type Saving = {
  readonly isSaving: boolean
  /** Runs one save at a time and closes the dialog after it. */
  readonly save: (work: Save) => void
}

/** One save at a time. After a good one the form closes; after a failed one it stays as it is. */
export function useSaving(onClose: () => void): Saving {
  const { run, isBusy } = useInFlight()
  const close = useLatest(onClose)
  const isOpen = useRef(false)
  useEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])

  const save = useCallback(
    (work: Save) =>
      void run(async () => {
        // Closed at once, before the next key press can save a second time. A form that the user has closed
        // meanwhile may be open again for something else.
        if (!(await savedOrTold(work)) || !isOpen.current) return
        flushSync(() => close.current())
      }),
    [run, close],
  )
  const isSaving = isBusy()
  return useMemo(() => ({ isSaving, save }), [isSaving, save])
}

export const SavingContext = createContext<Saving>({ isSaving: false, save: () => undefined })

/** For a further button inside a `SavingDialog` that saves in its own way. */
export const useSavingDialog = (): Saving => useContext(SavingContext)
