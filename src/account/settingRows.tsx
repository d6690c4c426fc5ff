import type { AccountStatus } from '@bridge/status.ts'
import { hasBridge } from '@/platform/index.ts'
import { inGroup, type SettingEntry } from '@/settings/rows/settingEntry.ts'
import { AccountButtons } from './settings/AccountButtons.tsx'
import { DiaryPassphraseForm } from './settings/DiaryPassphraseForm.tsx'
import { SyncStatusRow } from './settings/SyncStatusRow.tsx'

const invitation =
  'Sign in or create an account to keep your devices in step. It is optional: Pellmora works fully without one, and everything stays on this PC unless you sync. Your diary only syncs if you set a passphrase for it.'
const noKeyring =
  'This system has no unlocked keyring to keep a sign-in safe, so you are signed out whenever Pellmora closes.'

/** `available` is false where nobody can have an account. */
export function accountRows(account: AccountStatus | undefined, available: boolean): SettingEntry[] {
  const isSignedIn = account?.signedIn === true
  const desc = isSignedIn
    ? 'When you sign out you choose whether this PC keeps its copy. Your cloud copy is never deleted.'
    : available || !hasBridge()
      ? invitation
      : 'This copy of Pellmora is not connected to a cloud, so there are no accounts. Everything works without one and stays on this PC.'
  const own: SettingEntry = {
    id: 'account',
    group: 'account',
    title: isSignedIn ? 'Your account' : 'Sync across devices',
    desc: account?.noKeyring ? `${desc} ${noKeyring}` : desc,
    keywords:
      'account sync sign in sign up create account login log in email password cloud devices sign out',
    control: <AccountButtons />,
    changed: false,
  }
  if (!isSignedIn) return [own]
  return inGroup('account', [
    own,
    {
      id: 'sync-status',
      title: 'Sync',
      desc: 'Tasks, goals, habits, notes, rewards and settings are copied to your account and kept in step on every device you sign in on.',
      keywords: 'sync now cloud status last synced pending changes offline retry',
      control: <SyncStatusRow />,
    },
    {
      id: 'diary-sync',
      title: 'Diary passphrase',
      desc: 'Your diary stays on this PC unless you set a passphrase. With one, entries are encrypted here before they reach the cloud, so only you can read them on your other devices.',
      keywords: 'diary passphrase encrypt encrypted sync cloud forget reset password',
      full: true,
      control: <DiaryPassphraseForm />,
    },
  ])
}
