import { useEffect, useState, type ReactNode } from 'react'
import { countLabel } from '@/dates/dates.ts'
import { livedDay } from '@/dates/livedDay.ts'
import { countWords } from '@/diary/diaryEntry.ts'
import { diaryService } from '@/diary/diaryService.ts'
import { entryTemplates } from '@/diary/diaryWords.ts'
import { useAccountCopy } from '@/store/accountCopy.ts'
import { useStored } from '@/store/storedValue.ts'
import { windowState } from '@/store/windowState.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { closeDay } from './dayClosing.ts'
import {
  cleanEveningPicks,
  eveningPickSlots,
  eveningRoutineFor,
  eveningRoutineProgress,
  type EveningRoutineState,
} from './eveningRoutine.ts'
import { eveningRoutineValue } from './eveningRoutineValue.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { BookOpen, Check, Moon, Pencil, Wind } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import styles from './EveningRoutineDialog.module.css'
import { planTomorrow } from './planTomorrow.ts'

/** Lines of one evening that are not saved yet. */
type Draft = {
  readonly evening: string
  readonly lines: readonly string[]
  /** The tasks that carry them already, also from a try that broke off. */
  readonly taskIds: readonly string[]
}

/** Breathing and the Diary lead away from the lines and back again. */
const useDraft = windowState<Draft | null>(null)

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
  return isOpen ? <OpenRoutine {...props} /> : null
}

/** Whether tonight's review in the Diary has more than its template. */
function useReviewInDiary(day: string): boolean {
  const [reviewedDay, setReviewedDay] = useState('')
  useEffect(() => {
    let isGone = false
    void diaryService.longestEntry('evening', day).then(
      (words) => {
        if (!isGone && words > templateWords) setReviewedDay(day)
      },
      () => undefined,
    )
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

/** Tomorrow's list, saved and being written. */
function usePlan(routine: EveningRoutineState, onSaved: (plan: EveningRoutineState) => void) {
  const toast = useToast()
  const tasks = useTasks(({ tasks: list, addTask, updateTask }) => ({ tasks: list, addTask, updateTask }))
  const [kept, setDraft] = useDraft()
  const [isEditing, setEditing] = useState(false)
  const hasPlan = routine.taskIds.length > 0
  const isWritten = kept?.evening === routine.day
  const draft = isWritten
    ? kept
    : { evening: routine.day, lines: eveningPickSlots(routine.titles), taskIds: routine.taskIds }
  const picks = cleanEveningPicks(draft.lines)
  const close = () => {
    setDraft(null)
    setEditing(false)
  }

  return {
    titles: routine.titles,
    lines: draft.lines,
    hasPlan,
    hasPicks: picks.length > 0,
    isOpen: !hasPlan || isEditing || isWritten,
    edit: () => setEditing(true),
    write: (slot: number, text: string) => setDraft({ ...draft, lines: draft.lines.with(slot, text) }),
    cancel: close,
    async save(): Promise<boolean> {
      const onTask = (taskIds: readonly string[]) => setDraft((now) => now && { ...now, taskIds })
      try {
        onSaved(await planTomorrow({ ...routine, taskIds: draft.taskIds }, draft.lines, tasks, onTask))
      } catch {
        toast?.showToast('Could not save your list. Try again.', 'error')
        return false
      }
      close()
      const message = hasPlan
        ? "Tomorrow's list updated"
        : `${countLabel(picks.length, 'thing')} saved for tomorrow`
      toast?.showToast(message, 'success')
      return true
    },
  }
}

function PlanStep({
  plan,
  isBusy,
  onSave,
}: {
  readonly plan: ReturnType<typeof usePlan>
  readonly isBusy: boolean
  readonly onSave: () => void
}) {
  if (!plan.isOpen)
    return (
      <>
        <ol className={styles.plan}>
          {plan.titles.map((title, index) => (
            <li key={`${index} ${title}`}>{title}</li>
          ))}
        </ol>
        <p>
          Saved in Tasks as tomorrow&apos;s focus. You&apos;ll see them in Today&apos;s Focus tomorrow
          morning.
        </p>
        <Button size="sm" icon={Pencil} onClick={plan.edit}>
          Edit
        </Button>
      </>
    )
  return (
    <form
      className={styles.lines}
      onSubmit={(event) => {
        event.preventDefault()
        if (plan.hasPicks) onSave()
      }}
    >
      <p>Writing them down means you don&apos;t have to keep remembering them tonight.</p>
      {plan.lines.map((line, slot) => (
        <TextInput
          key={slot}
          aria-label={`Top ${slot + 1} for tomorrow`}
          placeholder={slot === 0 ? 'The most important thing tomorrow' : 'And…'}
          maxLength={120}
          value={line}
          onChange={(text) => plan.write(slot, text)}
        />
      ))}
      <div className={styles.buttons}>
        <Button type="submit" size="sm" variant="soft" busy={isBusy} disabled={!plan.hasPicks}>
          {plan.hasPlan ? 'Update the list' : 'Save for tomorrow'}
        </Button>
        {plan.hasPlan && (
          <Button size="sm" variant="quiet" onClick={plan.cancel}>
            Cancel
          </Button>
        )}
      </div>
    </form>
  )
}

function OpenRoutine({ onClose, breathed: hasBreathed, onReview, onBreathe }: EveningRoutineProps) {
  const toast = useToast()
  const today = livedDay(useNow())
  const [stored, setStored] = useStored(eveningRoutineValue)
  const { run, isBusy } = useInFlight()
  const isReviewWritten = useReviewInDiary(today)

  const saved = eveningRoutineFor(stored, today)
  const routine = {
    ...saved,
    reviewed: saved.reviewed || isReviewWritten,
    breathed: saved.breathed || hasBreathed,
  }
  const { reviewed, breathed, titles, doneAt } = routine
  // Noted by itself only where tonight's routine, begun on another PC, would be known here.
  const isCurrent = useAccountCopy() === 'current'
  const hasNews = isCurrent && (reviewed !== saved.reviewed || breathed !== saved.breathed)
  useEffect(() => {
    if (hasNews) setStored((current) => ({ ...eveningRoutineFor(current, today), reviewed, breathed }))
  }, [hasNews, reviewed, breathed, today, setStored])

  const plan = usePlan(saved, ({ forDay, taskIds, titles: planned }) =>
    setStored((current) => ({ ...eveningRoutineFor(current, today), forDay, taskIds, titles: planned })),
  )
  const progress = eveningRoutineProgress(routine)
  const finish = async () => {
    if (plan.isOpen && plan.hasPicks && !(await plan.save())) return
    const now = new Date().toISOString()
    setStored((current) => ({ ...eveningRoutineFor(current, today), reviewed, breathed, doneAt: now }))
    closeDay(today)
    toast?.showToast('Day closed. Rest well.', 'success')
  }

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
            disabled={progress === 0 || (plan.isOpen && plan.hasPlan)}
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
          <span>Day closed.{plan.hasPlan ? ` Tomorrow: ${titles.join(' · ')}` : ' Rest well.'}</span>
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
