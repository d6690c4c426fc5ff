/*
 * Supplies the small controls and facts that a task shows in lists and on cards: the done check,
 * the status and priority pills, the meta line and the menu button. The controls keep no copy of
 * the task; they read it from props and send changes through `actions`. Because they may stand on
 * something draggable and clickable, they have to keep their presses and clicks apart from those
 * of the surface below.
 */
import { useRef, type PointerEvent } from 'react'
import { classes } from '@/ui/page/classes.ts'
import { Check, MoreHorizontal } from '@/ui/icons/icons.tsx'
import { LinkedNotesBadge } from '../item/LinkedNotesBadge.tsx'
import { isTaskDone, nextStatus, priorityLabels, type Task } from '../task.ts'
import { DueFact, EstimateFact } from '../item/TaskFacts.tsx'
import styles from './TaskMarks.module.css'
import { openMenuAtButton, statusOf, taskStatusLabels, type TaskRowActions } from './taskRow.ts'
import { menuTrigger } from '@/ui/menus/menuTrigger.ts'

/** The marks stand on cards that are dragged; a press on most of them must not begin a drag. */
const keepPress = (event: PointerEvent) => event.stopPropagation()
/**
 * In pixels, measured in a straight line from press to release. A way of 3 across and 2 down is
 * about 3.6 and still a click; 3 across and 4 down is 5 and changes nothing.
 */
const clickSlop = 4

type MarkProps = { readonly task: Task; readonly actions: TaskRowActions }

/**
 * The tick takes 0.6 of the button, rounded to whole pixels: sizes 18, 20 and 24 give 11, 12 and
 * 14.
 */
export function TaskDoneCheck({ task, actions, size }: MarkProps & { readonly size: 18 | 20 | 24 }) {
  const isDone = isTaskDone(task)
  return (
    <button
      type="button"
      className={styles.check}
      style={{ width: size, height: size }}
      data-done={isDone || undefined}
      data-priority={task.priority ?? 0}
      title={isDone ? 'Reopen' : 'Mark done'}
      aria-label={isDone ? `Reopen "${task.title}"` : `Mark "${task.title}" done`}
      onPointerDown={keepPress}
      onClick={(event) => {
        // Without this the click would go on to handlers of the row or card around the button.
        event.stopPropagation()
        // Reopening leads to "pending", whatever the status was before the task was completed.
        void actions.setStatus(task.id, isDone ? 'pending' : 'completed')
      }}
    >
      <Check size={Math.round(size * 0.6)} strokeWidth={2.75} />
    </button>
  )
}

export function TaskStatusPill({ task, actions }: MarkProps) {
  // One status picks both the label and the word in the tooltip, so the two come from the same
  // table entry.
  const status = statusOf(task.status)
  const { label, next } = taskStatusLabels[status]
  return (
    <button
      type="button"
      data-every-press
      className={styles.pill}
      data-status={status}
      title={`Move to ${next}`}
      onPointerDown={keepPress}
      onClick={(event) => {
        event.stopPropagation()
        void actions.setStatus(task.id, nextStatus(task.status))
      }}
    >
      <span className={styles.dot} />
      {label}
    </button>
  )
}

/**
 * Steps to the next priority with each click. Unlike the other buttons here it lets the press
 * through, so a drag can begin on it; the click handler therefore has to tell a click from the end
 * of a drag.
 */
export function TaskPriorityPill({
  task,
  actions,
  compact = false,
}: MarkProps & { readonly compact?: boolean }) {
  // A ref, since the point matters only to the next click and must not cause a redraw.
  const pressed = useRef<{ readonly x: number; readonly y: number } | null>(null)
  // A missing or unreadable priority counts as 0, which keeps the sum below a number.
  const priority = Number(task.priority) || 0
  return (
    <button
      type="button"
      data-every-press
      className={classes(styles.pill, compact && styles.compact)}
      data-priority={priority}
      title="Change priority"
      onPointerDown={({ clientX, clientY }) => {
        pressed.current = { x: clientX, y: clientY }
      }}
      onClick={(event) => {
        event.stopPropagation()
        const from = pressed.current
        // Cleared at once, so that a later click without a press of its own is not measured from
        // an old point.
        pressed.current = null
        // That press began a drag. A key press has no way to go.
        const way = event.detail > 0 && from ? Math.hypot(event.clientX - from.x, event.clientY - from.y) : 0
        // The remainder leads from the last label back to 0. A click from the keyboard has
        // `detail` 0, so its way is 0 and it passes.
        if (way <= clickSlop) actions.setPriority(task.id, (priority + 1) % priorityLabels.length)
      }}
    >
      <span className={styles.dot} />
      {priorityLabels[priority] ?? priorityLabels[0]}
    </button>
  )
}

/**
 * Returns a fragment, so the parent lays the facts out. A finished task shows no due date.
 */
export function TaskMeta({
  task,
  now,
  showCategory,
}: {
  readonly task: Task
  readonly now: Date
  readonly showCategory: boolean
}) {
  return (
    <>
      {showCategory && task.category && (
        <span className={`truncate ${styles.category}`}>{task.category}</span>
      )}
      <EstimateFact task={task} />
      <LinkedNotesBadge taskId={task.id} />
      {!isTaskDone(task) && <DueFact task={task} now={now} />}
    </>
  )
}

/**
 * Opens the same menu as a right click on a list row, but placed at the button.
 */
export function TaskMoreButton({ task, actions }: MarkProps) {
  return (
    <button
      type="button"
      className={classes(styles.more, menuTrigger)}
      title="More options"
      aria-label={`More options for "${task.title}"`}
      aria-haspopup="menu"
      onPointerDown={keepPress}
      onClick={(event) => openMenuAtButton(event, task, actions.openMenu)}
    >
      <MoreHorizontal size={16} />
    </button>
  )
}
