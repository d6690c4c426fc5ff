import { useState } from 'react'
import { truncateText } from '@/dates/dates.ts'
import { succeeds } from '@/store/succeeds.ts'
import { isTaskDone } from '@/tasks/task.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Check } from '@/ui/icons/icons.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import styles from './SessionEnd.module.css'

type Answer =
  | { readonly kind: 'none' | 'later' }
  /** The title outlives the task, which is no longer linked and may be cleared away. */
  | { readonly kind: 'done'; readonly title: string }

/** Asks whether the session finished its task, as long as that is open. */
export function SessionTaskQuestion({ taskId }: { readonly taskId: string | null }) {
  const { tasks, updateTaskStatus } = useTasks()
  const task = tasks.find(({ id }) => id === taskId)
  const { run, isBusy } = useInFlight()
  const [answer, setAnswer] = useState<Answer>({ kind: 'none' })

  const isOpen = task !== undefined && !isTaskDone(task)
  // Taken back, it is asked for again.
  const isDone = answer.kind === 'done' && !isOpen
  const title = isDone ? answer.title : (isOpen || isBusy()) && task?.title
  if (!title) return null

  const finish = () =>
    run(async () => {
      if (await succeeds(updateTaskStatus(taskId!, 'completed'))) setAnswer({ kind: 'done', title })
    })

  const name = <b>{truncateText(title, 48)}</b>
  const isAnswered = isDone || answer.kind === 'later'
  return (
    <div className={styles.task}>
      {/* The answer takes its place, and nothing else moves. */}
      <div className={styles.question} inert={isAnswered}>
        <p>Did you finish {name}?</p>
        <div className={`wrap ${styles.taskButtons}`}>
          <Button size="sm" variant="soft" icon={Check} busy={isBusy()} onClick={() => void finish()}>
            Yes, it&apos;s done
          </Button>
          <Button size="sm" variant="quiet" onClick={() => setAnswer({ kind: 'later' })}>
            Not yet
          </Button>
        </div>
      </div>
      {isAnswered && (
        <p className={`inline ${styles.taskAnswer}`}>
          {isDone && <Check size={16} className={styles.done} />}
          {isDone ? <span>{name} is done.</span> : <span>Okay, {name} stays on your list.</span>}
        </p>
      )}
    </div>
  )
}
