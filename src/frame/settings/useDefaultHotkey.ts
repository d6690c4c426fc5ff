import { useEffect, useRef } from 'react'
import { hasBridge, setCaptureHotkey } from '@/platform/index.ts'
import { comboOfAccelerator, comboParts } from '@/settings/keyboard/keyCaps.ts'
import type { Notify } from '@/settings/rows/settingEntry.ts'
import { defaultSettings } from '@/settings/settings.ts'

const usual = defaultSettings.notes.captureHotkey

/**
 * After a reset the desktop must hear the default hotkey from here: everywhere else it counts as the one that the
 * desktop registers itself when it starts.
 */
export function useDefaultHotkey(hotkey: string | undefined, notify: Notify): void {
  const last = useRef(hotkey)
  useEffect(() => {
    if (last.current === hotkey) return
    last.current = hotkey
    if (hotkey !== usual || !hasBridge()) return
    void setCaptureHotkey(usual)
      .catch(() => false)
      .then((isTaken) => {
        const words = comboParts(comboOfAccelerator(usual)).join(' + ')
        if (!isTaken) notify(`${words} is already used by another app.`, 'error')
      })
  }, [hotkey, notify])
}
