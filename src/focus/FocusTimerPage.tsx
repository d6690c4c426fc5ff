import { useEffect, useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { defaultMinutesForTask } from './dial/dialMath.ts'
import styles from './FocusTimerPage.module.css'
import { FocusTaskPickerDialog } from './page/FocusTaskPicker.tsx'
import { MusicCard } from './page/MusicCard.tsx'
import { ParkedThoughts } from './page/ParkedThoughts.tsx'
import { SessionChecklist } from './page/SessionChecklist.tsx'
import { SessionTabs } from './page/SessionTabs.tsx'
import { TaskCard } from './page/TaskCard.tsx'
import { TimerPanel } from './page/TimerPanel.tsx'
import { TodayCard } from './page/TodayCard.tsx'
import { useFocusNumbers } from './page/useFocusNumbers.ts'
import { useFocusTask, useLinkTask } from './page/useFocusTask.ts'
import { useStartRequest } from './page/useStartRequest.ts'
import { SessionEndView } from './end/SessionEndView.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { sessionMinutes } from '@/timer/timerSnapshot.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import { timerModes, type SessionType, type TimerMode } from '@/timer/timerTypes.ts'
import './session.css'

type Dialog =
  { readonly kind: 'checklist' | 'picker' } | { readonly kind: 'switch'; readonly type: SessionType }

const flashMs = 700

const isUnderWay = (mode: TimerMode) => mode === 'running' || mode === 'paused'

/** The timer, and where every "Focus" button of the other screens leads. */
export function FocusTimerPage() {
  const timer = useTimer()
  const { mode, sessionType } = timer
  const { timer: lengths } = useSettings().settings
  const task = useFocusTask()
  const linkTask = useLinkTask()
  const numbers = useFocusNumbers(useNow())
  const [dialog, setDialog] = useState<Dialog | null>(null)
  const [isFlashing, flash] = useFlash()
  useStartRequest(() => setDialog({ kind: 'checklist' }))

  // A session can start or end behind an open dialog: by a shortcut, in the mini timer, or because its time is up.
  if (dialog && (dialog.kind === 'switch') !== isUnderWay(mode)) setDialog(null)

  const close = () => setDialog(null)
  const pickType = (type: SessionType) => {
    if (type === sessionType) return
    if (isUnderWay(mode)) {
      setDialog({ kind: 'switch', type })
      return
    }
    const minutes = sessionMinutes(type, lengths)
    timer.setSessionType(type)
    timer.setDuration(type === 'focus' ? defaultMinutesForTask(task, minutes) : minutes)
    if (mode !== 'setup') timer.setMode('setup')
  }
  const endAndSwitch = (type: SessionType) => {
    timer.stopTimer()
    timer.setSessionType(type)
    timer.setDuration(sessionMinutes(type, lengths))
    close()
  }

  return (
    <div className={styles.page} data-session={sessionType}>
      <PageHeader title="Focus Time">
        <SessionTabs current={sessionType} onPick={pickType} />
      </PageHeader>
      <div className={styles.columns}>
        <div className={styles.main}>
          <TimerPanel isFlashing={isFlashing} onStart={() => setDialog({ kind: 'checklist' })} />
          {mode === 'completed' && <SessionEndView />}
        </div>
        <div className={styles.side}>
          <TaskCard focusedMinutes={numbers.taskMinutes} onChoose={() => setDialog({ kind: 'picker' })} />
          <ParkedThoughts />
          <TodayCard sessions={numbers.sessionsToday} />
          <MusicCard />
        </div>
      </div>
      <SessionChecklist
        isOpen={dialog?.kind === 'checklist'}
        onClose={close}
        onStart={() => {
          close()
          flash()
          timer.startTimer()
        }}
      />
      <FocusTaskPickerDialog
        isOpen={dialog?.kind === 'picker'}
        onClose={close}
        onPick={(picked) => {
          linkTask(picked)
          close()
        }}
      />
      {dialog?.kind === 'switch' && (
        <Modal
          isOpen
          onClose={close}
          title="End this session?"
          maxWidth={440}
          footer={
            <>
              <Button onClick={close}>Keep going</Button>
              <Button variant="primary" onClick={() => endAndSwitch(dialog.type)}>
                End and switch
              </Button>
            </>
          }
        >
          <p>
            Switching to {timerModes[dialog.type].label.toLowerCase()} ends the current session. Minutes so
            far are still saved.
          </p>
        </Modal>
      )}
    </div>
  )
}

function useFlash(): readonly [isFlashing: boolean, flash: () => void] {
  const [isFlashing, setFlashing] = useState(false)
  useEffect(() => {
    if (!isFlashing) return undefined
    const timer = setTimeout(() => setFlashing(false), flashMs)
    return () => clearTimeout(timer)
  }, [isFlashing])
  return [isFlashing, () => setFlashing(true)]
}
