import { useState, type ReactNode } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Checkbox } from '@/ui/controls/Checkbox.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { takeFocus } from '@/ui/dialogs/focusable.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { Check, Moon, PenLine } from '@/ui/icons/icons.tsx'
import { focusMinutesSince, habitsKeptSince, minutesLabel } from '../dayCycle.ts'
import styles from './CloseDayDialog.module.css'
import type { Day } from './useDay.ts'
import type { LeftOver } from './useTodayActions.ts'

type Step = 'summary' | 'carry' | 'done'

type CloseDayProps = {
  /** As it was when the dialog opened: once moved, its tasks are no longer in its list. */
  readonly day: Day
  readonly onDismiss: () => void
  /** True when both lists are written. */
  readonly onCarryOver: (leftOver: LeftOver) => Promise<boolean>
  readonly onClosed: (next: 'rest' | 'write') => void
}

/** A short look back, a place for what is unfinished, and the end of the day. */
export function CloseDayDialog({ day, onDismiss, onCarryOver, onClosed }: CloseDayProps) {
  const [step, setStep] = useState<Step>('summary')
  const { day: key, open: tasks } = day.ending
  const [kept, setKept] = useState<ReadonlySet<string>>(() => new Set(tasks.map(({ id }) => id)))
  const { run, isBusy } = useInFlight()
  const ids = tasks.map(({ id }) => id)

  const carryOver = () =>
    run(async () => {
      const isMoved = await onCarryOver({
        day: key,
        keep: ids.filter((id) => kept.has(id)),
        drop: ids.filter((id) => !kept.has(id)),
        onTakenBack: () => setStep('carry'),
      })
      if (isMoved) setStep('done')
    })

  return (
    <Modal
      isOpen
      size="sm"
      onClose={onDismiss}
      title={
        <span className={`row hint ${styles.title}`}>
          <Moon size={16} /> Close your day
        </span>
      }
    >
      {step === 'summary' && (
        <Summary day={day}>
          <Button
            ref={takeFocus}
            variant="primary"
            className={styles.next}
            onClick={() => setStep(tasks.length > 0 ? 'carry' : 'done')}
          >
            Next
          </Button>
        </Summary>
      )}
      {step === 'carry' && (
        <div className={styles.step}>
          <h3>Move these to tomorrow?</h3>
          <p>Unfinished is normal. Writing down where they go lets your mind let go of them.</p>
          <ul className={styles.tasks}>
            {tasks.map(({ id, title }) => (
              <li key={id}>
                <Checkbox
                  checked={kept.has(id)}
                  onChange={(keep) =>
                    setKept(
                      (before) =>
                        new Set(keep ? [...before, id] : [...before].filter((other) => other !== id)),
                    )
                  }
                >
                  <span>{title}</span>
                  <small className="hint">{kept.has(id) ? 'Tomorrow' : 'Back to the list'}</small>
                </Checkbox>
              </li>
            ))}
          </ul>
          <div className={styles.buttons}>
            <Button variant="quiet" onClick={() => setStep('summary')}>
              Back
            </Button>
            <Button ref={takeFocus} variant="primary" busy={isBusy()} onClick={() => void carryOver()}>
              {kept.size > 0 ? `Move ${kept.size} to tomorrow` : 'Continue'}
            </Button>
          </div>
        </div>
      )}
      {step === 'done' && (
        <div className={styles.step}>
          <h3>Done for today</h3>
          <p>
            {(day.isNextDayPlanned || kept.size > 0) && "Tomorrow's list is ready. "}
            If you like, write a short evening review: what went well, what you learned, what&apos;s next.
          </p>
          <div className={styles.buttons}>
            <Button icon={PenLine} onClick={() => onClosed('write')}>
              Write in diary
            </Button>
            <Button ref={takeFocus} variant="primary" icon={Moon} onClick={() => onClosed('rest')}>
              Close the day
            </Button>
          </div>
        </div>
      )}
    </Modal>
  )
}

const shownTasks = 6
const shownHabits = 4

function Summary({ day, children }: Pick<CloseDayProps, 'day'> & { readonly children: ReactNode }) {
  const { day: key, done } = day.ending
  const habitsKept = habitsKeptSince(key, day.habits)
  const minutes = focusMinutesSince(key, day.focusHistory)
  const count = done.length + habitsKept.length
  const wins = [...done.slice(0, shownTasks), ...habitsKept.slice(0, shownHabits)]
  const figures = [
    [String(done.length), `${done.length === 1 ? 'task' : 'tasks'} done`],
    [minutesLabel(minutes), 'focused'],
    [String(habitsKept.length), `${habitsKept.length === 1 ? 'habit' : 'habits'} kept`],
  ] as const
  return (
    <div className={styles.step}>
      <h3>{count > 0 || minutes > 0 ? 'Look what you did today' : 'Some days are for resting'}</h3>
      <ul className={styles.figures}>
        {figures.map(([figure, label]) => (
          <li key={label} className="hint">
            <b className="name">{figure}</b> {label}
          </li>
        ))}
      </ul>
      {wins.length > 0 ? (
        <ul className={styles.wins}>
          {wins.map(({ id, title }) => (
            <li key={id}>
              <Check size={15} strokeWidth={2.5} />
              {title}
            </li>
          ))}
          {count > shownTasks + shownHabits && <li className={styles.more}>and more</li>}
        </ul>
      ) : (
        minutes === 0 && <p>Nothing logged today, and that&apos;s allowed. Tomorrow is a fresh start.</p>
      )}
      {children}
    </div>
  )
}
