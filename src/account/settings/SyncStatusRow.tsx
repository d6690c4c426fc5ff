import { useAccount } from '../accountStore.tsx'
import { SyncButton } from '../sync/SyncButton.tsx'
import { describeSyncStatus, timeAgo, waitingText } from '../sync/syncWords.ts'
import styles from './accountSettings.module.css'

export function SyncStatusRow() {
  const { syncStatus } = useAccount()
  const info = describeSyncStatus(syncStatus)
  return (
    <>
      <div className={styles.status}>
        <p role="status">{info.kind === 'idle' ? 'Waiting for the first sync' : info.text}</p>
        <p className={`hint ${styles.hint}`}>
          <span>Last synced: {timeAgo(syncStatus.lastSyncedAt) || 'not yet'}</span> ·{' '}
          <span>Waiting: {waitingText(syncStatus.pending)}</span>
        </p>
      </div>
      <SyncButton info={info} />
    </>
  )
}
