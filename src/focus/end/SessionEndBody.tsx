import { useLayoutEffect, type ReactNode, type Ref } from 'react'
import { useNavigate } from 'react-router-dom'
import { countLabel } from '@/dates/dates.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Check, Coffee, Eye, Sun } from '@/ui/icons/icons.tsx'
import { CoinMark } from '@/rewards/emblems/CoinMark.tsx'
import { ProgressBar } from '@/ui/controls/Progress.tsx'
import { setSessionEndOpen } from '@/ui/dialogs/overlayFlags.ts'
import { comesByItself } from '@/ui/dialogs/secondPress.ts'
import { EndRing } from './EndRing.tsx'
import styles from './SessionEnd.module.css'
import { SessionTaskQuestion } from './SessionTaskQuestion.tsx'
import { goalPercent, sessionTitle, suggestBreak, todaySessionLine } from './sessionWords.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import type { LastSession } from '@/timer/timerTypes.ts'
import { useNextSteps } from './useNextSteps.ts'
import { useSessionOutcome } from './useSessionOutcome.ts'

/** Id of the timer page's card of parked thoughts, to which the inline summary scrolls. */
export const parkedThoughtsCardId = 'focus-parked-thoughts'

export type SessionEndBodyProps = {
  readonly variant?: 'inline' | 'overlay'
  readonly primaryRef?: Ref<HTMLButtonElement>
  readonly headingId?: string
}

/** What the session was and the obvious next steps; nothing while no session has just ended. */
export function SessionEndBody(props: SessionEndBodyProps) {
  const { mode, lastSession, sessionType } = useTimer()
  const isShown = mode === 'completed'
  useLayoutEffect(() => {
    setSessionEndOpen(isShown)
    return () => setSessionEndOpen(false)
  }, [isShown])
  if (!isShown) return null
  const isFocus = (lastSession?.type ?? sessionType) === 'focus'
  const End = isFocus ? FocusEnd : BreakEnd
  return <End key={lastSession?.endedAt} {...props} session={lastSession} />
}

type EndProps = SessionEndBodyProps & { readonly session: LastSession | null }

function BreakEnd({ primaryRef, headingId, session }: EndProps) {
  const { focusMinutes, startNext, doneForNow } = useNextSteps()
  return (
    <div ref={comesByItself} className={`column ${styles.body}`}>
      <EndRing icon={Coffee} />
      <div className={styles.title}>
        <h2 id={headingId}>Break&apos;s over.</h2>
        <p className={styles.line}>Ready when you are.</p>
      </div>
      <Actions
        primary={
          <Button
            ref={primaryRef}
            variant="primary"
            size="lg"
            onClick={() => startNext('focus', focusMinutes)}
          >
            Start focusing ({focusMinutes} min)
          </Button>
        }
      >
        <Button
          variant="quiet"
          onClick={() => startNext(session?.type === 'longBreak' ? 'longBreak' : 'shortBreak', 5)}
        >
          Five more minutes
        </Button>
        <Button variant="quiet" onClick={doneForNow}>
          Done for now
        </Button>
      </Actions>
    </div>
  )
}

function FocusEnd({ variant = 'inline', primaryRef, headingId, session }: EndProps) {
  const { duration, getTodayMinutes, dailyGoalHours } = useTimer()
  const { shortBreak, startNext, doneForNow } = useNextSteps()
  const minutes = session?.minutes || duration
  const interrupted = session?.interrupted === true
  const outcome = useSessionOutcome(session?.endedAt, session?.sessionId ?? null, minutes)
  const suggestion = suggestBreak(minutes, shortBreak)
  const goal = goalPercent(getTodayMinutes(), dailyGoalHours)

  return (
    <div ref={interrupted ? undefined : comesByItself} className={`column ${styles.body}`}>
      <EndRing icon={Check} fraction={interrupted && duration > 0 ? minutes / duration : 1} />
      <div className={styles.title}>
        <h2 id={headingId}>{sessionTitle(minutes, { interrupted })}</h2>
        <p className={styles.line}>
          {interrupted
            ? "Every minute counts. It's saved."
            : todaySessionLine(outcome.sessionsToday, getTodayMinutes())}
        </p>
      </div>
      {!interrupted && dailyGoalHours > 0 && (
        <div className={`caption ${styles.goal}`} title={`Daily goal ${goal}%`}>
          <ProgressBar value={goal} max={100} label="Daily goal" className={styles.goalBar} />
          <span>daily goal {goal}%</span>
        </div>
      )}
      <SessionTaskQuestion taskId={session?.taskId ?? null} />
      <ParkedReminder variant={variant} />
      {outcome.isRewarded && (
        <div className={styles.rewards} aria-live="polite">
          {outcome.reward && (
            <span>
              <CoinMark size={16} /> {outcome.reward}
            </span>
          )}
          {outcome.hasSunshine && (
            <span>
              <Sun size={16} /> A drop of sunshine for your garden
            </span>
          )}
        </div>
      )}
      <Actions
        primary={
          <Button
            ref={primaryRef}
            variant="primary"
            size="lg"
            icon={suggestion.kind === 'eyeRest' ? Eye : Coffee}
            onClick={() => startNext('shortBreak', suggestion.minutes)}
          >
            {suggestion.label}
          </Button>
        }
      >
        <Button variant="quiet" onClick={() => startNext('focus', minutes)}>
          Another session
        </Button>
        <Button variant="quiet" onClick={doneForNow}>
          Done for now
        </Button>
      </Actions>
    </div>
  )
}

function Actions({ primary, children }: { readonly primary: ReactNode; readonly children: ReactNode }) {
  return (
    <div data-keep-clear className={styles.actions}>
      {primary}
      <div className={`wrap ${styles.links}`}>{children}</div>
    </div>
  )
}

function ParkedReminder({ variant }: { readonly variant: 'inline' | 'overlay' }) {
  const { parked } = useTimer()
  const navigate = useNavigate()
  if (parked.length === 0) return null
  const review = () => {
    if (variant === 'overlay') void navigate('/focus')
    else
      document.getElementById(parkedThoughtsCardId)?.scrollIntoView({ behavior: 'smooth', block: 'nearest' })
  }
  return (
    <p className={`hint ${styles.parked}`}>
      You parked {countLabel(parked.length, 'thought')}.
      <Button size="sm" variant="quiet" onClick={review}>
        Review
      </Button>
    </p>
  )
}
