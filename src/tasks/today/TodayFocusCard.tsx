import { useCallback } from 'react'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Check, ChevronDown, Maximize2, PartyPopper, Plus, RotateCcw, Target } from '@/ui/icons/icons.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import type { TaskCategory } from '../categories/categories.ts'
import { CategoryIcon } from '../categories/CategoryIcon.tsx'
import { FocusNudges } from './FocusNudges.tsx'
import { FocusProgressBar } from './FocusProgressBar.tsx'
import { formatTimeOfDay, type Task, type TaskCompletion } from '../task.ts'
import type { FocusCounts, TaskNudge } from '../taskRules.ts'
import styles from './TodayFocusCard.module.css'
import { TodayFocusRow } from './TodayFocusRow.tsx'

export type TodayFocusCardProps = {
  readonly now: Date
  readonly progress: FocusCounts
  /** The most important first. */
  readonly nudges: readonly TaskNudge[]
  readonly carryOver: readonly Task[]
  readonly categoriesByName: ReadonlyMap<string, TaskCategory>
  /** Newest first. */
  readonly doneToday: readonly TaskCompletion[]
  /** Whether any task is open. */
  readonly hasAnyTasks: boolean
  readonly highlight: boolean
  readonly doneOpen: boolean
  readonly onToggleDone: () => void
  /** Settles when the task is saved, or has gone back to where it was. */
  readonly onComplete: (task: Task) => Promise<unknown>
  readonly onStartFocus: (task: Task) => void
  readonly onRemove: (task: Task) => void
  readonly onOpenPicker: () => void
  readonly onCreateTask: () => void
  readonly onOpenWindow: () => void
  readonly onCarryAdd: () => void
  readonly onCarryDismiss: () => void
  readonly onNudgeAction: (nudge: TaskNudge) => void
  readonly onNudgeDismiss: (nudge: TaskNudge) => void
}

/** A ticked row is seen to leave before its task does. */
const leavingMs = 360

function focusCardTitle({ open, total }: FocusCounts): string {
  if (total === 0) return 'Pick what matters today'
  if (open.length === 0) return 'All done for today'
  return `${open.length} more to finish`
}

export function TodayFocusCard(props: TodayFocusCardProps) {
  const { progress, nudges, carryOver, doneToday, highlight } = props
  const { open, done, total } = progress
  return (
    <Card
      as="section"
      padding="none"
      aria-labelledby="today-focus-title"
      data-tour="today-focus"
      data-highlight={highlight || undefined}
      className={`column ${styles.card}`}
    >
      <header className="row">
        <div className="grow">
          <p className={styles.label}>Today's Focus</p>
          <h2 id="today-focus-title">{focusCardTitle(progress)}</h2>
        </div>
        {total > 0 && (
          <>
            <p className={styles.count}>
              <span className="visually-hidden">
                {done} of {total} done
              </span>
              <span aria-hidden="true">
                <strong>{done}</strong> / {total} <small>done</small>
              </span>
            </p>
            <IconButton
              icon={Maximize2}
              iconSize={16}
              label="Open today's focus as a board"
              title="Open as a board"
              tooltip={false}
              onClick={props.onOpenWindow}
            />
          </>
        )}
      </header>
      {total > 0 && <FocusProgressBar done={done} total={total} />}
      {carryOver.length > 0 && (
        <CarryOver count={carryOver.length} onAdd={props.onCarryAdd} onDismiss={props.onCarryDismiss} />
      )}
      <FocusNudges nudges={nudges} onAction={props.onNudgeAction} onDismiss={props.onNudgeDismiss} />

      {total === 0 && (
        <EmptyState
          className={styles.empty}
          icon={Target}
          title="What will you do today?"
          text="Pick a few tasks from your lists. A short list is easier to finish."
          action={
            <Button variant="primary" onClick={props.hasAnyTasks ? props.onOpenPicker : props.onCreateTask}>
              {props.hasAnyTasks ? "Choose today's tasks" : 'Create your first task'}
            </Button>
          }
        />
      )}
      {total > 0 && open.length === 0 && (
        <EmptyState
          className={styles.empty}
          icon={PartyPopper}
          title="You finished everything you picked."
          text="Take a real break, or add one more if you still have energy."
          action={<Button onClick={props.onOpenPicker}>Add one more</Button>}
        />
      )}
      {open.length > 0 && <OpenTasks {...props} />}
      {doneToday.length > 0 && <DoneToday {...props} />}
    </Card>
  )
}

function CarryOver({
  count,
  onAdd,
  onDismiss,
}: {
  readonly count: number
  readonly onAdd: () => void
  readonly onDismiss: () => void
}) {
  const question =
    count === 1
      ? "1 task from your last focus list wasn't finished. Add it to today?"
      : `${count} tasks from your last focus list weren't finished. Add them to today?`
  const answer = count === 1 ? 'Add it' : count === 2 ? 'Add both' : `Add all ${count}`
  return (
    <div role="status" className={`row ${styles.carryOver}`}>
      <RotateCcw size={16} />
      <p>{question}</p>
      <Button size="sm" variant="soft" onClick={onAdd}>
        {answer}
      </Button>
      <Button size="sm" variant="quiet" onClick={onDismiss}>
        Not now
      </Button>
    </div>
  )
}

function OpenTasks({
  progress,
  now,
  categoriesByName,
  onComplete,
  onStartFocus,
  onRemove,
  onOpenPicker,
}: TodayFocusCardProps) {
  const { run, isBusy } = useInFlight()
  const complete = useCallback(
    (task: Task) =>
      void run(async () => {
        await new Promise((resolve) => setTimeout(resolve, leavingMs))
        await onComplete(task)
      }, task.id),
    [run, onComplete],
  )

  return (
    <div className={styles.open}>
      <ul>
        {progress.open.map((task) => (
          <TodayFocusRow
            key={task.id}
            task={task}
            now={now}
            category={categoriesByName.get(task.category ?? '')}
            isLeaving={isBusy(task.id)}
            onComplete={complete}
            onStartFocus={onStartFocus}
            onRemove={onRemove}
          />
        ))}
      </ul>
      <button type="button" className={`row hint ${styles.add}`} onClick={onOpenPicker}>
        <Plus size={16} />
        Add from your lists
      </button>
    </div>
  )
}

function DoneToday({
  doneToday,
  doneOpen,
  onToggleDone,
  categoriesByName,
}: Pick<TodayFocusCardProps, 'doneToday' | 'doneOpen' | 'onToggleDone' | 'categoriesByName'>) {
  return (
    <div className={styles.done}>
      <button
        type="button"
        className={`row hint ${styles.fold}`}
        aria-expanded={doneOpen}
        onClick={onToggleDone}
      >
        Done today
        <span className={styles.doneCount}>{doneToday.length}</span>
        <ChevronDown size={15} />
      </button>
      {doneOpen && (
        <ul className={styles.doneList}>
          {doneToday.map((completion) => {
            const category = categoriesByName.get(completion.category ?? '')
            return (
              <li key={completion.id} className="row hint">
                <Check size={14} strokeWidth={2.5} />
                <span className="truncate grow">{completion.title}</span>
                {category && <CategoryIcon category={category} size={18} />}
                <time dateTime={completion.completed_at}>
                  {formatTimeOfDay(new Date(completion.completed_at))}
                </time>
              </li>
            )
          })}
        </ul>
      )}
    </div>
  )
}
