import { useState } from 'react'
import { useNavigate } from 'react-router-dom'
import type { ServiceFailure, ServiceResult } from '@bridge/status.ts'
import { useGrove } from '@/friends/groveStore.tsx'
import { socialApi } from '@/platform/index.ts'
import { useConfirm } from '@/ui/dialogs/confirm.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import type { Goal } from '../goal.ts'
import { useGoals } from '../goalsStore.tsx'
import { avatarPhoto } from '../people/goalPeople.ts'
import type { GoalSharing } from '../people/useGoalPeople.ts'
import type { SharingPanelState, SharingRow } from '../side/PeopleSection.tsx'

/** Said wherever somebody decides about a copy. */
export const openAgain = 'What others have finished is open again in your copy.'

type SharingFlowOptions = {
  readonly goal: Pick<Goal, 'id' | 'title'>
  readonly sharing: GoalSharing
  /** Told before the goal may get another id or leave this PC, and again when it stays. */
  readonly onMoving: (isMoving: boolean) => void
  readonly onInvite: () => void
}

/**
 * Sharing a goal and ending it. Most of it gives the goal new rows with new ids on this PC, so the page has to follow
 * the goal to its new address.
 */
export function useSharingFlows({ goal, sharing, onMoving, onInvite }: SharingFlowOptions) {
  const refreshGoals = useGoals((value) => value.refreshGoals)
  const { available, enabled, status: grove } = useGrove()
  const navigate = useNavigate()
  const confirm = useConfirm()
  const showToast = useToast()?.showToast
  const [busy, setBusy] = useState(false)
  const itemId = sharing.itemId ?? ''
  const { title } = goal

  const tellFailure = ({ error }: ServiceFailure) =>
    showToast?.(error.message || 'That did not work. Try again in a moment.', 'error')

  /** Answers nothing when the request was refused, which has then been told. */
  async function ask<T extends object>(request: () => Promise<ServiceResult<T>>, moves = true) {
    setBusy(true)
    if (moves) onMoving(true)
    const answer = await request()
    setBusy(false)
    if (answer.ok) return answer
    if (moves) onMoving(false)
    tellFailure(answer)
    return null
  }

  async function goTo(goalId: string | undefined, message: string | null, state?: object): Promise<void> {
    await refreshGoals()
    if (message) showToast?.(message, 'success')
    await navigate(goalId ? `/goals/${goalId}` : '/goals', { replace: true, state })
  }

  async function share(): Promise<void> {
    const sure = await confirm({
      title: `Share ${title}?`,
      body: "Milestones, steps, “Why we're doing this” and the logbook are visible to the people you invite. Only you see your notes, tasks and uploaded cover.",
      confirmLabel: 'Share',
      cancelLabel: 'Not now',
    })
    const answer = sure && (await ask(() => socialApi.shareGoal(goal.id)))
    if (answer) await goTo(answer.goalId, null, { invite: true })
  }

  async function leave(keepCopy: boolean): Promise<void> {
    const answer = await ask(() => socialApi.leave(itemId, keepCopy))
    if (!answer) return
    await (keepCopy
      ? goTo(answer.goalId, 'You left. A copy of this goal is yours now.')
      : goTo(undefined, 'You left. The goal is no longer on this PC.'))
  }

  async function askToLeave(): Promise<void> {
    const keepCopy = await confirm({
      title: `Leave ${title}?`,
      body: `The others keep working on it. You can keep a copy as your own goal, or take it off this PC. ${openAgain}`,
      confirmLabel: 'Leave and keep a copy',
      cancelLabel: 'Stay',
      alternative: { label: 'Leave and remove from this PC', loses: true, onSelect: () => void leave(false) },
    })
    if (keepCopy) await leave(true)
  }

  async function stopSharing(): Promise<void> {
    const sure = await confirm({
      title: `Stop sharing ${title}?`,
      body: `Everyone else is told and can keep a copy. You keep the goal as your own. ${openAgain}`,
      confirmLabel: 'Stop sharing',
      cancelLabel: 'Keep sharing',
    })
    const answer = sure && (await ask(() => socialApi.endShare(itemId, true)))
    if (answer) await goTo(answer.goalId, 'You stopped sharing. The goal is yours again.')
  }

  async function removeMember({ userId, name }: SharingRow): Promise<void> {
    const sure = await confirm({
      title: `Remove ${name}?`,
      body: `${name} loses this goal on their PC. The steps they ticked stay.`,
      tone: 'danger',
      confirmLabel: 'Remove',
      cancelLabel: 'Keep them',
    })
    const answer = sure && (await ask(() => socialApi.removeMember(itemId, userId), false))
    if (!answer) return
    showToast?.(`${name} was removed.`, 'success')
    await sharing.reload()
  }

  async function keepEndedGoal(): Promise<void> {
    const answer = await ask(() => socialApi.endedChoice(itemId, true))
    if (answer) await goTo(answer.goalId, 'A copy of this goal is yours now.')
  }

  async function dropEndedGoal(): Promise<void> {
    const sure = await confirm({
      title: 'Remove this goal from this PC?',
      body: 'The owner stopped sharing it. Its milestones, steps and logbook are removed from this PC.',
      tone: 'danger',
      confirmLabel: 'Remove',
      cancelLabel: 'Not yet',
      alternative: { label: 'Keep a copy instead', onSelect: () => void keepEndedGoal() },
    })
    const answer = sure && (await ask(() => socialApi.endedChoice(itemId, false)))
    if (answer) await goTo(undefined, 'Removed from this PC.')
  }

  const { shared, amOwner, ended, room, cap, stale, members } = sharing
  const panel: SharingPanelState | null =
    sharing.ready || shared
      ? {
          shared,
          ready: sharing.ready,
          paused: available && !enabled,
          amOwner,
          ended,
          room,
          cap,
          stale,
          busy,
          offline: grove.state === 'offline',
          rows: members
            .filter(({ status }) => status === 'active' || status === 'invited')
            .map((member) => ({ ...member, photo: avatarPhoto(member.avatar) })),
          onShare: () => void share(),
          onInvite,
          onLeave: () => void askToLeave(),
          onRemove: (row) => void removeMember(row),
          onStop: () => void stopSharing(),
        }
      : null

  return { panel, busy, keepEndedGoal, dropEndedGoal }
}
