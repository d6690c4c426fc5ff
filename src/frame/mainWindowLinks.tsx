import { useEffect, useRef, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { getMiniMode, hasBridge, onMiniModeChanged, onNavigate, setCaptureHotkey } from '@/platform/index.ts'
import { comboOfAccelerator, comboParts } from '@/settings/keyboard/keyCaps.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { toastSink } from '@/ui/toasts/toastSink.ts'

/**
 * Also registers the usual quick-capture hotkey, as the desktop does itself when it starts: since then a restore or a
 * reset may have brought it back.
 */
export function CaptureHotkeySync() {
  const { captureHotkey } = useSettings().settings.notes
  const last = useRef(captureHotkey)
  useEffect(() => {
    const isChange = last.current !== captureHotkey
    last.current = captureHotkey
    if (!captureHotkey || !hasBridge()) return
    void setCaptureHotkey(captureHotkey)
      .catch(() => false)
      .then((isTaken) => {
        const words = comboParts(comboOfAccelerator(captureHotkey)).join(' + ')
        if (isChange && !isTaken) toastSink()?.(`${words} is already used by another app.`, 'error')
      })
  }, [captureHotkey])
  return null
}

function useMiniMode(): boolean {
  const [isMini, setIsMini] = useState(false)
  useEffect(() => {
    let heard = false
    const stop = onMiniModeChanged((flag) => {
      heard = true
      setIsMini(flag)
    })
    void getMiniMode().then(
      (flag) => !heard && setIsMini(flag),
      () => undefined,
    )
    return stop
  }, [])
  return isMini
}

/** Whichever way mini mode ends, the user comes back to the focus timer. */
export function MiniModeReturn() {
  const isMini = useMiniMode()
  const wasMini = useRef(false)
  const navigate = useNavigate()
  useEffect(() => {
    const ended = wasMini.current && !isMini
    wasMini.current = isMini
    if (!ended) return undefined
    const timer = setTimeout(() => void navigate('/focus'), 100)
    return () => clearTimeout(timer)
  }, [isMini, navigate])
  return null
}

/** Opens the screen that a clicked desktop notice names, or something that stands around the screens. */
export function NoticeRoutes() {
  const navigate = useNavigate()
  useEffect(() => onNavigate((route) => route.startsWith('/') && void navigate(route)), [navigate])
  return null
}
