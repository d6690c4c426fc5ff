import { playCue } from '@/sound/cues.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import type { GoalListRow, GoalPhase, GoalStep } from '../goal.ts'
import type { MilestoneActions } from '../milestones/MilestonePanel.tsx'
import { useSendStepToTasks } from '../sendStepToTasks.ts'
import type { OpenGoal } from './openGoal.ts'
import { useLinkedTasks } from './useLinkedTasks.ts'

type MilestoneActionOptions = {
  readonly goal: GoalListRow
  readonly openGoal: OpenGoal
  readonly phases: readonly GoalPhase[]
  readonly steps: readonly GoalStep[]
} & Pick<MilestoneActions, 'onEdit' | 'onFinish'>

/** What the user does with milestones and steps, and what it sets off elsewhere. */
export function useMilestoneActions({ goal, openGoal, phases, steps, ...dialogs }: MilestoneActionOptions) {
  const { tasksById, keepOpen } = useLinkedTasks(openGoal, steps)
  const sendStepToTasks = useSendStepToTasks()
  const { run } = useInFlight()
  const showToast = useToast()?.showToast

  const actions: MilestoneActions = {
    onToggle(step, done) {
      if (done) playCue('goalStep')
      else keepOpen(step)
      void openGoal.tickStep(step, done)
    },
    onAdd: (milestone, title) => void openGoal.addStep(milestone, title),
    onUpdate: (id, fields) => void openGoal.editStep(id, fields),
    onDelete: (id) => void openGoal.deleteStep(id),
    onReorder: (ordered) => void openGoal.orderSteps(ordered),
    onSend: (step) =>
      void run(async () => {
        try {
          const { category } = await sendStepToTasks({
            step,
            goalTitle: goal.title,
            goalEmoji: goal.emoji,
            phaseTitle: phases.find((phase) => phase.id === step.phase_id)?.title ?? null,
          })
          // Until the row shows its task, a second press would make another one.
          await openGoal.store.reload()
          showToast?.(`Sent to Tasks, in the "${category}" list`, 'success')
        } catch (error) {
          console.error('A step was not sent to Tasks:', error)
          showToast?.('Could not send that to Tasks. Please try again.', 'error')
        }
      }, step.id),
    ...dialogs,
    onDeleteMilestone: ({ id }) => void openGoal.deleteMilestone(id),
    onMove: ({ id }, by) => void openGoal.moveMilestone(id, by),
    onReopen: ({ id }) => void openGoal.reopenMilestone(id),
  }
  return { tasksById, actions }
}
