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

/** Lines as they were typed; `editedOn` is the evening whose saved plan they are to change. */
type TypedLines = { readonly lines: readonly string[]; readonly editedOn: string | null }

/** Breathing and the Diary lead away from the lines and back again. */
const useTypedLines = windowState<TypedLines | null>(null)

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

function PlanStep({
  routine,
  onSaved,
  isEditing,
  setEditing,
  typed,
  setTyped,
}: {
  readonly routine: EveningRoutineState
  readonly onSaved: (plan: EveningRoutineState) => void
  readonly isEditing: boolean
  readonly setEditing: (editing: boolean) => void
  readonly typed: TypedLines | null
  readonly setTyped: (typed: TypedLines | null) => void
}) {
  const toast = useToast()
  const tasks = useTasks(({ tasks: list, addTask, updateTask }) => ({ tasks: list, addTask, updateTask }))
  const { run, isBusy } = useInFlight()
  const hasPlan = routine.taskIds.length > 0
  const editedOn = hasPlan ? routine.day : null
  const lines = typed?.editedOn === editedOn ? typed.lines : eveningPickSlots(routine.titles)
  /** Tasks of a try that broke off; the next one takes them up. */
  const [begun, setBegun] = useState<readonly string[] | null>(null)
  const picks = cleanEveningPicks(lines)

  const cancel = () => {
    setTyped(null)
    setEditing(false)
  }
  const save = () =>
    run(async () => {
      try {
        const taskIds = begun ?? routine.taskIds
        onSaved(await planTomorrow({ ...routine, taskIds }, lines, tasks, setBegun))
        setBegun(null)
        setTyped(null)
        setEditing(false)
        const message = hasPlan
          ? "Tomorrow's list updated"
          : `${countLabel(picks.length, 'thing')} saved for tomorrow`
        toast?.showToast(message, 'success')
      } catch {
        toast?.showToast('Could not save your list. Try again.', 'error')
      }
    })

  if (hasPlan && !isEditing)
    return (
      <>
        <ol className={styles.plan}>
          {routine.titles.map((title, index) => (
            <li key={`${index} ${title}`}>{title}</li>
          ))}
        </ol>
        <p>
          Saved in Tasks as tomorrow&apos;s focus. You&apos;ll see them in Today&apos;s Focus tomorrow
          morning.
        </p>
        <Button size="sm" icon={Pencil} onClick={() => setEditing(true)}>
          Edit
        </Button>
      </>
    )
  return (
    <form
      className={styles.lines}
      onSubmit={(event) => {
        event.preventDefault()
        if (picks.length > 0) void save()
      }}
    >
      <p>Writing them down means you don&apos;t have to keep remembering them tonight.</p>
      {lines.map((line, slot) => (
        <TextInput
          key={slot}
          aria-label={`Top ${slot + 1} for tomorrow`}
          placeholder={slot === 0 ? 'The most important thing tomorrow' : 'And…'}
          maxLength={120}
          value={line}
          onChange={(text) => setTyped({ lines: lines.with(slot, text), editedOn })}
        />
      ))}
      <div className={styles.buttons}>
        <Button type="submit" size="sm" variant="soft" busy={isBusy()} disabled={picks.length === 0}>
          {hasPlan ? 'Update the list' : 'Save for tomorrow'}
        </Button>
        {hasPlan && (
          <Button size="sm" variant="quiet" onClick={cancel}>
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
  const [typed, setTyped] = useTypedLines()
  const [isEditing, setEditing] = useState(typed?.editedOn === today)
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

  const progress = eveningRoutineProgress(routine)
  const hasPlan = routine.taskIds.length > 0
  const finish = () => {
    setStored({ ...routine, doneAt: new Date().toISOString() })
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
            disabled={progress === 0 || (isEditing && hasPlan)}
            onClick={finish}
          >
            Finish for tonight
          </Button>
        )
      }
    >
      {doneAt ? (
        <p className={styles.closed}>
          <Moon size={18} />
          <span>Day closed.{hasPlan ? ` Tomorrow: ${titles.join(' · ')}` : ' Rest well.'}</span>
        </p>
      ) : (
        <p className={styles.intro}>
          Three small steps to close the day, so your mind can rest. <b>{progress} of 3 done</b>
        </p>
      )}
      <ol className={styles.steps}>
        <Step number={1} title="Tomorrow's top 3" isDone={hasPlan}>
          <PlanStep
            key={today}
            routine={saved}
            onSaved={({ forDay, taskIds, titles: planned }) =>
              setStored((current) => ({
                ...eveningRoutineFor(current, today),
                forDay,
                taskIds,
                titles: planned,
              }))
            }
            isEditing={isEditing}
            setEditing={setEditing}
            typed={typed}
            setTyped={setTyped}
          />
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
