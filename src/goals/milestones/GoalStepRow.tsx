/*
 * Shows one step of a goal as a row that can be dragged, ticked, renamed, planned, assigned, sent
 * to Tasks and deleted. The row keeps no copy of the step: every action goes out through a
 * callback with the step or its id, and the result comes back as new props. What it shows depends
 * on whether the step is done, whether the goal is shared, and whether a task made of the step
 * still exists. The one thing it remembers is whether the title is being edited.
 */
import { useSortable } from '@dnd-kit/sortable'
import { useState } from 'react'
import type { Task } from '@/tasks/task.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { statusOf, taskStatusLabels } from '@/tasks/windows/taskRow.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { RoundCheck } from '@/ui/controls/RoundCheck.tsx'
import { ArrowRight, CheckSquare, GripVertical, Trash2 } from '@/ui/icons/icons.tsx'
import { DateTimePicker } from '@/ui/pickers/index.tsx'
import type { GoalStep, StepPatch } from '../goal.ts'
import { deadlineDayText, dueOnDay, shortDayLabel } from '../goalDays.ts'
import { InlineField } from '../InlineField.tsx'
import { findGoalPerson, type GoalPerson } from '../people/goalPeople.ts'
import { PersonAvatar } from '../people/PersonAvatar.tsx'
import { StepAssignee } from './StepAssignee.tsx'
import { StepEstimateMenu } from './StepEstimateMenu.tsx'
import styles from './StepRow.module.css'

/**
 * onUpdate answers whether the change was saved, which the rename field gets to know; the others
 * report nothing back.
 */
export type StepActions = {
  readonly onToggle: (step: GoalStep, done: boolean) => void
  readonly onUpdate: (id: string, fields: StepPatch) => Promise<boolean>
  readonly onDelete: (id: string) => void
  readonly onSend: (step: GoalStep) => void
}

type GoalStepRowProps = StepActions & {
  readonly step: GoalStep
  readonly people: readonly GoalPerson[]
  readonly shared: boolean
  /** The task that was made of the step, while it is there. */
  readonly task: Task | undefined
}

const assignedText = (person: GoalPerson | null): string =>
  person ? `Assigned to ${person.isMe ? 'you' : person.name}.` : 'Unassigned'

/**
 * Null when nobody is recorded or the person is not among people, and the place then stays empty.
 */
function doneByText(step: GoalStep, people: readonly GoalPerson[]): string | null {
  const person = findGoalPerson(people, step.done_by)
  return person && `Done by ${person.isMe ? 'you' : person.name}`
}

export function GoalStepRow({
  step,
  people,
  shared,
  task,
  onToggle,
  onUpdate,
  onDelete,
  onSend,
}: GoalStepRowProps) {
  // The id serves both as the key for dragging and as the target of updates.
  const { id, title } = step
  // done is stored as a number, 0 or 1.
  const isDone = Boolean(step.done)
  // What is done leaves Tasks after its day. The step may be opened again, and sent again.
  const isTaskGone = useTasks(({ loading, error }) => !loading && !error) && !task
  // Drawn as an avatar in goals that are not shared. In shared ones StepAssignee takes its place.
  const assignee = findGoalPerson(people, step.assignee_id)
  // The row is what moves, but the activator and its listeners sit on the grip, so clicks on the
  // title or the buttons start no drag. The id has to be the one the surrounding sortable list
  // uses for this step.
  const { setNodeRef, setActivatorNodeRef, attributes, listeners, transform, transition, isDragging } =
    useSortable({ id })

  // The data attributes are left out when false, so a style rule can test for their presence. Of
  // the drag only the vertical part is used. Near the end, a step with a task_id reads "In Tasks",
  // also while tasks are loading or failed to load, so it is not offered for sending a second
  // time; the status follows once the task is known. When the task is certainly gone, an open step
  // gets the send button back and a done one shows neither.
  return (
    <li
      ref={setNodeRef}
      className={`row ${styles.row}`}
      data-done={isDone || undefined}
      data-shared={shared || undefined}
      data-dragging={isDragging || undefined}
      style={{ transform: transform ? `translateY(${transform.y}px)` : undefined, transition }}
    >
      <button
        ref={setActivatorNodeRef}
        {...attributes}
        {...listeners}
        type="button"
        className={`centred ${styles.grip}`}
        title="Drag to reorder"
        aria-label="Drag to reorder"
      >
        <GripVertical size={16} />
      </button>
      <RoundCheck
        checked={isDone}
        label={`Mark "${title}" ${isDone ? 'not done' : 'done'}`}
        onToggle={() => onToggle(step, !isDone)}
      />
      <StepTitle title={title} onRename={(next) => onUpdate(id, { title: next })} />
      <div className={`row caption ${styles.facts}`}>
        {shared && isDone && <span className={`truncate ${styles.by}`}>{doneByText(step, people)}</span>}
        {!isDone && (
          <>
            <StepEstimateMenu
              value={step.estimate_minutes ?? 0}
              onChange={(estimate_minutes) => onUpdate(id, { estimate_minutes })}
            />
            <DateTimePicker
              mode="date"
              optional
              className={styles.due}
              ariaLabel="Due date"
              title="Due date"
              placeholder="Due"
              shownText={shortDayLabel(step.due_at) ?? undefined}
              value={deadlineDayText(step.due_at)}
              onChange={(day) => onUpdate(id, { due_at: dueOnDay(day) })}
            />
          </>
        )}
        {shared && (
          <StepAssignee
            step={step}
            people={people}
            onChange={(assignee_id) => onUpdate(id, { assignee_id })}
          />
        )}
        {step.task_id && !isTaskGone ? (
          <span
            className={`inline ${styles.sent}`}
            title="This step is in Tasks"
            data-done={task?.status === 'completed' || undefined}
          >
            <CheckSquare size={14} />
            In Tasks{task && ` · ${taskStatusLabels[statusOf(task.status)].label}`}
          </span>
        ) : (
          !isDone && (
            <button
              type="button"
              className={styles.send}
              title="Send to Tasks, where you do the work"
              onClick={() => onSend(step)}
            >
              Tasks
              <ArrowRight size={14} />
            </button>
          )
        )}
        {!shared && (
          <span className={styles.who}>
            <PersonAvatar person={assignee} size={22} title={assignedText(assignee)} />
          </span>
        )}
        <IconButton
          label={`Delete "${title}"`}
          icon={Trash2}
          size="sm"
          tooltip={false}
          className={styles.delete}
          onClick={() => onDelete(id)}
        />
      </div>
    </li>
  )
}

/**
 * Shows the title as a button until it is clicked, then as a text field in the same place. The
 * field closes itself through onClose, whether or not something was saved.
 */
function StepTitle({
  title,
  onRename,
}: {
  readonly title: string
  /**
   * Its promise is passed on to the field, which can thus learn whether the new title was saved.
   */
  readonly onRename: (title: string) => Promise<boolean>
}) {
  // Kept per row, so several titles can be open for editing at once.
  const [isRenaming, setIsRenaming] = useState(false)
  // An empty title stops at "next &&" and never reaches onRename, so the old one stays.
  if (isRenaming)
    return (
      <InlineField
        className={styles.rename}
        aria-label="Step title"
        maxLength={140}
        value={title}
        onSave={(next) => next && onRename(next)}
        onClose={() => setIsRenaming(false)}
      />
    )
  // A button and not plain text, so that renaming can be reached by keyboard too.
  return (
    <button
      type="button"
      className={`grow ${styles.title}`}
      title="Click to rename"
      onClick={() => setIsRenaming(true)}
    >
      {title}
    </button>
  )
}
