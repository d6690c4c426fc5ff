import { format } from 'date-fns'
import { useState } from 'react'
import { parseDateValue } from '@/dates/dates.ts'
import { Button } from '@/ui/Button.tsx'
import { EmptyState } from '@/ui/EmptyState.tsx'
import { CheckCircle2 } from '@/ui/icons.tsx'
import { Modal } from '@/ui/Modal.tsx'
import { DateTimePicker } from '@/ui/pickers/index.tsx'
import { useInFlight } from '@/ui/useInFlight.ts'
import type { TaskCategory } from './categories.ts'
import { CategoryIcon } from './CategoryIcon.tsx'
import styles from './RescheduleDialog.module.css'
import type { Task } from './task.ts'
import { rescheduleDate } from './taskRules.ts'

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
  const [picking, setPicking] = useState<{ readonly id: string; readonly value: string } | null>(null)
  const saving = useInFlight()

  const setDue = (task: Task, due: string | null) =>
    void saving.run(async () => {
      if (await onSetDue(task, due)) setPicking((current) => (current?.id === task.id ? null : current))
    }, task.id)

  return (
    <Modal isOpen onClose={onClose} title="Give these a new date" className={styles.dialog}>
      <p className={styles.intro}>
        Plans change. Pick a realistic new date. You can also remove the date if it no longer matters.
      </p>
      {tasks.length === 0 && (
        <EmptyState compact icon={CheckCircle2} title="All deadlines are on track now." />
      )}
      <ul className={styles.list}>
        {tasks.map((task) => {
          const category = categoriesByName.get(task.category ?? '')
          const due = parseDateValue(task.due_at)
          return (
            <li key={task.id} className={styles.row} aria-busy={saving.isBusy(task.id)}>
              <p className={styles.title}>{task.title}</p>
              <p className={styles.facts}>
                {category && (
                  <span className={styles.category}>
                    <CategoryIcon category={category} size={18} />
                    <span>{category.name}</span>
                  </span>
                )}
                {due && <span className={styles.due}>Was due {format(due, 'MMM d, h:mm a')}</span>}
              </p>
              {picking?.id === task.id ? (
                <div className={styles.buttons}>
                  <DateTimePicker
                    autoOpen
                    ariaLabel="New due date"
                    value={picking.value}
                    onChange={(value) => setPicking({ id: task.id, value })}
                  />
                  <Button
                    size="sm"
                    variant="primary"
                    disabled={!picking.value}
                    onClick={() => setDue(task, new Date(picking.value).toISOString())}
                  >
                    Set
                  </Button>
                  <Button size="sm" variant="quiet" onClick={() => setPicking(null)}>
                    Cancel
                  </Button>
                </div>
              ) : (
                <div className={styles.buttons}>
                  {dayChoices.map(([day, label]) => (
                    <Button key={day} size="sm" onClick={() => setDue(task, rescheduleDate(day, task, now))}>
                      {label}
                    </Button>
                  ))}
                  <Button size="sm" onClick={() => setPicking({ id: task.id, value: '' })}>
                    Pick…
                  </Button>
                  <Button
                    size="sm"
                    variant="quiet"
                    title="Remove the due date"
                    onClick={() => setDue(task, null)}
                  >
                    No date
                  </Button>
                </div>
              )}
            </li>
          )
        })}
      </ul>
    </Modal>
  )
}
