import { useEffect, useRef, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { getMiniMode, hasBridge, onMiniModeChanged, onNavigate, setCaptureHotkey } from '@/platform/index.ts'
import { defaultSettings } from '@/settings/defaultSettings.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { leavePage } from '@/ui/dialogs/useHeldWindow.ts'

/** The main process registers this one itself at every start. */
const defaultCaptureHotkey = defaultSettings.notes.captureHotkey

/** Registers the user's own quick-capture hotkey again after each start and each change. */
export function CaptureHotkeySync() {
  const { settings } = useSettings()
  const hotkey = settings.notes?.captureHotkey ?? ''
  const registered = useRef(defaultCaptureHotkey)
  useEffect(() => {
    if (!hasBridge() || !hotkey || hotkey === registered.current) return
    registered.current = hotkey
    void setCaptureHotkey(hotkey).catch(() => false)
  }, [hotkey])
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
    const timer = setTimeout(() => leavePage(() => void navigate('/focus')), 100)
    return () => clearTimeout(timer)
  }, [isMini, navigate])
  return null
}

/** Opens the screen that a clicked desktop notice names. */
export function NoticeRoutes() {
  const navigate = useNavigate()
  useEffect(
    () => onNavigate((route) => route.startsWith('/') && leavePage(() => void navigate(route))),
    [navigate],
  )
  return null
}
