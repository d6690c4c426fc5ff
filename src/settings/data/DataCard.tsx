import { useEffect, useState } from 'react'
import type { SafetyCopy, StorageInfo } from '@bridge/appBridge.ts'
import type { SyncStatus } from '@bridge/status.ts'
import { getStorageInfo, hasBridge, syncApi } from '@/platform/index.ts'
import { countLabel } from '@/dates/dates.ts'
import { createBackup, restoreBackup } from '@/store/backup.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { useConfirm } from '@/ui/dialogs/confirm.tsx'
import { Download, ShieldCheck, Upload } from '@/ui/icons/icons.tsx'
import styles from './DataCard.module.css'
import { DataPlace } from './DataPlace.tsx'
import { copyTime, SafetyCopies } from './SafetyCopies.tsx'
import type { Notify } from '../rows/settingEntry.ts'
import { sizeText } from './sizeText.ts'

const privacy =
  'No account is needed and nothing leaves this PC unless you turn on sync. Diary entries can be encrypted with a PIN.'

const restoreText =
  'Restoring replaces what is in the app now with the contents of the backup file. A safety copy of your current data is saved first, next to the database.'

/** Restored rows count as the newest changes, also for an account that is signed out and has left its data here. */
function cloudWarning({ email, lastSyncedAt }: SyncStatus): string | null {
  const goesBack =
    'your cloud copy and all your other devices go back to the backup too, and lose what was added since.'
  if (email) return `You are signed in: ${goesBack}`
  return lastSyncedAt && `When you sign in again, ${goesBack}`
}

/** Milliseconds in which the notice can be read before the page starts again; a warning takes longer. */
const reloadDelay = { plain: 900, warning: 3500 } as const

export function DataCard({ isSignedIn, notify }: { readonly isSignedIn?: boolean; readonly notify: Notify }) {
  const [storage, setStorage] = useState<StorageInfo | null>(null)
  const [busy, setBusy] = useState<'backup' | 'restore' | null>(null)
  const confirm = useConfirm()
  const isDesktop = hasBridge()

  useEffect(() => {
    void getStorageInfo().then(setStorage, () => {})
  }, [])

  const whileBusy = async (what: 'backup' | 'restore', work: () => Promise<void>, failure: string) => {
    if (busy) return
    setBusy(what)
    try {
      await work()
    } catch (error) {
      console.error(failure, error)
      notify(failure, 'error')
    } finally {
      setBusy(null)
    }
  }

  const backUp = () =>
    whileBusy(
      'backup',
      async () => {
        const answer = await createBackup()
        if ('unsupported' in answer) notify('Backups work in the desktop app.', 'info')
        else if (!answer.saved) {
          if (answer.error !== undefined)
            notify(`The backup could not be saved. ${answer.error}`.trim(), 'error')
        } else if (answer.missing.length > 0)
          notify(
            `This backup is incomplete. It could not read: ${answer.missing.join(', ')}. Saved (${countLabel(answer.rows, 'item')}): ${answer.filePath}`,
            'error',
            { duration: 12_000 },
          )
        else notify(`Backup saved (${countLabel(answer.rows, 'item')}): ${answer.filePath}`, 'success')
      },
      'The backup could not be saved.',
    )

  const restore = async (copy?: SafetyCopy) => {
    const toCloud = cloudWarning(await syncApi.status())
    const isSure = await confirm({
      title: copy ? 'Go back to before the restore?' : 'Restore from a backup?',
      body: (
        <div className="column">
          <p>
            {copy
              ? `Everything becomes as it was on ${copyTime(copy)}. A copy of your current data is saved first.`
              : restoreText}
          </p>
          {toCloud && <p>{toCloud}</p>}
        </div>
      ),
      tone: toCloud ? 'danger' : 'neutral',
      confirmLabel: copy ? 'Go back' : 'Choose a backup file',
      cancelLabel: 'Cancel',
      alternative: { label: 'Make a backup first', onSelect: backUp },
    })
    if (!isSure) return
    await whileBusy(
      'restore',
      async () => {
        const answer = await restoreBackup(copy?.file)
        if ('unsupported' in answer) notify('Restore works in the desktop app.', 'info')
        else if (answer.restored) {
          const delay = answer.safetyCopy ? reloadDelay.plain : reloadDelay.warning
          const items = countLabel(answer.rows, 'item')
          notify(
            answer.safetyCopy
              ? `Restored ${items}. Reloading…`
              : `Restored ${items}, but the safety copy could not be saved. Reloading…`,
            answer.safetyCopy ? 'success' : 'error',
            { duration: delay },
          )
          setTimeout(() => location.reload(), delay)
        } else if (answer.error) notify(answer.error, 'error')
      },
      'The backup could not be restored.',
    )
  }

  return (
    <div className={styles.card}>
      <ShieldCheck size={20} className={styles.icon} />
      <div className={`column grow ${styles.words}`}>
        <p className={`name ${styles.heading}`}>
          Your data {isSignedIn ? 'lives' : 'stays'} on this computer
        </p>
        <p>
          {isDesktop
            ? `${storage ? `${sizeText(storage.bytes)} used. ` : ''}${privacy}`
            : 'You are running in a browser; data is stored in this browser only.'}
        </p>
        <DataPlace path={storage?.folder} />
        <div className={`wrap ${styles.actions}`}>
          <Button
            variant="primary"
            icon={Download}
            busy={busy === 'backup'}
            aria-disabled={busy !== null}
            onClick={() => void backUp()}
          >
            Back up to a file
          </Button>
          <Button
            icon={Upload}
            busy={busy === 'restore'}
            aria-disabled={busy !== null}
            onClick={() => void restore()}
          >
            Restore from a file
          </Button>
        </div>
        <p className={`caption ${styles.hint}`}>
          A backup includes tasks, goals, habits, notes, diary (encrypted entries stay encrypted), calendar,
          settings and your profile.
        </p>
        <SafetyCopies
          copies={storage?.copies ?? []}
          isBusy={busy !== null}
          onGoBack={(copy) => void restore(copy)}
        />
      </div>
    </div>
  )
}
