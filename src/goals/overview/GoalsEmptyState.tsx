import { Button } from '@/ui/controls/Button.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Plus } from '@/ui/icons/icons.tsx'
import type { GoalStatus } from '../goal.ts'
import { PlanWithAi } from '../wizard/PlanWithAi.tsx'

type GoalsEmptyStateProps = {
  readonly tab: GoalStatus
  /** Whether there is a goal at all, on whatever tab. */
  readonly hasAny: boolean
  readonly onNew: () => void
}

export function GoalsEmptyState({ tab, hasAny, onNew }: GoalsEmptyStateProps) {
  if (tab === 'someday')
    return (
      <EmptyState
        icon={<EmojiIcon e="🌙" size={24} />}
        title="Nothing parked"
        text={'Goals you want "one day" can wait here, out of the way, without being forgotten.'}
      />
    )
  if (tab === 'achieved')
    return (
      <EmptyState
        icon={<EmojiIcon e="🏆" size={24} />}
        title="Your trophy shelf"
        text="Every goal you finish lands here, with the date you did it."
      />
    )
  return (
    <EmptyState
      icon={<EmojiIcon e="🎯" size={24} />}
      title={hasAny ? 'No active goals' : 'What do you want to finish this year?'}
      text="Pick one thing that matters. Pellmora will help you break it down and keep moving."
      action={
        <div style={{ display: 'flex', gap: 'var(--space-2)' }}>
          <Button variant="primary" icon={Plus} onClick={onNew}>
            New goal
          </Button>
          <PlanWithAi />
        </div>
      }
    />
  )
}
