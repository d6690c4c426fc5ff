import { memo } from 'react'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { RoundCheck } from '@/ui/controls/RoundCheck.tsx'
import { Flag, Play, X } from '@/ui/icons/icons.tsx'
import type { TaskCategory } from '../categories/categories.ts'
import { CategoryIcon } from '../categories/CategoryIcon.tsx'
import { LinkedNotesBadge } from '../item/LinkedNotesBadge.tsx'
import { taskPriority, type Task } from '../task.ts'
import { DueFact, EstimateFact } from '../item/TaskFacts.tsx'
import styles from './TodayFocusRow.module.css'

export type TodayFocusRowProps = {
  readonly task: Task
  readonly now: Date
  readonly category: TaskCategory | undefined
  /** Ticked a moment ago. */
  readonly isLeaving: boolean
  readonly onComplete: (task: Task) => void
  readonly onStartFocus: (task: Task) => void
  readonly onRemove: (task: Task) => void
}

export const TodayFocusRow = memo(function TodayFocusRow({
  task,
  now,
  category,
  isLeaving,
  onComplete,
  onStartFocus,
  onRemove,
}: TodayFocusRowProps) {
  const isActive = task.status === 'progress'
  return (
    <li
      className={styles.row}
      data-priority={task.priority ?? 0}
      data-active={isActive || undefined}
      data-leaving={isLeaving || undefined}
    >
      <div className={`row ${styles.content}`}>
        <RoundCheck
          checked={isLeaving}
          label={`Mark "${task.title}" done`}
          title="Mark done"
          onToggle={() => onComplete(task)}
        />
        <div className="grow">
          <p className={`name clamp ${styles.title}`}>{task.title}</p>
          <div className={`row caption ${styles.marks}`}>
            {isActive && <span className={`inline ${styles.active}`}>In progress</span>}
            {task.priority === taskPriority.HIGH && (
              <span className={`inline ${styles.high}`}>
                <Flag size={12} />
                High priority
              </span>
            )}
            {category && (
              <span className={`inline ${styles.category}`}>
                <CategoryIcon category={category} size={18} />
                <span className="truncate">{category.name}</span>
              </span>
            )}
            <EstimateFact task={task} />
            <LinkedNotesBadge taskId={task.id} />
            <DueFact task={task} now={now} />
          </div>
        </div>
        <div className={`row ${styles.actions}`}>
          <IconButton
            size="sm"
            icon={X}
            label={`Remove "${task.title}" from today`}
            title="Remove from today"
            tooltip={false}
            onClick={() => onRemove(task)}
          />
          <Button
            size="sm"
            variant="quiet"
            icon={Play}
            className={styles.focus}
            title="Start a focus session on this task"
            onClick={() => onStartFocus(task)}
          >
            Focus
          </Button>
        </div>
      </div>
    </li>
  )
})
