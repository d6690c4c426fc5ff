import { useEffect, useEffectEvent } from 'react'
import { dialogLayers } from '@/ui/dialogs/dialogLayers.ts'
import { comboOfEvent, paletteCombo, sameCombo } from '@/settings/keyboard/keyCombo.ts'

/** Rich text has a use of its own for Ctrl+K; a plain field has none. */
export const isRichTextTarget = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement &&
  (target.isContentEditable || target.closest('[contenteditable=""], [contenteditable="true"]') !== null)

/** Ctrl+K opens the palette and closes it again. */
export function usePaletteKey(active: boolean, open: boolean, setOpen: (open: boolean) => void): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.defaultPrevented || !sameCombo(comboOfEvent(event), paletteCombo)) return
    if (isRichTextTarget(event.target)) return
    event.preventDefault()
    // Whatever covers the window wants its answer first.
    if (open || dialogLayers.length === 0) setOpen(!open)
  })
  useEffect(() => {
    if (!active) return
    const listener = (event: KeyboardEvent) => onKeyDown(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [active])
}
