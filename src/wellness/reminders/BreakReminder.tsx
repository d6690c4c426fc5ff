import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { useTimer } from '@/timer/timerStore.tsx'
import { notifyUser } from '@/platform/index.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { storedValue } from '@/store/storedValue.ts'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Coffee, X } from '@/ui/icons/icons.tsx'
import { comesByItself } from '@/ui/dialogs/secondPress.ts'
import { onSignOfLife } from '@/ui/page/onSignOfLife.ts'
import { breakRotation, wellnessPractices, type Practice } from '../practices/practices.ts'
import styles from './BreakReminder.module.css'
import { afterBreak, snoozed, stepBreakReminder, withInput, type BreakReminderState } from './breakRule.ts'
import { useWindDown } from './useWindDown.ts'

const breakTaken = 'pellmora:break-taken'
/** A calm practice is done, so the time at the screen counts anew. */
export const announceBreakTaken = (): void => void window.dispatchEvent(new Event(breakTaken))

const checkMs = 20_000
/** How many reminders this PC has had: each suggests the next practice in turn. */
const remindersGiven = storedValue({
  key: 'wellness_break_rotation',
  fallback: 0,
  parse: (count) => Number(count) || undefined,
})

const practiceRoute = ({ id }: Practice) => `/wellness?practice=${id}`

/** Suggests a short break after a long stretch at the screen, and winds the window down before bedtime. */
export function BreakReminder() {
  useWindDown()
  const { everyMin, enabled } = useSettings().settings.wellness.breaks
  const { mode, isBreakOver } = useTimer(({ mode, lastSession }) => ({
    mode,
    isBreakOver: mode === 'completed' && lastSession !== null && lastSession.type !== 'focus',
  }))
  const navigate = useNavigate()
  const [suggested, setSuggested] = useState<Practice | null>(null)
  // Written with every movement of the mouse, so it must not draw anything.
  const stretch = useRef<BreakReminderState>({ activeSince: null, lastInput: 0, snoozeUntil: null })

  const check = useEffectEvent(() => {
    const step = stepBreakReminder(stretch.current, {
      now: Date.now(),
      everyMin,
      focusing: mode === 'running',
      enabled,
    })
    stretch.current = step.state
    if (!step.remind) return
    const practice = wellnessPractices[breakRotation[remindersGiven.get() % breakRotation.length]!]
    remindersGiven.set((count) => count + 1)
    setSuggested(practice)
    if (document.hasFocus()) return
    notifyUser({
      title: 'Time for a short break',
      body: `${everyMin} minutes at the screen. ${practice.title}, about ${practice.minutes} min?`,
      route: practiceRoute(practice),
    })
  })

  useEffect(() => {
    stretch.current = { ...stretch.current, lastInput: Date.now() }
    const onInput = () => {
      stretch.current = withInput(stretch.current, Date.now())
    }
    const onBreakTaken = () => {
      stretch.current = afterBreak(stretch.current, Date.now())
      setSuggested(null)
    }
    const stopHearing = onSignOfLife(onInput)
    window.addEventListener(breakTaken, onBreakTaken)
    const timer = setInterval(() => check(), checkMs)
    return () => {
      clearInterval(timer)
      stopHearing()
      window.removeEventListener(breakTaken, onBreakTaken)
    }
  }, [])

  // Whoever comes from a break of the focus timer is not sent into the next one.
  useEffect(() => {
    if (isBreakOver) announceBreakTaken()
  }, [isBreakOver])

  if (!suggested) return null
  const close = () => setSuggested(null)
  if (mode === 'running') close()
  return (
    <aside ref={comesByItself} role="status" className={styles.card} data-hue={suggested.color}>
      <span className={`centred ${styles.picture}`}>
        <EmojiIcon e={suggested.emoji} size={20} />
      </span>
      <div className={styles.text}>
        <strong>Time for a short break</strong>
        <p>
          {everyMin} min at the screen. {suggested.title}, about {suggested.minutes} min.
        </p>
      </div>
      <IconButton
        label="Dismiss"
        icon={X}
        size="sm"
        tooltip={false}
        className={styles.dismiss}
        onClick={close}
      />
      <div className={styles.actions}>
        <Button
          size="sm"
          variant="primary"
          icon={Coffee}
          onClick={() => {
            close()
            void navigate(practiceRoute(suggested))
          }}
        >
          Start
        </Button>
        <Button
          size="sm"
          onClick={() => {
            stretch.current = snoozed(stretch.current, Date.now(), everyMin)
            close()
          }}
        >
          In 10 min
        </Button>
        <Button size="sm" variant="quiet" onClick={close}>
          Skip
        </Button>
      </div>
    </aside>
  )
}
