import { useEffect, useEffectEvent, useRef } from 'react'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import type { KeyCombo, ShortcutName } from '@/settings/settings.ts'
import { dialogLayers } from '@/ui/dialogs/dialogLayers.ts'
import { comboOfEvent, sameCombo } from '@/settings/keyboard/keyCombo.ts'

type ShortcutHandlers = Readonly<Partial<Record<ShortcutName, () => void>>>

const isTextTarget = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement &&
  (['INPUT', 'TEXTAREA', 'SELECT'].includes(target.tagName) || target.isContentEditable)

/** Pressed again within this time, the keys that closed a dialog are still meant for it. */
const secondPressMs = 500

/**
 * Runs the user's own shortcuts while the component lives. A key that somebody has already answered, or that is
 * pressed in a text field or over a dialog, is none.
 */
export function useShortcuts(handlers: ShortcutHandlers): void {
  const { settings } = useSettings()
  const answeredElsewhere = useRef<{ readonly combo: KeyCombo; readonly at: number } | null>(null)

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const pressed = comboOfEvent(event)
    // The dialog may be gone already.
    if (event.defaultPrevented) answeredElsewhere.current = { combo: pressed, at: event.timeStamp }
    if (event.defaultPrevented || dialogLayers.length > 0) return
    if (event.isComposing || isTextTarget(event.target)) return
    const answered = answeredElsewhere.current
    if (answered && event.timeStamp - answered.at < secondPressMs && sameCombo(answered.combo, pressed))
      return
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
