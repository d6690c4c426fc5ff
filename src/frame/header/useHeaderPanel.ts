import type { FocusEvent } from 'react'
import { usePopover } from '@/ui/menus/usePopover.ts'

/** A popover that also closes when the focus moves on. `holder` goes on the element round trigger and panel. */
export function useHeaderPanel() {
  const { open, setOpen, ref, triggerRef } = usePopover()
  const onBlur = ({ currentTarget, relatedTarget }: FocusEvent<HTMLElement>) => {
    if (relatedTarget && !currentTarget.contains(relatedTarget)) setOpen(false)
  }
  return { open, setOpen, triggerRef, holder: { ref, onBlur } }
}
