import { useOpenTask } from '@/focus/useOpenTask.ts'
import { useStepsDoneElsewhere } from '@/goals/detail/useLinkedTasks.ts'
import { GroveSnapshotPublisher } from '@/grove/GroveSnapshotPublisher.tsx'
import { useCardFollowsProfile } from '@/grove/useCardFollowsProfile.ts'
import { BreakReminder } from '@/wellness/reminders/BreakReminder.tsx'
import { useFocusMusic } from './layout/useFocusMusic.ts'
import { PageTimer } from './windows/PageTimer.tsx'

/** What goes on beside every screen, and shows nothing while the first one is being drawn. */
export function Companions() {
  useFocusMusic()
  useOpenTask()
  useCardFollowsProfile()
  useStepsDoneElsewhere()
  return (
    <>
      <PageTimer />
      <BreakReminder />
      <GroveSnapshotPublisher />
    </>
  )
}
