import { useEffect, useState } from 'react'
import { diaryService } from '@/diary/diaryService.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import type { Task, TaskCompletion } from '@/tasks/task.ts'
import { useTasksNow } from '@/tasks/tasksStore.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Checkbox } from '@/ui/controls/Checkbox.tsx'
import { Field } from '@/ui/controls/Field.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { Check, Lock, Moon } from '@/ui/icons/icons.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { dayToClose, takeUpAgain } from '../../dayCycle.ts'
import type { ArrivalCardProps } from './cardProps.ts'
import styles from './cards.module.css'
import { closeTheDay } from './closingTheDay.ts'
import { MainAction } from './MainAction.tsx'
import { togglePick } from './picks.ts'

const shownCompletions = 4

function DoneToday({ done }: { readonly done: readonly TaskCompletion[] }) {
  if (done.length === 0) return <p>Nothing logged today, and that is allowed. Tomorrow is a fresh start.</p>
  return (
    <ul className={styles.done}>
      {done.slice(0, shownCompletions).map(({ id, title }) => (
        <li key={id}>
          <Check size={14} strokeWidth={2.5} />
          <span>{title}</span>
        </li>
      ))}
      {done.length > shownCompletions && <li className={styles.more}>and more</li>}
    </ul>
  )
}

function LeftOver({
  tasks,
  dropped,
  onToggle,
}: {
  readonly tasks: readonly Task[]
  readonly dropped: readonly string[]
  readonly onToggle: (id: string) => void
}) {
  return (
    <fieldset className={styles.leftOver}>
      <legend>Move these to tomorrow?</legend>
      <div className={styles.leftTasks}>
        {tasks.map(({ id, title }) => {
          const isKept = !dropped.includes(id)
          return (
            <Checkbox key={id} checked={isKept} onChange={() => onToggle(id)}>
              <span className={`grow ${styles.title}`}>{title}</span>
              <span className={`hint ${styles.where}`}>{isKept ? 'Tomorrow' : 'Back to the list'}</span>
            </Checkbox>
          )
        })}
      </div>
    </fieldset>
  )
}

/** Undefined until it is known. A diary that cannot be asked counts as locked. */
function useDiaryLock() {
  const [isLocked, setLocked] = useState<boolean>()
  const look = () => diaryService.isLocked().then(setLocked, () => setLocked(true))
  useEffect(() => void look(), [])
  return { isLocked, look }
}

/** Puts the day away: what got done, what moves on, and one good line for the diary. */
export function EveningReview({
  preview,
  saving: { run, isBusy },
  words: wentWell,
  onWords,
  onClose,
  leaveFor,
}: ArrivalCardProps) {
  const tasksNow = useTasksNow()
  // As it was when the card came up: it stays put while the tasks move, and for another try.
  const [{ day, open, done }] = useState(() => dayToClose(tasksNow()))
  const [dropped, setDropped] = useState<readonly string[]>([])
  const { isLocked, look } = useDiaryLock()
  const toast = useToast()

  const submitEveningReview = (openDiary: boolean) =>
    run(async () => {
      try {
        if (preview) toast?.showToast('This was a preview. Nothing was changed.', 'info')
        else {
          const ids = open.map(({ id }) => id)
          await changeWithUndo({
            message: 'Day closed. Rest well.',
            type: 'success',
            change: () =>
              closeTheDay({
                day,
                keep: ids.filter((id) => !dropped.includes(id)),
                drop: ids.filter((id) => dropped.includes(id)),
                wentWell: isLocked === false ? wentWell : '',
              }),
            restore: () => takeUpAgain(ids, day),
          })
        }
        if (openDiary) leaveFor('/diary?new=evening')
        else onClose()
      } catch {
        toast?.showToast('Something went wrong closing the day. Try again from the Dashboard.', 'error')
        void look()
      }
    })

  return (
    <section className={styles.card}>
      <h2>{done.length > 0 ? 'How did today go?' : 'Some days are for resting.'}</h2>
      <DoneToday done={done} />
      {open.length > 0 && (
        <LeftOver
          tasks={open}
          dropped={dropped}
          onToggle={(id) => setDropped((ids) => togglePick(ids, id))}
        />
      )}
      {(isLocked === false || wentWell) && (
        <Field label="What went well today?" className={styles.wentWell}>
          <TextInput
            size="lg"
            value={wentWell}
            maxLength={240}
            placeholder="One line is plenty"
            readOnly={isLocked}
            onChange={onWords}
          />
        </Field>
      )}
      {isLocked && (
        <p className={styles.locked}>
          <Lock size={14} />
          Your diary is locked. You can write your evening review there after the day is closed.
        </p>
      )}
      <div className={`row ${styles.actions}`}>
        <MainAction icon={Moon} busy={isBusy()} onClick={() => void submitEveningReview(false)}>
          Close the day
        </MainAction>
        {isLocked && (
          <Button
            size="lg"
            variant="quiet"
            disabled={isBusy()}
            onClick={() => void submitEveningReview(true)}
          >
            Close and open the Diary
          </Button>
        )}
      </div>
    </section>
  )
}
