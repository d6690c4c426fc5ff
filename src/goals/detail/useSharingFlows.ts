import { useState } from 'react'
import type { ServiceResult } from '@bridge/status.ts'
import { useGrove } from '@/friends/groveStore.tsx'
import { socialApi } from '@/platform/index.ts'
import { useConfirm } from '@/ui/dialogs/confirm.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import type { Goal } from '../goal.ts'
import { avatarPhoto } from '../people/goalPeople.ts'
import type { GoalSharing } from '../people/useGoalPeople.ts'
import type { SharingPanelState, SharingRow } from '../side/PeopleSection.tsx'

/** Said wherever somebody decides about a copy. */
export const openAgain = 'What others have finished is open again in your copy.'

type SharingFlowOptions = {
  readonly goal: Pick<Goal, 'id' | 'title'>
  readonly sharing: GoalSharing
  readonly onInvite: () => void
}

/** Sharing a goal and ending it. Most of it gives the goal new ids or takes it away, which its page follows. */
export function useSharingFlows({ goal, sharing, onInvite }: SharingFlowOptions) {
  const { available, enabled, status: grove } = useGrove()
  const confirm = useConfirm()
  const showToast = useToast()?.showToast
  const [busy, setBusy] = useState(false)
  const itemId = sharing.itemId ?? ''
  const { title } = goal

  /** Answers whether it was done. When it was refused, that has been told. */
  async function ask(request: () => Promise<ServiceResult>, message?: string): Promise<boolean> {
    setBusy(true)
    const answer = await request()
    setBusy(false)
    if (!answer.ok) showToast?.(answer.error.message || 'That did not work. Try again in a moment.', 'error')
    else if (message) showToast?.(message, 'success')
    return answer.ok
  }

  async function share(): Promise<void> {
    const sure = await confirm({
      title: `Share ${title}?`,
      body: "Milestones, steps, “Why we're doing this” and the logbook are visible to the people you invite. Only you see your notes, tasks and uploaded cover.",
      confirmLabel: 'Share',
      cancelLabel: 'Not now',
    })
    if (sure && (await ask(() => socialApi.shareGoal(goal.id)))) onInvite()
  }

  const leave = (keepCopy: boolean) =>
    ask(
      () => socialApi.leave(itemId, keepCopy),
      keepCopy
        ? 'You left. A copy of this goal is yours now.'
        : 'You left. The goal is no longer on this PC.',
    )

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
    if (sure)
      await ask(() => socialApi.endShare(itemId, true), 'You stopped sharing. The goal is yours again.')
  }

  async function removeMember({ userId, name }: SharingRow): Promise<void> {
    const sure = await confirm({
      title: `Remove ${name}?`,
      body: `${name} loses this goal on their PC. The steps they ticked stay.`,
      tone: 'danger',
      confirmLabel: 'Remove',
      cancelLabel: 'Keep them',
    })
    if (sure && (await ask(() => socialApi.removeMember(itemId, userId), `${name} was removed.`)))
      await sharing.reload()
  }

  const keepEndedGoal = () =>
    ask(() => socialApi.endedChoice(itemId, true), 'A copy of this goal is yours now.')

  async function dropEndedGoal(): Promise<void> {
    const sure = await confirm({
      title: 'Remove this goal from this PC?',
      body: 'The owner stopped sharing it. Its milestones, steps and logbook are removed from this PC.',
      tone: 'danger',
      confirmLabel: 'Remove',
      cancelLabel: 'Not yet',
      alternative: { label: 'Keep a copy instead', onSelect: () => void keepEndedGoal() },
    })
    if (sure) await ask(() => socialApi.endedChoice(itemId, false), 'Removed from this PC.')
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
