/*
 * Shows one milestone with its dates, its steps and a field for adding another step. It changes no
 * row itself: each button, menu entry and step hands the matching row to a callback in `actions`,
 * and the new state comes back through the props. The one piece of state held here is the
 * "Assigned to you" filter, which narrows the list that is drawn but not the progress figures.
 * While the filter is on, the list gets no reorder callback, because the order of a part says
 * nothing about the place of the hidden steps.
 */
import { useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { Chip } from '@/ui/controls/Chip.tsx'
import {
  ChevronLeft,
  ChevronRight,
  CornerDownLeft,
  Flag,
  Pencil,
  Plus,
  Trash2,
  Undo2,
} from '@/ui/icons/icons.tsx'
import { Menu } from '@/ui/pickers/index.tsx'
import type { Task } from '@/tasks/task.ts'
import type { GoalPhase, GoalStep } from '../goal.ts'
import { shortDayLabel } from '../goalDays.ts'
import type { GoalPerson } from '../people/goalPeople.ts'
import type { StepActions } from './GoalStepRow.tsx'
import styles from './MilestonePanel.module.css'
import { timeLeft } from './milestoneWords.ts'
import { StepList } from './StepList.tsx'
import { useNewStep } from './typedSteps.ts'

/**
 * Everything the panel and its step rows ask of their owner. The step callbacks are passed on to
 * the list, the rest are used by the panel itself.
 */
export type MilestoneActions = StepActions & {
  /** False when it could not be saved; the user has been told. */
  readonly onAdd: (milestone: GoalPhase, title: string) => Promise<boolean>
  /**
   * Gets the whole list in its new order, not just the step that was moved.
   */
  readonly onReorder: (steps: readonly GoalStep[]) => void
  readonly onEdit: (milestone: GoalPhase) => void
  readonly onDeleteMilestone: (milestone: GoalPhase) => void
  /**
   * -1 moves the milestone one place earlier, 1 one place later.
   */
  readonly onMove: (milestone: GoalPhase, by: -1 | 1) => void
  readonly onFinish: (milestone: GoalPhase) => void
  readonly onReopen: (milestone: GoalPhase) => void
}

type MilestonePanelProps = {
  readonly milestone: GoalPhase
  /**
   * Counted from 0. With a `count` of 3, index 0 reads "Milestone 1 of 3" and has no "Move
   * earlier", while index 2 has no "Move later".
   */
  readonly index: number
  readonly count: number
  /** Of this milestone, in their order. */
  readonly steps: readonly GoalStep[]
  readonly people: readonly GoalPerson[]
  readonly shared: boolean
  readonly tasksById: ReadonlyMap<string, Task>
  readonly actions: MilestoneActions
}

export function MilestonePanel({
  milestone,
  index,
  count,
  steps,
  people,
  shared,
  tasksById,
  actions,
}: MilestonePanelProps) {
  const [onlyMine, setOnlyMine] = useState(false)
  const isReached = milestone.status === 'completed'
  // The chip is drawn for shared goals alone. Without the check on `shared`, a filter left on
  // would keep steps hidden after the chip that turns it off has gone.
  const isFiltered = shared && onlyMine
  // A null assignee is the user. An empty string means nobody, so a step that has not been taken
  // is filtered out as well.
  const shown = isFiltered ? steps.filter((step) => step.assignee_id === null) : steps
  // Counted over all steps, as is the time left: with 5 steps of which 3 are done, the header says
  // 3/5 even while the filter shows two.
  const done = steps.filter((step) => step.done).length
  const left = timeLeft(steps)
  const starts = shortDayLabel(milestone.start_date)
  const due = shortDayLabel(milestone.deadline)
  // Joins whichever of the two dates exist. With just a deadline there is no separator, and with
  // neither the text is empty and its paragraph is left out.
  const dates = [...(starts ? [`Starts ${starts}`] : []), ...(due ? [`Due ${due}`] : [])].join(' · ')
  // The check on the length matters: in a milestone without steps 0 equals 0, and the panel would
  // call all of its steps done.
  const isReady = !isReached && steps.length > 0 && done === steps.length
  // Shared by the button in the header and the one in the question below, so both finish the
  // milestone in the same way. `as const` keeps 'sm' a literal, as a size prop needs, instead of
  // widening it to string.
  const finish = { size: 'sm', icon: Flag, onClick: () => actions.onFinish(milestone) } as const

  return (
    <Card
      as="section"
      padding="none"
      className={styles.panel}
      aria-label={`Milestone ${index + 1}: ${milestone.title}`}
    >
      <header className={styles.head}>
        <div className={`grow ${styles.words}`}>
          <p className="caption">
            Milestone {index + 1} of {count}
            {isReached && ' · Done'}
          </p>
          <h2>{milestone.title}</h2>
          {dates && <p className="caption">{dates}</p>}
        </div>
        {isReached ? (
          <Button size="sm" icon={Undo2} onClick={() => actions.onReopen(milestone)}>
            Reopen
          </Button>
        ) : (
          <Button {...finish}>Finish milestone</Button>
        )}
        <Menu
          label="Milestone actions"
          items={[
            { label: 'Edit milestone', icon: Pencil, onClick: () => actions.onEdit(milestone) },
            {
              label: 'Move earlier',
              icon: ChevronLeft,
              hidden: index === 0,
              onClick: () => actions.onMove(milestone, -1),
            },
            {
              label: 'Move later',
              icon: ChevronRight,
              hidden: index === count - 1,
              onClick: () => actions.onMove(milestone, 1),
            },
            {
              label: 'Delete milestone',
              icon: Trash2,
              danger: true,
              onClick: () => actions.onDeleteMilestone(milestone),
            },
          ]}
        />
      </header>

      {milestone.description && <p className={styles.description}>{milestone.description}</p>}
      {isReached && milestone.completion_comment && (
        <blockquote className={styles.note}>{milestone.completion_comment}</blockquote>
      )}

      <div className={`row ${styles.stepsHead}`}>
        <h3>Steps</h3>
        {shared && (
          <Chip selected={onlyMine} onClick={() => setOnlyMine(!onlyMine)}>
            Assigned to you
          </Chip>
        )}
        {steps.length > 0 && (
          <span className={`caption ${styles.count}`}>
            {done}/{steps.length} done{left && ` · about ${left} left`}
          </span>
        )}
      </div>
      {steps.length === 0 && (
        <p className={styles.empty}>
          What's the smallest next action? Something you could do in one sitting.
        </p>
      )}
      {steps.length > 0 && shown.length === 0 && (
        <p className={styles.empty}>Nothing in this milestone is assigned to you.</p>
      )}
      <StepList
        steps={shown}
        people={people}
        shared={shared}
        tasksById={tasksById}
        onReorder={isFiltered ? undefined : actions.onReorder}
        onToggle={actions.onToggle}
        onUpdate={actions.onUpdate}
        onDelete={actions.onDelete}
        onSend={actions.onSend}
      />
      <NewStepField goalId={milestone.goal_id} onAdd={(title) => actions.onAdd(milestone, title)} />
      {/* Here it pushes no step from under the hand that ticks the last one. */}
      {isReady && (
        <div role="status" className={`row ${styles.ready}`}>
          All steps done. Ready to call this milestone finished?
          <Button {...finish} variant="primary">
            Finish milestone
          </Button>
        </div>
      )}
    </Card>
  )
}

type NewStepFieldProps = {
  readonly goalId: string
  readonly onAdd: (title: string) => Promise<boolean>
}

/**
 * The goal picks the draft, while `onAdd` comes bound to the milestone shown at this render. Text
 * begun under one milestone is therefore added to the one on show when Enter is pressed. Keying
 * the draft by milestone would lose it on every switch.
 */
function NewStepField({ goalId, onAdd }: NewStepFieldProps) {
  const { text, setText, onKeyDown } = useNewStep(onAdd, goalId)
  return (
    <div className={`row ${styles.new}`}>
      <Plus size={16} />
      <input
        type="text"
        placeholder="Add a step, press Enter"
        aria-label="New step"
        autoComplete="off"
        maxLength={140}
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={onKeyDown}
      />
      {text.trim() && <CornerDownLeft size={15} />}
    </div>
  )
}
