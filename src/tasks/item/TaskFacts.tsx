import { Clock, Hourglass } from '@/ui/icons/icons.tsx'
import { estimateOf, formatMinutes, type Task } from '../task.ts'
import { dueLabel } from '../taskRules.ts'
import styles from './TaskFacts.module.css'

/** Nothing without an estimate. */
export function EstimateFact({ task }: { readonly task: Task }) {
  const estimate = estimateOf(task)
  if (estimate <= 0) return null
  return (
    <span className={`inline ${styles.fact}`} title="Estimated time">
      <Hourglass size={12} />
      {formatMinutes(estimate)}
    </span>
  )
}

/** Nothing without a due time. */
export function DueFact({ task, now }: { readonly task: Task; readonly now: Date }) {
  const due = dueLabel(task, now)
  if (!due) return null
  return (
    <span className={`inline ${styles.fact}`} data-tone={due.tone}>
      <Clock size={12} />
      {due.text}
    </span>
  )
}
