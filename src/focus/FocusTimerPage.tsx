import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useLocation, useNavigate } from 'react-router-dom'
import { formatMinutes } from '@/dates/dates.ts'
import { hasBridge, readStored, toggleMiniMode } from '@/platform/index.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import type { FocusStartRequest } from '@/tasks/focusStart.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { Button, IconButton } from '@/ui/Button.tsx'
import { EmojiIcon } from '@/ui/EmojiIcon.tsx'
import { Pause, Pin, Play, Square, Target } from '@/ui/icons.tsx'
import { Modal } from '@/ui/Modal.tsx'
import { useToast } from '@/ui/toasts.tsx'
import { defaultMinutesForTask, formatClock, remainingFraction } from './dialMath.ts'
import { FocusLine } from './FocusLine.tsx'
import styles from './FocusTimerPage.module.css'
import { HourglassDial } from './HourglassDial.tsx'
import { SessionEndView } from './SessionEndView.tsx'
import { sessionChecklists } from './sessionChecklists.ts'
import { sessionStartKey } from './timerStorage.ts'
import { useTimer } from './timerStore.tsx'

/** The timer, and where every "Focus" button of the other screens leads. */
export function FocusTimerPage() {
  const timer = useTimer()
  const { mode, sessionType, duration, timeLeft, linkedTask } = timer
  const { settings } = useSettings()
  const [isChecklistOpen, setIsChecklistOpen] = useState(false)
  useStartRequest(() => setIsChecklistOpen(true))

  const isUnderWay = mode === 'running' || mode === 'paused'
  const statusLines = {
    setup: sessionType === 'focus' ? 'Drag the ring to set your time' : 'Set your break',
    running: sessionType === 'focus' ? 'Focusing' : 'On a break',
    paused: 'Paused',
  }

  const startLabel = sessionType === 'focus' ? 'Start focus' : 'Start break'
  const control = {
    setup: { label: startLabel, icon: Play, act: () => setIsChecklistOpen(true) },
    running: { label: 'Pause', icon: Pause, act: timer.pauseTimer },
    paused: { label: 'Resume', icon: Play, act: timer.resumeTimer },
    // The summary has buttons of its own.
    completed: null,
  }[mode]

  return (
    <div className={styles.page} data-session={sessionType}>
      <h1>Focus Time</h1>
      {mode === 'completed' || !control ? (
        <SessionEndView />
      ) : (
        <section className={styles.timer} aria-label="Timer">
          {linkedTask && sessionType === 'focus' && (
            <p className={styles.task}>
              <Target size={15} aria-hidden />
              <span title={linkedTask.title}>{linkedTask.title}</span>
            </p>
          )}
          <div className={styles.dial}>
            <HourglassDial
              mode={mode}
              durationMinutes={duration}
              remaining={remainingFraction(timeLeft, duration)}
              {...(mode === 'setup' && { onChangeMinutes: timer.setDuration })}
            />
          </div>
          <p className={styles.clock}>{formatClock(mode === 'setup' ? duration * 60 : timeLeft)}</p>
          <p className={styles.status} aria-live="polite">
            {statusLines[mode]}
          </p>
          <div className={styles.controls}>
            {/* One button in every mode, so that it keeps the focus. */}
            <Button variant="primary" size="lg" icon={control.icon} onClick={control.act}>
              {control.label}
            </Button>
            {isUnderWay && (
              <Button
                size="lg"
                icon={Square}
                title="End the session now. Minutes so far are still saved."
                onClick={() => timer.stopTimer({ summary: true })}
              >
                End
              </Button>
            )}
            {isUnderWay && hasBridge() && (
              <IconButton
                label="Pin mini timer"
                title="Pin a mini timer on top of other windows"
                icon={Pin}
                onClick={() => void toggleMiniMode(true)}
              />
            )}
          </div>
          <FocusLine
            card
            enabled={settings.focusLines !== false}
            mode={mode}
            sessionType={sessionType}
            duration={duration}
            timeLeft={timeLeft}
            taskTitle={linkedTask?.title ?? ''}
            seed={(isUnderWay && readStored(sessionStartKey)) || sessionType}
          />
        </section>
      )}
      <SessionChecklist
        isOpen={isChecklistOpen}
        onClose={() => setIsChecklistOpen(false)}
        onStart={() => {
          setIsChecklistOpen(false)
          timer.startTimer()
        }}
      />
    </div>
  )
}

/** Prepares the session that another screen asks for. Only the user starts it. */
function useStartRequest(onReady: () => void): void {
  const { state, pathname } = useLocation() as {
    readonly state: Partial<FocusStartRequest> | null
    readonly pathname: string
  }
  const navigate = useNavigate()
  const timer = useTimer()
  const { tasks } = useTasks()
  const toast = useToast()

  const prepare = useEffectEvent(({ taskId, taskTitle }: Partial<FocusStartRequest>) => {
    // Taken out of the history, where it would ask again after a reload.
    void navigate(pathname, { replace: true, state: null })
    if (timer.mode === 'running' || timer.mode === 'paused') {
      toast?.showToast('A session is already running. Finish or stop it first.', 'info')
      return
    }
    const task = tasks.find(({ id }) => id === taskId)
    if (task) {
      timer.setLinkedTask({
        id: task.id,
        title: task.title,
        description: task.description ?? '',
        category: task.category ?? '',
        estimated_minutes: task.estimated_minutes ?? 0,
      })
    } else if (taskId && taskTitle) timer.setLinkedTask({ id: taskId, title: taskTitle })
    timer.setSessionType('focus')
    if (timer.mode === 'completed') timer.setMode('setup')
    if (task) timer.setDuration(defaultMinutesForTask(task, timer.duration))
    onReady()
  })
  useEffect(() => {
    if (state?.autoStart) prepare(state)
  }, [state])
}

function SessionChecklist({
  isOpen,
  onClose,
  onStart,
}: {
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly onStart: () => void
}) {
  const { sessionType, duration, linkedTask } = useTimer()
  const start = useRef<HTMLButtonElement>(null)
  const list = sessionChecklists[sessionType]
  return (
    <Modal
      isOpen={isOpen}
      onClose={onClose}
      title={list.title}
      maxWidth={460}
      initialFocus={start}
      footer={
        <>
          <span className={styles.length}>{formatMinutes(duration)}</span>
          <Button ref={start} variant="primary" onClick={onStart}>
            {list.start}
          </Button>
        </>
      }
    >
      {linkedTask && sessionType === 'focus' && (
        <p className={styles.task}>
          <Target size={15} aria-hidden />
          <span title={linkedTask.title}>{linkedTask.title}</span>
        </p>
      )}
      <p className={styles.intro}>{list.intro}</p>
      <ul className={styles.checklist}>
        {list.items.map(({ emoji, lead, rest }) => (
          <li key={lead}>
            <EmojiIcon e={emoji} size={18} aria-hidden />
            <span>
              <strong>{lead}</strong> {rest}
            </span>
          </li>
        ))}
      </ul>
    </Modal>
  )
}
