import { useEffect, useEffectEvent } from 'react'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import type { ShortcutName } from '@/settings/settings.ts'
import { dialogLayers } from '@/ui/dialogs/dialogLayers.ts'
import { takesLetters } from '@/ui/page/typingTarget.ts'
import { comboOfEvent, sameCombo } from '@/settings/keyboard/keyCombo.ts'

type ShortcutHandlers = Readonly<Partial<Record<ShortcutName, () => void>>>

/**
 * Runs the user's own shortcuts while the component lives. A key that somebody has already answered, or that is
 * pressed in a text field, in a list to choose from or over a dialog, is none.
 */
export function useShortcuts(handlers: ShortcutHandlers): void {
  const { settings } = useSettings()

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.defaultPrevented || event.isComposing || dialogLayers.length > 0) return
    if (takesLetters(event.target)) return
    const pressed = comboOfEvent(event)
    const names = Object.keys(settings.shortcuts ?? {}) as ShortcutName[]
    for (const name of names) {
      const run = handlers[name]
      if (!run || !sameCombo(settings.shortcuts[name], pressed)) continue
      event.preventDefault()
      run()
    }
  })

  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [])
}
