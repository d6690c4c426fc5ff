import { format } from 'date-fns'
import { useState } from 'react'
import { formatTimeOfDay, parseDateValue } from '@/dates/dates.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { CheckCircle2 } from '@/ui/icons/icons.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { DateTimePicker } from '@/ui/pickers/index.tsx'
import { useCloseWithCare } from '@/ui/dialogs/useCloseWithCare.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import type { TaskCategory } from '../categories/categories.ts'
import { CategoryIcon } from '../categories/CategoryIcon.tsx'
import styles from './RescheduleDialog.module.css'
import type { Task } from '../task.ts'
import { rescheduleDate } from '../taskRules.ts'
import { ScrollArea, Windowed } from '../windows/Windowed.tsx'

export type RescheduleDialogProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly tasks: readonly Task[]
  readonly categoriesByName: ReadonlyMap<string, TaskCategory>
  readonly now: Date
  /** An ISO time, or null to remove the date. False when it could not be saved. */
  readonly onSetDue: (task: Task, due: string | null) => Promise<boolean>
}

const dayChoices = [
  ['today', 'Today'],
  ['tomorrow', 'Tomorrow'],
  ['next-week', 'Next week'],
] as const

/** Pixels, with a title of one line. */
const rowHeight = 120

export function RescheduleDialog({ isOpen, ...props }: RescheduleDialogProps) {
  return isOpen ? <OpenRescheduleDialog {...props} /> : null
}

function OpenRescheduleDialog({
  onClose,
  tasks,
  categoriesByName,
  now,
  onSetDue,
}: Omit<RescheduleDialogProps, 'isOpen'>) {
  /** The pickers that are open, by task, with their values; the last one was opened last. */
  const [picked, setPicked] = useState<ReadonlyMap<string, string>>(new Map())
  const saving = useInFlight()
  const notSet = tasks.map(({ id }) => !saving.isBusy(id) && picked.get(id)).filter(Boolean)
  const close = useCloseWithCare(onClose, notSet)

  const pick = (id: string, value: string | null) =>
    setPicked((current) => {
      const next = new Map(current)
      if (value === null) next.delete(id)
      else next.set(id, value)
      return next
    })
  const setDue = (task: Task, due: string | null) =>
    void saving.run(async () => {
      if (await onSetDue(task, due)) pick(task.id, null)
    }, task.id)

  return (
    <Modal isOpen onClose={close} title="Give these a new date" className={styles.dialog}>
      <p className={styles.intro}>
        Plans change. Pick a realistic new date. You can also remove the date if it no longer matters.
      </p>
      {tasks.length === 0 ? (
        <EmptyState compact icon={CheckCircle2} title="All deadlines are on track now." />
      ) : (
        <ScrollArea role="list" className={styles.list}>
          <Windowed
            items={tasks}
            itemHeight={rowHeight}
            chunkSize={8}
            kept={tasks.find((task) => task.id === [...picked.keys()].at(-1))}
            role="presentation"
            draw={(task) => (
              <Row
                key={task.id}
                task={task}
                category={categoriesByName.get(task.category ?? '')}
                now={now}
                isSaving={saving.isBusy(task.id)}
                picked={picked.get(task.id) ?? null}
                onPick={(value) => pick(task.id, value)}
                onSetDue={(due) => setDue(task, due)}
              />
            )}
          />
        </ScrollArea>
      )}
    </Modal>
  )
}

function Row({
  task,
  category,
  now,
  isSaving,
  picked,
  onPick,
  onSetDue,
}: {
  readonly task: Task
  readonly category: TaskCategory | undefined
  readonly now: Date
  readonly isSaving: boolean
  /** The picker's value while a date is being picked for this task. */
  readonly picked: string | null
  readonly onPick: (value: string | null) => void
  readonly onSetDue: (due: string | null) => void
}) {
  const due = parseDateValue(task.due_at)
  return (
    <div role="listitem" className={styles.row} aria-busy={isSaving}>
      <p className={`name ${styles.title}`}>{task.title}</p>
      <p className={`row caption ${styles.facts}`}>
        {category && (
          <span className={`inline ${styles.category}`}>
            <CategoryIcon category={category} size={18} />
            <span className="truncate">{category.name}</span>
          </span>
        )}
        {due && (
          <span className={styles.due}>
            {due < now ? 'Was due' : 'Due'} {format(due, 'MMM d')}, {formatTimeOfDay(due)}
          </span>
        )}
      </p>
      {picked === null ? (
        <div className={`row ${styles.buttons}`}>
          {dayChoices.map(([day, label]) => (
            <Button key={day} size="sm" onClick={() => onSetDue(rescheduleDate(day, task, now))}>
              {label}
            </Button>
          ))}
          <Button size="sm" onClick={() => onPick('')}>
            Pick…
          </Button>
          <Button size="sm" variant="quiet" title="Remove the due date" onClick={() => onSetDue(null)}>
            No date
          </Button>
        </div>
      ) : (
        <div className={`row ${styles.buttons}`}>
          <DateTimePicker autoOpen={!picked} ariaLabel="New due date" value={picked} onChange={onPick} />
          <Button
            size="sm"
            variant="primary"
            disabled={!picked}
            onClick={() => onSetDue(new Date(picked).toISOString())}
          >
            Set
          </Button>
          <Button size="sm" variant="quiet" onClick={() => onPick(null)}>
            Cancel
          </Button>
        </div>
      )}
    </div>
  )
}
