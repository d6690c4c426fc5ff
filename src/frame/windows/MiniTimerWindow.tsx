import { useEffect, useState } from 'react'
import type { TimerSnapshot } from '@bridge/status.ts'
import { getTimerState, onTimerState, sendMiniCommand, toggleMiniMode } from '@/platform'
import { MiniTimer } from './MiniTimer.tsx'

const notYet: TimerSnapshot = { mode: 'setup', sessionType: 'focus', duration: 25 }

/** The main window's timer as it was a moment ago. */
function useTimerSnapshot(): TimerSnapshot {
  const [snapshot, setSnapshot] = useState<TimerSnapshot | null>(null)
  useEffect(() => {
    const stop = onTimerState(setSnapshot)
    // What was pushed meanwhile is newer than this answer.
    void getTimerState().then(
      (kept) => setSnapshot((pushed) => pushed ?? kept),
      () => undefined,
    )
    return stop
  }, [])
  return snapshot ?? notYet
}

const openApp = () => void toggleMiniMode(false)

/** The mini timer in a window of its own. */
export const MiniTimerWindow = () => (
  <MiniTimer timer={useTimerSnapshot()} onCommand={sendMiniCommand} onOpen={openApp} />
)
