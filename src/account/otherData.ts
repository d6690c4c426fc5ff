import type { SyncStatus } from '@bridge/status.ts'
import { syncApi } from '@/platform/index.ts'
import type { Confirm, ConfirmOptions } from '@/ui/dialogs/confirm.tsx'
import { choose, loseOldCopies, removeWithQuestions } from './removal.ts'

const otherData = (account: string): ConfirmOptions => ({
  title: 'This PC already has other data',
  body: `This PC holds data from a different account. Keep it and add it to ${account}, or remove it first and start from what is in the cloud?`,
  confirmLabel: 'Keep both and sync',
  cancelLabel: 'Decide later',
  comesByItself: true,
})
const reallyRemove: ConfirmOptions = {
  title: "Remove this PC's data?",
  body: "The tasks, goals, habits, notes and diary here are removed from this PC. Only what the other account's cloud still holds comes back when you sign in to it again.",
  tone: 'danger',
  confirmLabel: 'Remove and sync',
}
const loseDiary: ConfirmOptions = {
  title: "This diary isn't in the cloud",
  body: "The diary on this PC has not reached the other account's cloud, or not all of it. Removing it from this PC would lose it.",
  tone: 'danger',
  confirmLabel: 'Remove anyway',
}
const loseChanges: ConfirmOptions = {
  title: "Some changes haven't reached the cloud",
  body: "Some changes on this PC haven't reached the other account's cloud. Remove them anyway and lose them?",
  tone: 'danger',
  confirmLabel: 'Remove anyway',
}

/** What becomes of the data of the account before. Null when the person leaves it for later. */
export async function decideWithQuestions(confirm: Confirm, account: string): Promise<SyncStatus | null> {
  const choice = await choose(confirm, otherData(account), "Remove this PC's data first")
  if (choice === 'confirm') return syncApi.decide('merge')
  if (choice === 'cancel' || !(await confirm(reallyRemove))) return null
  const removed = await removeWithQuestions(
    (force) => syncApi.decide('wipeLocal', force),
    ({ refused }) => refused,
    {
      diaryNotSynced: () => confirm(loseDiary),
      unsynced: () => confirm(loseChanges),
      oldCopies: () => confirm(loseOldCopies),
    },
  )
  return removed && removed.answer
}
