import { useCallback } from 'react'
import { useNavigate } from 'react-router-dom'
import { socialApi } from '@/platform/index.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { useGoals } from '../goalsStore.tsx'
import type { GoalDraft } from '../wizard/goalDraft.ts'
import { goalsTab } from './goalsPageValues.ts'

/** Saves what the wizard hands over and opens the new goal. Rejects when nothing was saved. */
export function useGoalCreation(): (draft: GoalDraft) => Promise<void> {
  const { addGoal, refreshGoals } = useGoals(({ addGoal, refreshGoals }) => ({ addGoal, refreshGoals }))
  const navigate = useNavigate()
  const showToast = useToast()?.showToast

  return useCallback(
    async ({ fields, milestoneTitles, options }) => {
      const id = await addGoal({ ...fields, status: 'active' }, milestoneTitles)
      goalsTab.set('active')
      if (!options.withFriends) {
        showToast?.('Goal created. Add the first small step when you are ready.', 'success')
        return navigate(`/goals/${id}`)
      }
      const shared = await socialApi.shareGoal(id)
      if (shared.ok) {
        // Sharing has given the goal a new id, which the list must know before its page opens.
        await refreshGoals()
        return navigate(`/goals/${shared.goalId}`, { state: { invite: true } })
      }
      const reason = shared.error.message || 'Try again from the goal.'
      showToast?.(`Goal created, but it is not shared yet. ${reason}`, 'info')
      return navigate(`/goals/${id}`)
    },
    [addGoal, refreshGoals, navigate, showToast],
  )
}
