import { estimateOf, formatMinutes, type Task } from '@/tasks/task.ts'
import { Check } from '@/ui/icons/icons.tsx'
import { pickRow } from './cardKeys.ts'
import styles from './cards.module.css'

type ArrivalPickRowProps = {
  readonly task: Task
  readonly number: number
  readonly isPicked: boolean
  /** One of several is picked, and the others keep their place: it needs no tick. */
  readonly isChoice?: boolean
  readonly onPick: () => void
}

export function ArrivalPickRow({ task, number, isPicked, isChoice = false, onPick }: ArrivalPickRowProps) {
  const estimate = estimateOf(task)
  return (
    <li>
      <button
        type="button"
        {...pickRow.mark(number)}
        className={`row name ${styles.pickRow}`}
        aria-pressed={isPicked}
        onClick={onPick}
      >
        <span className={`centred caption ${styles.number}`}>
          {isPicked && !isChoice ? <Check size={14} strokeWidth={2.75} /> : number}
        </span>
        <span className={`grow ${styles.title}`}>{task.title}</span>
        {estimate > 0 && <span className={`hint ${styles.estimate}`}>{formatMinutes(estimate)}</span>}
      </button>
    </li>
  )
}
