import { useEffect, useRef, useState } from 'react'
import { useEscape } from '../dialogs/useEscape.ts'

/**
 * Open or closed, for a panel that the caller draws and places. `ref` holds both trigger and panel; `triggerRef` gets
 * focus back after Escape.
 */
export function usePopover<Holder extends HTMLElement = HTMLDivElement>() {
  const [open, setOpen] = useState(false)
  const ref = useRef<Holder>(null)
  const triggerRef = useRef<HTMLButtonElement>(null)

  useEscape(open, () => {
    setOpen(false)
    triggerRef.current?.focus()
  })

  useEffect(() => {
    if (!open) return
    const onPress = (event: MouseEvent) => {
      if (!ref.current?.contains(event.target as Node)) setOpen(false)
    }
    document.addEventListener('mousedown', onPress, true)
    return () => document.removeEventListener('mousedown', onPress, true)
  }, [open])

  return { open, setOpen, ref, triggerRef }
}
