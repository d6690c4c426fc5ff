/*
 * Draws the steps as a list that can be sorted by pointer or keyboard. The order is not kept here:
 * a drop hands the rearranged steps to `onReorder`, and the list shows them once they return as
 * props. Each row gets its task looked up by id, and the other props pass through untouched.
 */
import {
  closestCenter,
  DndContext,
  KeyboardSensor,
  PointerSensor,
  useSensor,
  useSensors,
  type DragEndEvent,
} from '@dnd-kit/core'
import {
  arrayMove,
  SortableContext,
  sortableKeyboardCoordinates,
  verticalListSortingStrategy,
} from '@dnd-kit/sortable'
import type { Task } from '@/tasks/task.ts'
import type { GoalStep } from '../goal.ts'
import type { GoalPerson } from '../people/goalPeople.ts'
import { GoalStepRow, type StepActions } from './GoalStepRow.tsx'
import styles from './MilestonePanel.module.css'

type StepListProps = StepActions & {
  readonly steps: readonly GoalStep[]
  readonly people: readonly GoalPerson[]
  readonly shared: boolean
  readonly tasksById: ReadonlyMap<string, Task>
  /** Missing while only some of the steps are shown. */
  readonly onReorder: ((steps: readonly GoalStep[]) => void) | undefined
}

export function StepList({ steps, onReorder, tasksById, ...row }: StepListProps) {
  // A press becomes a drag after 6 pixels of movement, so that plain clicks still reach the
  // buttons in a row.
  const sensors = useSensors(
    useSensor(PointerSensor, { activationConstraint: { distance: 6 } }),
    useSensor(KeyboardSensor, { coordinateGetter: sortableKeyboardCoordinates }),
  )
  // Must be in the order in which the rows are drawn, because the sorting and the indexes in
  // `drop` both rely on it.
  const ids = steps.map((step) => step.id)
  const drop = ({ active, over }: DragEndEvent) => {
    // Nothing changes on a drop outside the list, on the step's own place, or while reordering is
    // off.
    if (!onReorder || !over || over.id === active.id) return
    // Dropping a on c in [a, b, c] gives [b, c, a]. The props stay as they are, since the result
    // is a new array.
    onReorder(arrayMove([...steps], ids.indexOf(String(active.id)), ids.indexOf(String(over.id))))
  }

  return (
    <DndContext sensors={sensors} collisionDetection={closestCenter} onDragEnd={drop}>
      <SortableContext items={ids} strategy={verticalListSortingStrategy}>
        <ul className={styles.list}>
          {steps.map((step) => (
            <GoalStepRow
              key={step.id}
              step={step}
              task={step.task_id ? tasksById.get(step.task_id) : undefined}
              {...row}
            />
          ))}
        </ul>
      </SortableContext>
    </DndContext>
  )
}
