import { useState } from 'react'
import { dayKey } from '@/dates/dates.ts'
import { taskService } from '@/tasks/taskService.ts'
import { useTasksNow } from '@/tasks/tasksStore.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { suggestTasksForToday } from '../../dayCycle.ts'
import type { ArrivalCardProps } from './cardProps.ts'
import { ArrivalPickRow } from './ArrivalPickRow.tsx'
import styles from './cards.module.css'
import { MainAction } from './MainAction.tsx'
import { arrivalPickLimit, togglePick } from './picks.ts'

export function ArrivalPlan({
  limit = arrivalPickLimit,
  preview,
  saving: { run, isBusy },
  onClose,
  leaveFor,
}: ArrivalCardProps & { readonly limit?: number }) {
  const tasksNow = useTasksNow()
  // Chosen once: a row must not move away under the hand that reaches for it.
  const [suggestions] = useState(() => suggestTasksForToday(tasksNow().tasks))
  const [picks, setPicks] = useState<readonly string[]>([])
  const toast = useToast()
  const isOneThing = limit === 1

  const confirm = () =>
    run(async () => {
      try {
        if (!preview) await taskService.setFocusDay(picks, dayKey())
        if (preview) toast?.showToast('This was a preview. Nothing was changed.', 'info')
        else toast?.showToast("Today's list is ready.", 'success')
        onClose()
      } catch {
        toast?.showToast('Could not save your list. Try again from Tasks.', 'error')
      }
    })

  const title = <h2>{isOneThing ? 'What is the one thing?' : 'What matters today?'}</h2>
  if (suggestions.length === 0)
    return (
      <section className={styles.card}>
        {title}
        <p>Your list is empty, which is a fine place to start. Write down what is on your mind.</p>
        <MainAction onClick={() => leaveFor('/tasks')}>Add a task</MainAction>
      </section>
    )
  return (
    <section className={styles.card}>
      {title}
      <p>
        {isOneThing
          ? 'Choose one. A small, clear start is enough.'
          : `Choose up to ${limit}. A short list gets done.`}
      </p>
      <ol className={styles.rows}>
        {suggestions.map((task, index) => (
          <ArrivalPickRow
            key={task.id}
            task={task}
            number={index + 1}
            isPicked={picks.includes(task.id)}
            onPick={() => setPicks((current) => togglePick(current, task.id, limit))}
          />
        ))}
      </ol>
      <MainAction disabled={picks.length === 0} busy={isBusy()} onClick={() => void confirm()}>
        {isOneThing ? 'This is my one thing' : 'This is my day'}
      </MainAction>
    </section>
  )
}
