import { createContext, useCallback, useContext, useEffect, useRef, useState, type ReactNode } from 'react'
import { ConfirmDialog, type ConfirmOptions } from './ConfirmDialog.tsx'

export { ConfirmDialog } from './ConfirmDialog.tsx'
export type { ConfirmAlternative, ConfirmOptions } from './ConfirmDialog.tsx'

export type Confirm = (options: ConfirmOptions) => Promise<boolean>
type Request = { readonly options: ConfirmOptions; readonly resolve: (answer: boolean) => void }

/** Null where nobody can be asked. */
export const ConfirmContext = createContext<Confirm | null>(null)

/** Asks a question and answers true or false. An alternative runs its own action and answers false. */
export function useConfirm(): Confirm {
  const confirm = useContext(ConfirmContext)
  if (!confirm) throw new Error('useConfirm must be used within a ConfirmProvider')
  return confirm
}

export function ConfirmProvider({ children }: { readonly children?: ReactNode }) {
  const [shown, setShown] = useState<Request | null>(null)
  const current = useRef<Request | null>(null)
  const waiting = useRef<Request[]>([])

  const show = useCallback((request: Request | null) => {
    current.current = request
    setShown(request)
  }, [])

  const confirm = useCallback<Confirm>(
    (options) =>
      new Promise((resolve) => {
        const request = { options, resolve }
        if (current.current) waiting.current.push(request)
        else show(request)
      }),
    [show],
  )

  // Nobody can answer any more, and whoever asked goes on.
  useEffect(
    () => () => {
      for (const request of [current.current, ...waiting.current]) request?.resolve(false)
    },
    [],
  )

  const answer = (result: boolean) => {
    if (!shown || current.current !== shown) return
    shown.resolve(result)
    setShown(null)
    // The closed dialog gives focus back before the next one remembers where it was. Until then `current` stays set,
    // so that a request made in between keeps its place in the queue.
    setTimeout(() => show(waiting.current.shift() ?? null), 0)
  }

  return (
    <ConfirmContext value={confirm}>
      {children}
      {shown && <ConfirmDialog options={shown.options} onResult={answer} />}
    </ConfirmContext>
  )
}
