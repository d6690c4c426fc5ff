import type { MiniCommand, TimerSnapshot } from '@bridge/status.ts'
import { formatClock, remainingFraction } from '@/timer/timerMath.ts'
import { FocusLine } from '@/focus/lines/FocusLine.tsx'
import { HourglassDial } from '@/focus/dial/HourglassDial.tsx'
import { SessionEndView } from '@/focus/end/SessionEndView.tsx'
import { ArrowUpRight, Pause, Play } from '@/ui/icons/icons.tsx'
import { dragWindow, miniSessionLabels, windowDragStyle, windowNoDragStyle } from './framelessWindow.ts'
import styles from './MiniTimer.module.css'

type MiniTimerProps = {
  readonly timer: TimerSnapshot
  readonly onCommand: (command: MiniCommand) => void
  readonly onOpen: () => void
}

/** The focus timer as it floats over other windows. It only shows and asks: the timer runs in the main window. */
export function MiniTimer({ timer, onCommand, onOpen }: MiniTimerProps) {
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
          className={`centred ${styles.button}`}
          style={windowNoDragStyle}
          title="Open Pellmora"
          aria-label="Open the full app"
          onClick={onOpen}
        >
          <ArrowUpRight size={16} />
        </button>
      </header>
      {timer.linkedTaskTitle && sessionType === 'focus' && (
        <p className={`truncate ${styles.task}`} title={timer.linkedTaskTitle}>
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
          onBreak={() => onCommand('break')}
          onFocus={() => onCommand('focus')}
          onOpen={onOpen}
        />
      ) : (
        <Countdown mode={mode} duration={duration} timeLeft={timeLeft} onCommand={onCommand} />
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
  readonly onCommand: MiniTimerProps['onCommand']
}

function Countdown({ mode, duration, timeLeft, onCommand }: CountdownProps) {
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
        className={`centred ${styles.play}`}
        style={windowNoDragStyle}
        title={label}
        aria-label={label}
        onClick={() => onCommand(command)}
      >
        <Icon size={18} />
      </button>
    </div>
  )
}
