import { differenceInCalendarDays, format } from 'date-fns'
import { dayKey, formatClockTime } from '@/dates/dates.ts'
import { dueDateOf, estimateOf, todayFocusSoftLimit, type Task } from '@/tasks/task.ts'
import type { FocusCounts } from '@/tasks/taskStats.ts'
import { FocusProgressBar } from '@/tasks/today/FocusProgressBar.tsx'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { RoundCheck } from '@/ui/controls/RoundCheck.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { CheckSquare, Play, Plus } from '@/ui/icons/icons.tsx'
import { minutesLabel } from '../dayCycle.ts'
import { Invitation, TextLink } from './Invitation.tsx'
import styles from './TodaysThreeCard.module.css'

const shortList = 3
/** A ticked row is seen to leave before its task does. */
const leavingMs = 380

function dueNote(task: Task, now: Date): string | null {
  const due = dueDateOf(task)
  if (!due) return null
  if (due < now) return 'overdue'
  return dayKey(due) === dayKey(now) ? 'due today' : `due ${format(due, 'MMM d')}`
}

/** A time alone means today. */
function dueText(due: Date, now: Date): string {
  const days = differenceInCalendarDays(due, now)
  if (days === 0) return `Due ${formatClockTime(due)}`
  if (days === 1) return `Due tomorrow ${formatClockTime(due)}`
  return `${days < 0 ? 'Was due' : 'Due'} ${format(due, 'MMM d')}`
}

function factsOf(task: Task, now: Date): string {
  const due = dueDateOf(task)
  const estimate = estimateOf(task)
  return [estimate > 0 && minutesLabel(estimate), due && dueText(due, now)].filter(Boolean).join(' · ')
}

type TodaysThreeCardProps = {
  readonly now: Date
  readonly focus: FocusCounts
  readonly suggestions: readonly Task[]
  readonly picking: boolean
  readonly onPicking: (picking: boolean) => void
  readonly onPick: (task: Task) => void
  /** Settles when the task is saved, or has gone back to where it was. */
  readonly onDone: (task: Task) => Promise<unknown>
  readonly onStart: (task: Task) => void
}

/** The few tasks of today, and the way to choose them. */
export function TodaysThreeCard(props: TodaysThreeCardProps) {
  const { focus, suggestions, picking, onPicking } = props
  const { open, done, total } = focus
  const progress = done === total ? "All done. That's a good day." : `${done} of ${total} done`
  return (
    <>
      {total > 0 && (
        <div className={`hint ${styles.progress}`}>
          <FocusProgressBar done={done} total={total} label={progress} />
          <p>{progress}</p>
        </div>
      )}
      {open.length > 0 && <OpenTasks {...props} />}
      {picking || total === 0 ? (
        <Picker {...props} />
      ) : (
        open.length < shortList &&
        suggestions.length > 0 && (
          <Button
            size="sm"
            variant="quiet"
            icon={Plus}
            className={styles.more}
            onClick={() => onPicking(true)}
          >
            Add to today
          </Button>
        )
      )}
    </>
  )
}

function OpenTasks({ now, focus, onDone, onStart }: TodaysThreeCardProps) {
  const { run, isBusy } = useInFlight()
  const finish = (task: Task) =>
    run(async () => {
      await new Promise((resolve) => setTimeout(resolve, leavingMs))
      // What could not be saved has been told, and the row is back.
      await onDone(task).catch(() => undefined)
    }, task.id)
  return (
    <ul className={styles.tasks}>
      {focus.open.map((task) => {
        const facts = factsOf(task, now)
        return (
          <li key={task.id} className="row" data-leaving={isBusy(task.id) || undefined}>
            <RoundCheck
              checked={isBusy(task.id)}
              label={`Mark "${task.title}" done`}
              onToggle={() => void finish(task)}
            />
            <div className={`name grow ${styles.words}`}>
              <p>{task.title}</p>
              {facts && <p className={styles.facts}>{facts}</p>}
            </div>
            <IconButton
              size="sm"
              icon={Play}
              label={`Start focus on "${task.title}"`}
              title="Start focus on this"
              tooltip={false}
              onClick={() => onStart(task)}
            />
          </li>
        )
      })}
    </ul>
  )
}

function Picker({ now, focus, suggestions, onPicking, onPick }: TodaysThreeCardProps) {
  const { open, total } = focus
  return (
    <div className={styles.picker}>
      <p className={styles.lead}>
        {total === 0 ? 'Pick up to 3 things that would make today count.' : 'Add one more?'}
      </p>
      {suggestions.length === 0 ? (
        <Invitation picture={<CheckSquare size={18} />}>
          No open tasks. <TextLink to="/tasks">Add some in Tasks</TextLink> or use quick capture below.
        </Invitation>
      ) : (
        <ul className={styles.suggestions}>
          {suggestions.map((task) => {
            const due = dueNote(task, now)
            return (
              <li key={task.id}>
                <button
                  type="button"
                  disabled={open.length >= todayFocusSoftLimit}
                  onClick={() => {
                    // The list that stood there by itself stays for the next one, too.
                    onPicking(true)
                    onPick(task)
                  }}
                >
                  <Plus size={16} />
                  <span className="truncate grow">{task.title}</span>
                  {due && <small data-late={due === 'overdue' || undefined}>{due}</small>}
                </button>
              </li>
            )
          })}
        </ul>
      )}
      {open.length > 0 && (
        <Button size="sm" variant="quiet" className={styles.more} onClick={() => onPicking(false)}>
          Done picking
        </Button>
      )}
    </div>
  )
}
