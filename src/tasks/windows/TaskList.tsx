/*
 * Draws tasks as a table: a head with sortable columns and one row per task below it. The tasks
 * arrive filtered and sorted, and nothing here changes their order; a click on a column head only
 * hands its key to `onSort`. Rows pass through `Windowed`, which learns from the surrounding
 * `ScrollArea` what is near the visible part, so outside such an area only the first piece would
 * be filled. The marks in a row change a task through the shared `actions`, and the result comes
 * back as new props.
 */
import { memo } from 'react'
import { ArrowDown, ArrowUp } from '@/ui/icons/icons.tsx'
import { LinkedNotesBadge } from '../item/LinkedNotesBadge.tsx'
import { estimateOf, formatMinutes, isTaskDone } from '../task.ts'
import { dueLabel, type TaskSortKey } from '../taskRules.ts'
import styles from './TaskList.module.css'
import { TaskDoneCheck, TaskMoreButton, TaskPriorityPill, TaskStatusPill } from './TaskMarks.tsx'
import { openMenuAtPointer, type TaskRowProps, type TaskRowsProps } from './taskRow.ts'
import { Windowed } from './Windowed.tsx'

/**
 * Used by `Windowed` to guess the height of pieces that were never drawn: a full piece of 20 rows
 * gets an empty box of 20 × 52 = 1040 pixels. It has to follow the real row height in the
 * stylesheet, or the scrollbar shifts as pieces fill in.
 */
const rowHeight = 52

type SortProps = {
  readonly sort: TaskSortKey
  readonly reversed: boolean
  /**
   * Gets the key of the clicked column, even the current one; the caller decides whether that
   * turns the order round.
   */
  readonly onSort: (key: TaskSortKey) => void
}

export function TaskListSortHeader({
  column,
  label,
  sort,
  reversed,
  onSort,
}: SortProps & { readonly column: TaskSortKey; readonly label: string }) {
  // The smart order follows no column, unless it is turned round.
  const isCurrent = column === sort && (column !== 'smart' || reversed)
  // Down stands for the normal order and up for the reversed one, as in the toolbar. It is drawn
  // in the current column only.
  const Arrow = reversed ? ArrowUp : ArrowDown
  return (
    <div
      role="columnheader"
      aria-sort={isCurrent ? (reversed ? 'descending' : 'ascending') : undefined}
      className={styles.cell}
      data-column={column}
    >
      <button
        type="button"
        className={`inline caption ${styles.sort}`}
        data-current={isCurrent || undefined}
        onClick={() => onSort(column)}
      >
        {label}
        {isCurrent && <Arrow size={12} />}
      </button>
    </div>
  )
}

/**
 * Memoised by shallow comparison, so a row is skipped only while `task`, `now` and `actions` stay
 * the same objects. An `actions` object built anew on each draw would redraw every mounted row.
 */
export const TaskListRow = memo(function TaskListRow({ task, now, showCategory, actions }: TaskRowProps) {
  const isDone = isTaskDone(task)
  // Empty parts drop out before joining, so no stray dot appears: category "Work" and description
  // "Call" give "Work · Call", a hidden category gives "Call", and with neither the line is left
  // out.
  const details = [showCategory && task.category, task.description].filter(Boolean).join(' · ')
  const estimate = estimateOf(task)
  // A finished task has no due label, so its cell shows a dash and carries no tone. In the cell a
  // leading "Due " is cut, as the column head says it already: "Due today" would read "Today".
  const due = isDone ? null : dueLabel(task, now)
  return (
    <div
      role="row"
      className={styles.row}
      data-done={isDone || undefined}
      data-priority={task.priority ?? 0}
      onContextMenu={(event) => openMenuAtPointer(event, task, actions.openMenu)}
    >
      <div role="cell" className={styles.cell}>
        <TaskDoneCheck task={task} actions={actions} size={20} />
      </div>
      <div role="cell" className={styles.words}>
        <div className={`row ${styles.titleLine}`}>
          <span className={`name truncate ${styles.title}`} title={task.title}>
            {task.title}
          </span>
          <LinkedNotesBadge taskId={task.id} />
        </div>
        {details && <div className={`caption truncate ${styles.details}`}>{details}</div>}
      </div>
      <div role="cell" className={styles.pill} data-column="status">
        <TaskStatusPill task={task} actions={actions} />
      </div>
      <div role="cell" className={styles.pill}>
        <TaskPriorityPill task={task} actions={actions} />
      </div>
      <div role="cell" className={`truncate caption ${styles.number}`}>
        {estimate > 0 ? formatMinutes(estimate) : '—'}
      </div>
      <div
        role="cell"
        className={`truncate caption ${styles.number}`}
        data-column="due"
        data-tone={due?.tone}
      >
        {due ? due.text.replace(/^Due (.)/, (_, first: string) => first.toUpperCase()) : '—'}
      </div>
      <div role="cell" className={styles.cell}>
        <TaskMoreButton task={task} actions={actions} />
      </div>
    </div>
  )
})

/**
 * The row count includes the head, so three tasks are announced as four rows.
 * `places.onClickCapture` sits around the rows and runs in the capture phase, before the buttons
 * inside handle the click and stop it from bubbling.
 */
export function TaskListView({ tasks, places, sort, reversed, onSort, ...row }: SortProps & TaskRowsProps) {
  const order = { sort, reversed, onSort }
  return (
    <div role="table" aria-label="Tasks" aria-rowcount={tasks.length + 1} className={styles.table}>
      <div role="rowgroup" className={styles.head}>
        <div role="row" className={styles.headRow}>
          <div role="columnheader">
            <span className="visually-hidden">Done</span>
          </div>
          <TaskListSortHeader column="smart" label="Task" {...order} />
          <div role="columnheader" className={styles.cell} data-column="status">
            <span className={`inline caption ${styles.plainHead}`}>Status</span>
          </div>
          <TaskListSortHeader column="priority" label="Priority" {...order} />
          <TaskListSortHeader column="duration" label="Duration" {...order} />
          <TaskListSortHeader column="due" label="Due" {...order} />
          <div role="columnheader">
            <span className="visually-hidden">More</span>
          </div>
        </div>
      </div>
      <div role="presentation" onClickCapture={places.onClickCapture}>
        <Windowed
          items={tasks}
          itemHeight={rowHeight}
          role="rowgroup"
          draw={(task) => <TaskListRow key={task.id} task={task} {...row} />}
        />
      </div>
    </div>
  )
}
