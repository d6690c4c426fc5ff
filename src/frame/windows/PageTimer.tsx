import { useEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { onMiniModeChanged, toggleMiniMode } from '@/platform/index.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { hearPinned } from '@/timer/pinTimer.ts'
import { runMiniCommand, timerSnapshot } from '@/timer/timerSnapshot.ts'
import { sessionStart } from '@/timer/timerStorage.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import { MiniTimer } from './MiniTimer.tsx'

/** Draws the timer into the window that the browser keeps on top, on desktops that do not do so for a program. */
export function PageTimer() {
  const [opened, setOpened] = useState<Window | null>(null)
  useEffect(() => hearPinned(setOpened), [])
  useEffect(() => {
    if (!opened) return
    const onClose = () => {
      setOpened(null)
      void toggleMiniMode(false)
    }
    opened.addEventListener('pagehide', onClose)
    const stop = onMiniModeChanged((isMini) => !isMini && opened.close())
    return () => {
      opened.removeEventListener('pagehide', onClose)
      stop()
    }
  }, [opened])
  return opened && createPortal(<LiveTimer />, opened.document.body)
}

function LiveTimer() {
  const timer = useTimer()
  const { settings } = useSettings()
  return (
    <MiniTimer
      timer={timerSnapshot(timer, { focusLines: settings.focusLines, sessionStart: sessionStart.get() })}
      onCommand={(command) => runMiniCommand(command, timer, settings.timer)}
      onOpen={() => void toggleMiniMode(false)}
    />
  )
}
