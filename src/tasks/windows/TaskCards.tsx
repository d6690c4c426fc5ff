/*
 * Shows tasks as cards in a grid whose column count follows the width of the window. The count
 * goes both to the stylesheet, as a custom property, and to the windowed list, which must agree on
 * how many cards make a row.
 */
import { memo, type CSSProperties } from 'react'
import { isTaskDone } from '../task.ts'
import styles from './TaskCards.module.css'
import { TaskDoneCheck, TaskMeta, TaskMoreButton, TaskPriorityPill, TaskStatusPill } from './TaskMarks.tsx'
import { openMenuAtPointer, type TaskRowProps, type TaskRowsProps } from './taskRow.ts'
import { Windowed } from './Windowed.tsx'

const cardHeight = 164
const smallestWidth = 208
const gap = 12

/**
 * A false or missing mark gives undefined, which leaves the attribute out altogether, so styles
 * can test for its presence.
 */
export const TaskCard = memo(function TaskCard({ task, now, showCategory, actions }: TaskRowProps) {
  return (
    <article
      className={styles.card}
      data-done={isTaskDone(task) || undefined}
      data-priority={task.priority ?? 0}
      aria-label={task.title}
      onContextMenu={(event) => openMenuAtPointer(event, task, actions.openMenu)}
    >
      <div className={`row ${styles.edge}`}>
        <TaskStatusPill task={task} actions={actions} />
        <TaskMoreButton task={task} actions={actions} />
      </div>
      <h3 className={`clamp ${styles.title}`}>{task.title}</h3>
      <p className={`caption ${styles.description}`}>{task.description}</p>
      <div className={`caption wrap ${styles.meta}`}>
        <TaskMeta task={task} now={now} showCategory={showCategory} />
      </div>
      <div className={`row ${styles.edge}`}>
        <TaskPriorityPill task={task} actions={actions} />
        <TaskDoneCheck task={task} actions={actions} size={24} />
      </div>
    </article>
  )
})

export type TaskGridProps = TaskRowsProps & {
  /** Of the window's body, in pixels. */
  readonly width: number
}

export function TaskGrid({ tasks, places, width, ...row }: TaskGridProps) {
  // One gap is taken off for the outer edge, then each column needs 208 + 12. A width of 640 gives
  // 628 / 220, so 2 columns; 672 is the first to hold 3. The minimum of 1 covers windows narrower
  // than a single card.
  const columns = Math.max(1, Math.floor((width - gap) / (smallestWidth + gap)))
  return (
    <div
      className={styles.grid}
      style={{ '--columns': columns } as CSSProperties}
      onClickCapture={places.onClickCapture}
    >
      <Windowed
        items={tasks}
        itemHeight={cardHeight + gap}
        chunkSize={8}
        columns={columns}
        className={styles.rows}
        draw={(task) => <TaskCard key={task.id} task={task} {...row} />}
      />
    </div>
  )
}
