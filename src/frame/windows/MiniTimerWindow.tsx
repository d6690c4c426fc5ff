import { useEffect, useState } from 'react'
import type { TimerSnapshot } from '@bridge/status.ts'
import { formatClock, remainingFraction } from '@/timer/timerMath.ts'
import { FocusLine } from '@/focus/lines/FocusLine.tsx'
import { HourglassDial } from '@/focus/dial/HourglassDial.tsx'
import { SessionEndView } from '@/focus/end/SessionEndView.tsx'
import { getTimerState, onTimerState, sendMiniCommand, toggleMiniMode } from '@/platform'
import { ArrowUpRight, Pause, Play } from '@/ui/icons/icons.tsx'
import { dragWindow, miniSessionLabels, windowDragStyle, windowNoDragStyle } from './framelessWindow.ts'
import styles from './MiniTimerWindow.module.css'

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

/** The focus timer, floating over other windows. It only shows and asks: the timer runs in the main window. */
export function MiniTimerWindow() {
  const timer = useTimerSnapshot()
  const { mode, sessionType, duration } = timer
  const timeLeft = timer.timeLeft ?? duration * 60
  return (
    <main
      className={styles.window}
      style={windowDragStyle}
      data-session={sessionType}
      onPointerDown={dragWindow}
    >
      <header className={styles.head}>
        <span>{miniSessionLabels[sessionType] ?? miniSessionLabels.focus}</span>
        <button
          type="button"
          className={styles.button}
          style={windowNoDragStyle}
          title="Open Pellmora"
          aria-label="Open the full app"
          onClick={openApp}
        >
          <ArrowUpRight size={16} />
        </button>
      </header>
      {timer.linkedTaskTitle && sessionType === 'focus' && (
        <p className={styles.task} title={timer.linkedTaskTitle}>
          {timer.linkedTaskTitle}
        </p>
      )}
      <FocusLine
        short
        className={styles.line}
        enabled={timer.focusLines !== false}
        mode={mode}
        sessionType={sessionType}
        duration={duration}
        timeLeft={timeLeft}
        lastParkedAt={timer.lastParkedAt ?? 0}
        seed={timer.sessionStart ?? `${sessionType}-mini`}
      />
      {mode === 'completed' ? (
        <SessionEndView
          variant="mini"
          type={timer.lastType ?? sessionType}
          minutes={timer.lastMinutes ?? duration}
          interrupted={timer.lastInterrupted === true}
          onBreak={() => sendMiniCommand('break')}
          onFocus={() => sendMiniCommand('focus')}
          onOpen={openApp}
        />
      ) : (
        <Countdown mode={mode} duration={duration} timeLeft={timeLeft} />
      )}
    </main>
  )
}

const controls = {
  running: { label: 'Pause', command: 'pause', icon: Pause },
  paused: { label: 'Resume', command: 'resume', icon: Play },
  setup: { label: 'Start', command: 'start', icon: Play },
} as const

type CountdownProps = {
  readonly mode: keyof typeof controls
  readonly duration: number
  readonly timeLeft: number
}

function Countdown({ mode, duration, timeLeft }: CountdownProps) {
  const { label, command, icon: Icon } = controls[mode]
  return (
    <div className={styles.countdown}>
      <div className={styles.dial}>
        <HourglassDial
          mode={mode}
          durationMinutes={duration}
          remaining={remainingFraction(timeLeft, duration)}
        />
      </div>
      <p className={styles.clock}>{formatClock(timeLeft)}</p>
      <button
        type="button"
        className={styles.play}
        style={windowNoDragStyle}
        title={label}
        aria-label={label}
        onClick={() => sendMiniCommand(command)}
      >
        <Icon size={18} />
      </button>
    </div>
  )
}
