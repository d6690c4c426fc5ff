/*
 * Shows the evening routine in a dialog with three steps: a plan for tomorrow, a review in the
 * Diary and a breathing practice. What is stored for the evening is merged with what can be seen
 * now, namely a written review or a finished practice, and the merged marks are written back when
 * they bring news. The plan has its own draft and reaches the stored routine through a callback.
 * Finishing saves an open plan first, then notes the time and closes the day, and a failed save
 * stops it before either.
 */
import { useEffect, useState, type ReactNode } from 'react'
import { dayPhase } from '@/dates/dayPhase.ts'
import { livedDay } from '@/dates/livedDay.ts'
import { countWords } from '@/diary/diaryEntry.ts'
import { diaryService } from '@/diary/diaryService.ts'
import { entryTemplates } from '@/diary/diaryWords.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useAccountCopy } from '@/store/accountCopy.ts'
import { useStored } from '@/store/storedValue.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { BookOpen, Check, Moon, Wind } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { closeDay } from './dayClosing.ts'
import { eveningAtHand, eveningRoutineFor, eveningRoutineProgress } from './eveningRoutine.ts'
import { eveningRoutineValue } from './eveningRoutineValue.ts'
import styles from './EveningRoutineDialog.module.css'
import { PlanStep } from './PlanStep.tsx'
import { useEveningDraft, usePlan } from './usePlan.ts'

/**
 * An entry counts as a review when it has more words than this, so a template left as it was
 * doesn't count.
 */
const templateWords = countWords(entryTemplates.evening)

type EveningRoutineProps = {
  readonly onClose: () => void
  /** A 4-7-8 practice is in this evening's log. */
  readonly breathed: boolean
  readonly onReview: () => void
  readonly onBreathe: () => void
}

export function EveningRoutineDialog({
  isOpen,
  ...props
}: EveningRoutineProps & { readonly isOpen: boolean }) {
  // Closing unmounts the routine, so its state, above all the evening it was opened for, is chosen
  // anew at the next opening.
  return isOpen ? <OpenRoutine {...props} /> : null
}

/** Whether tonight's review in the Diary has more than its template. */
function useReviewInDiary(day: string): boolean {
  // Keeps the day and not a plain yes, so that the answer for one evening is no longer true as
  // soon as the day changes, even before the new query returns.
  const [reviewedDay, setReviewedDay] = useState('')
  useEffect(() => {
    let isGone = false
    void diaryService.longestEntry('evening', day).then(
      (words) => {
        if (!isGone && words > templateWords) setReviewedDay(day)
      },
      () => undefined,
    )
    // A query that ends after the day has changed or the dialog has closed must not set state any
    // more. A failed query is ignored, and the step then relies on its stored mark.
    return () => {
      isGone = true
    }
  }, [day])
  return reviewedDay === day
}

function Step({
  number,
  title,
  isDone,
  children,
}: {
  readonly number: number
  readonly title: string
  readonly isDone: boolean
  readonly children: ReactNode
}) {
  // With undefined, React leaves the attribute out. A plain false would be written as the text
  // "false", and a style for [data-done] would match it.
  return (
    <li className={styles.step} data-done={isDone || undefined}>
      <span className={`centred name ${styles.number}`}>
        {isDone ? <Check size={15} strokeWidth={2.5} /> : number}
      </span>
      <div>
        <h4>{title}</h4>
        {children}
      </div>
    </li>
  )
}

function OpenRoutine({ onClose, breathed: hasBreathed, onReview, onBreathe }: EveningRoutineProps) {
  const toast = useToast()
  const now = useNow()
  const { calendar, wellness } = useSettings().settings
  const phase = dayPhase({ now, workEnd: calendar.workEnd, windDown: wellness.windDown })
  const [stored, setStored] = useStored(eveningRoutineValue)
  const draft = useEveningDraft(now, phase)
  // Fixed at the first render, so that midnight or a new morning doesn't move an open dialog to
  // another day. A draft that exists brings its own evening; without one, the lived day counts.
  const [openedFor] = useState(() => draft[0]?.evening ?? livedDay(now))
  // Days are compared as text, which works because the year comes first: '2026-06-02' is greater
  // than '2026-06-01'. A stored routine for a later day takes precedence over the day of opening.
  const evening = eveningAtHand(stored && stored.day > openedFor ? stored.day : openedFor, now, phase)
  // Shared by Finish and by the save button of the plan, so either one shows as busy while the
  // other works.
  const { run, isBusy } = useInFlight()
  const isReviewWritten = useReviewInDiary(evening)

  const saved = eveningRoutineFor(stored, evening)
  const routine = {
    ...saved,
    reviewed: saved.reviewed || isReviewWritten,
    breathed: saved.breathed || hasBreathed,
  }
  const { reviewed, breathed, doneAt } = routine
  // Noted by itself only where tonight's routine, begun on another PC, would be known here.
  const isCurrent = useAccountCopy() === 'current'
  const hasNews = isCurrent && (reviewed !== saved.reviewed || breathed !== saved.breathed)
  // Writing makes the saved marks equal to the seen ones, which turns hasNews off, so the effect
  // doesn't run in a circle.
  useEffect(() => {
    if (hasNews) setStored((current) => ({ ...eveningRoutineFor(current, evening), reviewed, breathed }))
  }, [hasNews, reviewed, breathed, evening, setStored])

  // Built on the value current at the time of writing, so marks that were set while the tasks were
  // being saved are kept.
  const plan = usePlan(saved, draft, ({ forDay, taskIds, titles: planned }) =>
    setStored((current) => ({ ...eveningRoutineFor(current, evening), forDay, taskIds, titles: planned })),
  )
  const progress = eveningRoutineProgress(routine)
  const finish = async () => {
    // The save may take a while or fail. Returning here leaves the day open and the lines in place
    // for another try.
    if (plan.isOpen && plan.hasPicks && !(await plan.save())) return
    const at = new Date().toISOString()
    setStored((current) => ({ ...eveningRoutineFor(current, evening), reviewed, breathed, doneAt: at }))
    closeDay(evening)
    toast?.showToast('Day closed. Rest well.', 'success')
  }

  // With a saved plan, Finish is disabled while the plan is being edited, so a change is first
  // saved or cancelled. Without one, it takes a finished step or a written line to enable it, and
  // the button disappears once doneAt is set.
  return (
    <Modal
      isOpen
      onClose={onClose}
      title="Evening routine"
      maxWidth={520}
      footer={
        !doneAt && (
          <Button
            variant="primary"
            icon={Moon}
            busy={isBusy()}
            disabled={plan.hasPlan ? plan.isOpen : progress === 0 && !plan.hasPicks}
            onClick={() => void run(finish)}
          >
            Finish for tonight
          </Button>
        )
      }
    >
      {doneAt ? (
        <p className={styles.closed}>
          <Moon size={18} />
          <span>Day closed.{plan.hasPlan ? ` Tomorrow: ${plan.titles.join(' · ')}` : ' Rest well.'}</span>
        </p>
      ) : (
        <p className={styles.intro}>
          Three small steps to close the day, so your mind can rest.{' '}
          <b className="name">{progress} of 3 done</b>
        </p>
      )}
      <ol className={styles.steps}>
        <Step number={1} title="Tomorrow's top 3" isDone={plan.hasPlan}>
          <PlanStep plan={plan} isBusy={isBusy()} onSave={() => void run(plan.save)} />
        </Step>
        <Step number={2} title="Evening review" isDone={reviewed}>
          <p>
            {reviewed
              ? 'Written for tonight. You can add more any time.'
              : 'What went well, what you learned, one thing for tomorrow.'}
          </p>
          <Button size="sm" icon={BookOpen} onClick={onReview}>
            {reviewed ? "Open tonight's entry" : 'Open in Diary'}
          </Button>
        </Step>
        <Step number={3} title="4-7-8 breathing" isDone={breathed}>
          <p>Two minutes. A long exhale tells your body it&apos;s safe to slow down.</p>
          <Button size="sm" icon={Wind} onClick={onBreathe}>
            {breathed ? 'Breathe again' : 'Breathe'}
          </Button>
        </Step>
      </ol>
    </Modal>
  )
}
