import { hasBridge } from '@/platform/index.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Pause, Pin, Play, Square } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { clamp, formatClock, remainingFraction } from '@/timer/timerMath.ts'
import { dialMaxMinutes, dialMinMinutes } from '../dial/dialMath.ts'
import { FocusLine } from '../lines/FocusLine.tsx'
import { HourglassDial } from '../dial/HourglassDial.tsx'
import { lastParkedAt } from '@/timer/parkedThoughts.ts'
import { pinMiniTimer } from '@/timer/pinTimer.ts'
import { sessionStart } from '@/timer/timerStorage.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import type { TimerValue } from '@/timer/timerTypes.ts'
import { LengthPresets } from './LengthPresets.tsx'
import styles from './TimerPanel.module.css'
import { useFocusTask } from './useFocusTask.ts'

function statusLine({ mode, sessionType, lastSession }: TimerValue): string {
  if (mode === 'paused') return 'Paused'
  if (mode === 'completed') {
    if ((lastSession?.type ?? sessionType) !== 'focus') return 'Break over'
    return lastSession?.interrupted ? 'Session ended' : 'Session complete'
  }
  if (sessionType === 'focus') return mode === 'setup' ? 'Drag the ring to set your time' : 'Focusing'
  return mode === 'setup' ? 'Set your break' : 'On a break'
}

type TimerPanelProps = {
  /** For the moment after a start. */
  readonly isFlashing: boolean
  readonly onStart: () => void
}

export function TimerPanel({ isFlashing, onStart }: TimerPanelProps) {
  const timer = useTimer()
  const { mode, sessionType, duration, timeLeft, parked } = timer
  const { settings } = useSettings()
  const task = useFocusTask()
  const today = useNow()
  const isUnderWay = mode === 'running' || mode === 'paused'
  const seed = isUnderWay ? (sessionStart.get() ?? 'session') : `${sessionType}-${today.toLocaleDateString()}`

  return (
    <section className={styles.timer} aria-label="Timer" data-mode={mode}>
      <div className={styles.dial} data-flash={isFlashing || undefined}>
        <HourglassDial
          mode={mode}
          durationMinutes={duration}
          remaining={remainingFraction(timeLeft, duration)}
          {...(mode === 'setup' && {
            onChangeMinutes: (minutes: number) =>
              timer.setDuration(clamp(minutes, dialMinMinutes, dialMaxMinutes)),
          })}
        />
      </div>
      <div className={styles.readout}>
        {/* Not part of the live text, which would be read out every second. */}
        <p className={styles.clock}>{formatClock(mode === 'setup' ? duration * 60 : timeLeft)}</p>
        <p className={`row ${styles.status}`} aria-live="polite">
          {mode === 'running' && <span className={styles.pulse} />}
          {statusLine(timer)}
        </p>
      </div>
      {mode === 'setup' && <LengthPresets />}
      {mode !== 'completed' && <Controls onStart={onStart} />}
      <FocusLine
        card
        enabled={settings.focusLines !== false && mode !== 'completed'}
        mode={mode}
        sessionType={sessionType}
        duration={duration}
        timeLeft={timeLeft}
        taskTitle={task?.title ?? ''}
        seed={seed}
        lastParkedAt={lastParkedAt(parked)}
      />
    </section>
  )
}

function Controls({ onStart }: { readonly onStart: () => void }) {
  const { mode, sessionType, pauseTimer, resumeTimer, stopTimer } = useTimer()
  const isUnderWay = mode !== 'setup'
  const startLabel = sessionType === 'focus' ? 'Start focus' : 'Start break'
  const main =
    mode === 'running'
      ? { label: 'Pause', icon: Pause, act: pauseTimer }
      : mode === 'paused'
        ? { label: 'Resume', icon: Play, act: resumeTimer }
        : { label: startLabel, icon: Play, act: onStart }
  return (
    <div className={`row ${styles.controls}`}>
      {/* One button in every mode, so that it keeps the focus. */}
      <Button variant="primary" size="lg" icon={main.icon} className={styles.main} onClick={main.act}>
        {main.label}
      </Button>
      {isUnderWay && (
        <Button
          size="lg"
          icon={Square}
          title="End the session now. Minutes so far are still saved."
          onClick={() => stopTimer({ summary: true })}
        >
          End
        </Button>
      )}
      {isUnderWay && hasBridge() && (
        <IconButton
          label="Pin mini timer"
          title="Pin a mini timer on top of other windows"
          tooltip={false}
          size="lg"
          icon={Pin}
          onClick={() => void pinMiniTimer()}
        />
      )}
    </div>
  )
}
