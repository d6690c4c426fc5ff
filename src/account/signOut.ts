import type { AccountStatus, SyncStatus } from '@bridge/status.ts'
import { authApi, socialApi, syncApi } from '@/platform/index.ts'
import type { Confirm, ConfirmOptions } from '@/ui/dialogs/confirm.tsx'
import type { ShowToast } from '@/ui/toasts/toasts.tsx'
import type { SignOutAnswer } from './accountStore.tsx'
import { hasPassphrase } from './sync/diaryPassphrase.ts'
import { choose, loseOldCopies, removeWithQuestions } from './removal.ts'

const KEPT = 'Signed out. Your data is still on this PC.'
const REMOVED = "Signed out. This PC's copy was removed."
const REMOVED_SAFELY = "Signed out. This PC's copy was removed; your cloud copy is safe."

const cloudIsSafe =
  'Your data in the cloud stays safe either way. Choose what happens to the copy on this PC.'
const keepOrRemove = (hasGrove: boolean): ConfirmOptions => ({
  title: 'Sign out of Pellmora?',
  body: hasGrove
    ? `${cloudIsSafe} Shared goals leave this PC and return with your next sign-in.`
    : cloudIsSafe,
  confirmLabel: 'Keep data on this PC',
})
const comesBack =
  'Your tasks, goals, habits, notes and diary are removed from this PC. They stay in your cloud account and come back when you sign in again.'
const reallyRemove = (hasGrove: boolean): ConfirmOptions => ({
  title: 'Remove your data from this PC?',
  body: hasGrove
    ? `${comesBack} Your own pictures and links on shared goals, and goals whose sharing has ended, are in no cloud and do not.`
    : comesBack,
  tone: 'danger',
  confirmLabel: 'Remove and sign out',
})
const loseChanges: ConfirmOptions = {
  title: "Some changes haven't reached the cloud",
  body: "Some changes haven't reached the cloud yet. Sign out anyway and lose them on this PC?",
  tone: 'danger',
  confirmLabel: 'Sign out anyway',
  cancelLabel: 'Stay signed in',
}
const loseDiary = (isPassphraseSet: boolean): ConfirmOptions => ({
  title: "Your diary isn't in the cloud yet",
  body: "Your diary isn't in the cloud yet (no diary passphrase). Removing it from this PC would lose it.",
  tone: 'danger',
  confirmLabel: isPassphraseSet ? 'Enter the passphrase first' : 'Set a passphrase first',
})
const riskDiary: ConfirmOptions = {
  title: 'Your diary may not be in the cloud',
  body: "Pellmora could not make sure that the cloud holds all of your diary. What it doesn't hold would be lost.",
  tone: 'danger',
  confirmLabel: 'Remove anyway',
  cancelLabel: 'Stay signed in',
}
const loseShared = (count: number): ConfirmOptions => ({
  title: 'Some shared changes are not sent yet',
  body: `${count} shared ${count === 1 ? 'change is' : 'changes are'} not sent yet. Shared goals are removed from this PC when you sign out, so they would be lost. Stay signed in and they go up when you are online.`,
  tone: 'danger',
  confirmLabel: 'Sign out anyway',
  cancelLabel: 'Stay signed in',
})

type SignOutNeeds = {
  readonly syncIsOn: boolean
  readonly confirm: Confirm
  readonly showToast: ShowToast | undefined
  readonly openPassphrase: () => void
  /** What the main process says of the account and of sync afterwards. */
  readonly take: (told: { readonly account?: AccountStatus; readonly sync?: SyncStatus }) => void
}

const cancelled: SignOutAnswer = { ok: false, cancelled: true }

/** The whole way out: nothing is lost before the person has said so. */
export async function signOutWithQuestions(needs: SignOutNeeds): Promise<SignOutAnswer> {
  const { confirm, showToast, take } = needs
  if (!needs.syncIsOn) {
    const answer = await authApi.signOut()
    if (!answer.ok) return answer
    take({ account: answer.status })
    showToast?.(KEPT)
    return answer
  }

  const grove = await socialApi.status()
  const choice = await choose(confirm, keepOrRemove(Boolean(grove.me)), 'Remove from this PC')
  if (choice === 'cancel') return cancelled
  const wipe = choice === 'alternative'
  if (wipe && !(await confirm(reallyRemove(Boolean(grove.me))))) return cancelled
  // On a PC that keeps its data they wait for the next sign-in.
  const unsent = Number(grove.pendingShared) || 0
  if (wipe && unsent > 0 && !(await confirm(loseShared(unsent)))) return cancelled

  const left = await removeWithQuestions(
    (givenUp) => syncApi.signOut({ wipe, force: givenUp.length > 0 && givenUp }),
    (answer) => (answer.ok ? undefined : answer.error.code),
    {
      diaryNotSynced: async () => {
        const way = await choose(confirm, loseDiary(hasPassphrase.get()), 'Remove anyway')
        if (way === 'confirm') needs.openPassphrase()
        return way === 'alternative'
      },
      diaryUnchecked: () => confirm(riskDiary),
      unsynced: () => confirm(loseChanges),
      oldCopies: () => confirm(loseOldCopies),
    },
  )
  if (!left) return cancelled

  const { answer, givenUp } = left
  if (answer.ok) {
    take({ account: answer.auth, sync: answer.status })
    showToast?.(!wipe ? KEPT : givenUp.length > 0 ? REMOVED : REMOVED_SAFELY)
  } else showToast?.(answer.error.message || 'Could not sign out. Try again.', 'error')
  return answer
}
