import { useState } from 'react'
import { truncateText } from '@/dates/dates.ts'
import { isTaskDone } from '@/tasks/task.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Check } from '@/ui/icons/icons.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import styles from './SessionEnd.module.css'
import { useTimer } from '@/timer/timerStore.tsx'

type Answer =
  | { readonly kind: 'none' | 'later' }
  /** The title outlives the task, which is no longer linked and may be cleared away. */
  | { readonly kind: 'done'; readonly title: string }

/** Asks whether the session finished its task, as long as that is open. */
export function SessionTaskQuestion({ taskId }: { readonly taskId: string | null }) {
  const { linkedTask, setLinkedTask } = useTimer(({ linkedTask, setLinkedTask }) => ({
    linkedTask,
    setLinkedTask,
  }))
  const { tasks, updateTaskStatus } = useTasks()
  const task = tasks.find(({ id }) => id === taskId)
  const toast = useToast()
  const { run, isBusy } = useInFlight()
  const [answer, setAnswer] = useState<Answer>({ kind: 'none' })

  if (answer.kind === 'done') {
    return (
      <p className={`inline ${styles.taskAnswer}`}>
        <Check size={16} className={styles.done} />
        <span>
          <b>{truncateText(answer.title, 48)}</b> is done.
        </span>
      </p>
    )
  }
  if (!task || (isTaskDone(task) && !isBusy())) return null

  const title = <b>{truncateText(task.title, 48)}</b>
  if (answer.kind === 'later')
    return <p className={`inline ${styles.taskAnswer}`}>Okay, {title} stays on your list.</p>

  const finish = () =>
    run(async () => {
      try {
        await updateTaskStatus(task.id, 'completed')
      } catch {
        toast?.showToast('Could not update the task', 'error')
        return
      }
      toast?.showToast(`Done: ${truncateText(task.title, 36)}`, 'success')
      setAnswer({ kind: 'done', title: task.title })
      if (linkedTask?.id === task.id) setLinkedTask(null)
    })

  return (
    <div className={styles.task}>
      <p>Did you finish {title}?</p>
      <div className={`wrap ${styles.taskButtons}`}>
        <Button size="sm" variant="soft" icon={Check} busy={isBusy()} onClick={() => void finish()}>
          Yes, it&apos;s done
        </Button>
        <Button size="sm" variant="quiet" onClick={() => setAnswer({ kind: 'later' })}>
          Not yet
        </Button>
      </div>
    </div>
  )
}
