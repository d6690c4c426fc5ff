import { useMemo } from 'react'
import { countLabel } from '@/dates/dates.ts'
import { useCelebration } from '@/ui/celebrations/celebrations.tsx'
import { useConfirm, type ConfirmOptions } from '@/ui/dialogs/confirm.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import type { Goal, GoalActivityType, GoalStatus } from './goal.ts'
import { goalStatusBucket } from './goalRules.ts'
import { useGoals } from './goalsStore.tsx'

const lineOf = (from: GoalStatus, to: GoalStatus): GoalActivityType => {
  if (to === 'active') return from === 'achieved' ? 'goal_reopened' : 'goal_active'
  return to === 'someday' ? 'goal_someday' : 'goal_achieved'
}

type Counts = { readonly milestones: number; readonly steps: number }

export function deleteQuestion(
  title: string,
  { milestones, steps }: Counts,
  alternative?: ConfirmOptions['alternative'],
): ConfirmOptions {
  const parts = [
    ...(milestones > 0 ? [countLabel(milestones, 'milestone')] : []),
    ...(steps > 0 ? [countLabel(steps, 'step')] : []),
  ]
  const also = parts.length > 0 ? `, ${parts.join(' and ')}` : ''
  return {
    title: `Delete “${title}”?`,
    body: `Removes the goal${also} and its logbook. This can't be undone.`,
    tone: 'danger',
    confirmLabel: 'Delete goal',
    cancelLabel: 'Keep it',
    ...(alternative && { alternative }),
  }
}

/** What both goal pages do with a goal as a whole. A change that fails is put back and told. */
export function useGoalActions() {
  const { updateGoal, deleteGoal } = useGoals(({ updateGoal, deleteGoal }) => ({ updateGoal, deleteGoal }))
  const { triggerCelebration } = useCelebration()
  const confirm = useConfirm()
  const showToast = useToast()?.showToast

  return useMemo(() => {
    async function changeGoalStatus(
      goal: Pick<Goal, 'id' | 'title' | 'status'>,
      status: GoalStatus,
    ): Promise<boolean> {
      const achieved_at = status === 'achieved' ? new Date().toISOString() : null
      const line = { type: lineOf(goalStatusBucket(goal), status) }
      if (!(await updateGoal(goal.id, { status, achieved_at }, line))) return false
      if (status === 'achieved') triggerCelebration('goal_achieved', goal.title)
      return true
    }

    /** Answers true once the goal is gone. */
    async function confirmDeleteGoal(
      goal: Pick<Goal, 'id' | 'title' | 'status'>,
      counts: Counts,
      /** Offered in place of deleting an active goal. */
      rest: { readonly label: string; readonly onSelect: () => void },
    ): Promise<boolean> {
      const alternative = goalStatusBucket(goal) === 'active' ? rest : undefined
      if (!(await confirm(deleteQuestion(goal.title, counts, alternative)))) return false
      if (!(await deleteGoal(goal.id))) return false
      showToast?.('Goal deleted.', 'success')
      return true
    }

    return { changeGoalStatus, confirmDeleteGoal }
  }, [updateGoal, deleteGoal, triggerCelebration, confirm, showToast])
}
