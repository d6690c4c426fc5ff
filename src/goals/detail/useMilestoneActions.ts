import { useGoals } from '../goalsStore.tsx'
import { playCue } from '@/sound/cues.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import type { GoalListRow, GoalPhase, GoalStep } from '../goal.ts'
import type { MilestoneActions } from '../milestones/MilestonePanel.tsx'
import { useSendStepToTasks } from '../sendStepToTasks.ts'
import { useLinkedTasks } from './useLinkedTasks.ts'

type MilestoneActionOptions = {
  readonly goal: GoalListRow
  readonly milestones: readonly GoalPhase[]
  readonly steps: readonly GoalStep[]
} & Pick<MilestoneActions, 'onEdit' | 'onFinish'>

/** What the user does with milestones and steps, and what it sets off elsewhere. */
export function useMilestoneActions({ goal, milestones, steps, ...dialogs }: MilestoneActionOptions) {
  const tasksById = useLinkedTasks(steps)
  const sendStepToTasks = useSendStepToTasks()
  const { run } = useInFlight()
  const showToast = useToast()?.showToast
  const store = useGoals()

  const actions: MilestoneActions = {
    onToggle(step, done) {
      if (done) playCue('goalStep')
      void store.tickStep(step, done)
    },
    onAdd: (milestone, title) => store.addStep(milestone, title),
    onUpdate: store.editStep,
    onDelete: (id) => void store.deleteStep(id),
    onReorder: (ordered) => void store.orderSteps(ordered),
    onSend: (step) =>
      void run(async () => {
        try {
          const { category } = await sendStepToTasks({
            step,
            goalTitle: goal.title,
            goalEmoji: goal.emoji,
            phaseTitle: milestones.find((milestone) => milestone.id === step.phase_id)?.title ?? null,
          })
          showToast?.(`Sent to Tasks, in the "${category}" list`, 'success')
        } catch (error) {
          console.error('A step was not sent to Tasks:', error)
          showToast?.('Could not send that to Tasks. Please try again.', 'error')
        }
      }, step.id),
    ...dialogs,
    onDeleteMilestone: ({ id }) => void store.deleteMilestone(id),
    onMove: (milestone, by) => void store.moveMilestone(milestone, by),
    onReopen: (milestone) => void store.reopenMilestone(milestone),
  }
  return { tasksById, actions }
}
