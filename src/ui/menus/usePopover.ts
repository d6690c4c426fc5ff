import { useRef, useState } from 'react'
import { useEscape } from '../dialogs/useEscape.ts'
import { usePressOutside } from './usePressOutside.ts'

/**
 * Open or closed, for a panel that stands in the page beside its trigger. `ref` holds both; `triggerRef` gets the focus
 * back after Escape. What has to float above the page is a `Popover`.
 */
export function usePopover<Holder extends HTMLElement = HTMLDivElement>() {
  const [open, setOpen] = useState(false)
  const ref = useRef<Holder>(null)
  const triggerRef = useRef<HTMLButtonElement>(null)

  useEscape(open, () => {
    setOpen(false)
    triggerRef.current?.focus()
  })
  usePressOutside(open, [ref], () => setOpen(false))

  return { open, setOpen, ref, triggerRef }
}
