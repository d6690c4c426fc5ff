/*
 * Shows tasks in three status columns and lets cards be dragged between them by pointer or
 * keyboard. Tasks are sorted into columns by their placed status; a drag stores the id of its
 * card, an overlay draws the moving copy, and the drop turns the column reached into a status
 * change for the caller. Where the pointer was released is noted separately and takes precedence
 * over the column that the drag library reports.
 */
import {
  DndContext,
  DragOverlay,
  KeyboardSensor,
  PointerSensor,
  pointerWithin,
  rectIntersection,
  useDraggable,
  useDroppable,
  useSensor,
  useSensors,
  type Announcements,
  type CollisionDetection,
  type DragEndEvent,
  type KeyboardCoordinateGetter,
} from '@dnd-kit/core'
import { memo, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { classes } from '@/ui/page/classes.ts'
import { Trash2 } from '@/ui/icons/icons.tsx'
import { useReducedMotion } from '@/ui/page/useReducedMotion.ts'
import { formatMinutes, isTaskDone, totalEstimate, type Task, type TaskStatus } from '../task.ts'
import type { Point } from './deskRules.ts'
import styles from './TaskBoard.module.css'
import { TaskDoneCheck, TaskMeta, TaskMoreButton, TaskPriorityPill } from './TaskMarks.tsx'
import {
  openMenuAtPointer,
  statusOf,
  taskStatusLabels,
  type TaskRowActions,
  type TaskRowProps,
  type TaskRowsProps,
} from './taskRow.ts'
import { ScrollArea, Windowed } from './Windowed.tsx'

/**
 * This order is also the order of the drawn columns. The hit test matches it against the board's
 * children by index and the arrow keys step through it, so the board must hold the columns alone,
 * in this sequence.
 */
const columnIds = ['pending', 'progress', 'completed'] as const satisfies readonly TaskStatus[]
const cardHeight = 84

/** The column under the pointer; over none, or by keyboard, the one that the card covers most. */
const findColumn: CollisionDetection = (args) => {
  // A keyboard drag has no pointer coordinates, so this list is empty then and the overlap
  // decides.
  const under = pointerWithin(args)
  return under.length > 0 ? under : rectIntersection(args)
}

/**
 * Measures the columns at the moment of the call. Edges count as inside, and on an edge shared by
 * two columns the earlier one wins. A point in a gap or outside the board gives undefined, and the
 * caller falls back to the library's answer.
 */
function columnAt(board: HTMLElement | null, point: Point | null): TaskStatus | undefined {
  if (!board || !point) return undefined
  return columnIds.find((_, index) => {
    const box = board.children[index]!.getBoundingClientRect()
    return point.x >= box.left && point.x <= box.right && point.y >= box.top && point.y <= box.bottom
  })
}

/** Arrow keys carry the card to the next column instead of some pixels further. */
const stepToColumn: KeyboardCoordinateGetter = (event, { context, currentCoordinates }) => {
  const step = event.code === 'ArrowRight' ? 1 : event.code === 'ArrowLeft' ? -1 : 0
  const { over, droppableRects, active } = context
  if (step === 0 || !active) return undefined
  event.preventDefault()
  // Starts from the column the card is over or, before there is one, from the column stored with
  // the draggable.
  const current = columnIds.indexOf((over?.id ?? active.data.current?.column) as TaskStatus)
  const next = columnIds[current + step]
  // Past either end there is no next column, and an unknown current one has no rectangle; both end
  // in undefined and the card stays where it is.
  const from = columnIds[current] && droppableRects.get(columnIds[current])
  const to = next && droppableRects.get(next)
  // Shifts by the distance between the left edges, so the card keeps its offset within the column.
  // With columns at 0 and 320, a card at x 12 goes to 332.
  return from && to ? { ...currentCoordinates, x: currentCoordinates.x + to.left - from.left } : undefined
}

/**
 * Expects a column id; the droppables on this board are registered under their status.
 */
const columnName = (id: unknown) => taskStatusLabels[id as TaskStatus].label
const instructions = {
  draggable:
    'Press Space or Enter to pick the task up, Left and Right to choose a column, Space or Enter to drop it, Escape to cancel.',
}

function announcementsFor(titleOf: (id: string) => string): Announcements {
  return {
    onDragStart: ({ active }) => `Picked up ${titleOf(String(active.id))}.`,
    onDragOver: ({ over }) => (over ? `Over ${columnName(over.id)}.` : undefined),
    onDragEnd: ({ active, over }) =>
      over ? `${titleOf(String(active.id))} is in ${columnName(over.id)}.` : 'Nothing was moved.',
    onDragCancel: () => 'Nothing was moved.',
  }
}

type CardFaceProps = TaskRowProps & { readonly isLifted?: boolean }

/**
 * Free of drag hooks, so the overlay can draw it a second time without registering another
 * draggable under the same id.
 */
const CardFace = memo(function CardFace({ task, now, showCategory, actions, isLifted }: CardFaceProps) {
  return (
    <div
      className={classes(styles.face, isLifted && styles.lifted)}
      data-done={isTaskDone(task) || undefined}
      data-priority={task.priority ?? 0}
    >
      <div className={styles.line}>
        <TaskDoneCheck task={task} actions={actions} size={18} />
        <span className={`name clamp grow ${styles.title}`}>{task.title}</span>
        <TaskMoreButton task={task} actions={actions} />
      </div>
      {task.description && <p className={`truncate caption ${styles.description}`}>{task.description}</p>}
      <div className={`row caption ${styles.meta}`}>
        <TaskPriorityPill task={task} actions={actions} compact />
        <TaskMeta task={task} now={now} showCategory={showCategory} />
      </div>
    </div>
  )
})

export const TaskBoardCard = memo(function TaskBoardCard({
  column,
  ...row
}: TaskRowProps & { readonly column: TaskStatus }) {
  const { task, actions } = row
  // The column travels with the drag as the starting point for the arrow keys.
  const { setNodeRef, setActivatorNodeRef, listeners, attributes, isDragging } = useDraggable({
    id: task.id,
    data: { column },
  })
  // Only a key on the card itself lifts it; on the buttons inside, the same keys press them.
  const setCard = useCallback(
    (card: HTMLElement | null) => {
      setNodeRef(card)
      setActivatorNodeRef(card)
    },
    [setNodeRef, setActivatorNodeRef],
  )
  // Only the description is taken from the library's attributes. Spreading them all would bring
  // its button role, while the card is an item of a list and has buttons inside.
  return (
    <div
      ref={setCard}
      {...listeners}
      role="listitem"
      tabIndex={0}
      aria-label={task.title}
      aria-describedby={attributes['aria-describedby']}
      className={classes(styles.card, isDragging && styles.ghost)}
      onContextMenu={(event) => openMenuAtPointer(event, task, actions.openMenu)}
    >
      <CardFace {...row} />
    </div>
  )
})

type ColumnProps = TaskRowsProps & { readonly id: TaskStatus; readonly dragged: Task | undefined }

export function TaskBoardColumn({ id, tasks, places, dragged, ...row }: ColumnProps) {
  const { setNodeRef, isOver } = useDroppable({ id })
  const { settings } = useSettings()
  const minutes = totalEstimate(tasks)
  // Zero or a missing value is shown as 1 hour.
  const hours = settings.autoDeleteDoneTasksHours || 1
  const title = taskStatusLabels[id].label
  // The list role is set only when there are cards, since the hint for an empty column is not a
  // list item. The expiry mark counts an unset setting as on; only an explicit false hides it.
  return (
    <section ref={setNodeRef} className={styles.column} data-over={isOver || undefined} aria-label={title}>
      <header className={`row caption ${styles.columnHead}`} data-status={id}>
        <span className={styles.dot} />
        <h3>{title}</h3>
        <span className={styles.count}>{tasks.length}</span>
        {minutes > 0 && <span className={styles.minutes}>{formatMinutes(minutes)}</span>}
        {id === 'completed' && settings.autoDeleteDoneTasks !== false && (
          <span
            className={styles.expires}
            title={`Done tasks are removed after ${hours} hour(s). They still count in your progress.`}
          >
            <Trash2 size={13} />
          </span>
        )}
      </header>
      <ScrollArea
        className={styles.cards}
        role={tasks.length > 0 ? 'list' : undefined}
        onClickCapture={places.onClickCapture}
      >
        {tasks.length === 0 && <p className={`caption ${styles.empty}`}>Drop tasks here</p>}
        <Windowed
          items={tasks}
          itemHeight={cardHeight}
          kept={dragged}
          role="presentation"
          draw={(task) => <TaskBoardCard key={task.id} task={task} column={id} {...row} />}
        />
      </ScrollArea>
    </section>
  )
}

export type TaskBoardProps = TaskRowsProps & {
  /** A dropped card is where it belongs at once. */
  readonly onMove: TaskRowActions['setStatus']
}

export function TaskBoard({ tasks, places, onMove, ...row }: TaskBoardProps) {
  // The id is kept and not the task, so the overlay shows the current data if the task changes
  // during the drag.
  const [draggedId, setDraggedId] = useState<string | null>(null)
  const reducedMotion = useReducedMotion()
  const board = useRef<HTMLDivElement>(null)
  /** Where the pointer was let go: the column that a quick hand has just reached is not drawn as the target yet. */
  const released = useRef<Point | null>(null)
  useEffect(() => {
    const keep = ({ clientX, clientY }: PointerEvent) => {
      released.current = { x: clientX, y: clientY }
    }
    // Captured, so that it is known before the drag hears of it.
    window.addEventListener('pointerup', keep, true)
    return () => window.removeEventListener('pointerup', keep, true)
  }, [])
  // A press becomes a drag only after 4 pixels of movement, so plain clicks still reach the card's
  // buttons.
  const sensors = useSensors(
    useSensor(PointerSensor, { activationConstraint: { distance: 4 } }),
    useSensor(KeyboardSensor, { coordinateGetter: stepToColumn, scrollBehavior: 'auto' }),
  )
  // Goes by the placed status, which may differ from the task's own, and keeps the incoming order
  // within each column.
  const columns = useMemo(() => {
    const lists: Record<TaskStatus, Task[]> = { pending: [], progress: [], completed: [] }
    for (const task of tasks) lists[statusOf(places.asPlaced(task).status)].push(task)
    return lists
  }, [tasks, places])
  const dragged = draggedId === null ? undefined : tasks.find((task) => task.id === draggedId)
  const titleOf = (id: string) => tasks.find((task) => task.id === id)?.title ?? 'The task'

  // Clears the drag first, so the overlay goes even when nothing is moved. The task is looked up
  // again because it may have left the list meanwhile.
  const drop = ({ active, over }: DragEndEvent) => {
    setDraggedId(null)
    const task = tasks.find((entry) => entry.id === active.id)
    // If the library still reports "progress" but the pointer was released over "completed",
    // "completed" wins. After a keyboard drag there is normally no release point, so the reported
    // column counts.
    const column = columnAt(board.current, released.current) ?? (over?.id as TaskStatus | undefined)
    // Compared with the task's own status, so a drop on its present column changes nothing.
    if (task && column && column !== statusOf(task.status)) void onMove(task.id, column)
  }

  return (
    <DndContext
      sensors={sensors}
      collisionDetection={findColumn}
      accessibility={{
        announcements: announcementsFor(titleOf),
        screenReaderInstructions: instructions,
        container: document.body,
      }}
      onDragStart={({ active }) => {
        // Forgets the release of any earlier click; otherwise a keyboard drop would land in the
        // column that was last clicked.
        released.current = null
        setDraggedId(String(active.id))
      }}
      onDragEnd={drop}
      onDragCancel={() => setDraggedId(null)}
    >
      <div ref={board} className={styles.board}>
        {columnIds.map((id) => (
          <TaskBoardColumn key={id} id={id} tasks={columns[id]} places={places} dragged={dragged} {...row} />
        ))}
      </div>
      {createPortal(
        <DragOverlay
          zIndex={150}
          style={{ willChange: 'transform' }}
          dropAnimation={reducedMotion ? null : { duration: 180, easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)' }}
        >
          {dragged && <CardFace task={dragged} isLifted {...row} />}
        </DragOverlay>,
        document.body,
      )}
    </DndContext>
  )
}
