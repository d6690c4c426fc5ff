import { useEffect, useRef } from 'react'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { focusableIn } from '@/ui/dialogs/focusable.ts'
import { useCloseWithCare } from '@/ui/dialogs/useCloseWithCare.ts'
import { accountViews } from './accountViews.tsx'
import { useAccountSheet, type AccountSheetProps } from './useAccountSheet.ts'

/** Create an account, sign in, choose a new password, sign out. A fresh one each time it opens. */
export default function AccountSheet(props: AccountSheetProps) {
  const sheet = useAccountSheet(props)
  const { title, View } = accountViews[sheet.view]
  // Who comes back from their mail presses beside it, and the code has no other place.
  const close = useCloseWithCare(sheet.close, sheet.holds)
  return (
    <Modal isOpen title={title} size="sm" onClose={close}>
      <div ref={useSteadyFocus(sheet.view, sheet.isBusy)}>
        <View key={sheet.view} sheet={sheet} status={props.status} onDone={props.onClose} />
      </div>
    </Modal>
  )
}

/**
 * A new view begins at its first field. Fields and buttons lose the focus while a request runs; afterwards it is back
 * where it was.
 */
function useSteadyFocus(view: string, isBusy: boolean) {
  const box = useRef<HTMLDivElement>(null)
  const last = useRef<{ view: string; element: Element | null }>({ view: '', element: null })

  useEffect(() => {
    const remember = () => {
      if (box.current?.contains(document.activeElement)) last.current.element = document.activeElement
    }
    document.addEventListener('focusin', remember)
    return () => document.removeEventListener('focusin', remember)
  }, [])

  useEffect(() => {
    if (isBusy || !box.current) return
    const { element } = last.current
    const isNew = last.current.view !== view
    last.current.view = view
    if (!isNew && document.activeElement !== document.body) return
    const kept = !isNew && element?.isConnected ? (element as HTMLElement) : null
    const first = box.current.querySelector<HTMLElement>('input:enabled') ?? focusableIn(box.current).at(-1)
    ;(kept ?? first)?.focus()
  }, [view, isBusy])
  return box
}
