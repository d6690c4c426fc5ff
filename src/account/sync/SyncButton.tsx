import { Button, type ButtonProps } from '@/ui/controls/Button.tsx'
import { RefreshCw } from '@/ui/icons/icons.tsx'
import { useAccount } from '../accountStore.tsx'
import styles from './SyncButton.module.css'
import type { SyncStatusInfo } from './syncWords.ts'

/** Syncs now, or tries again what has failed. */
export function SyncButton({ info, ...props }: ButtonProps & { readonly info: SyncStatusInfo }) {
  const { syncBusy, syncNow } = useAccount()
  return (
    <Button
      {...props}
      icon={<RefreshCw size={15} className={syncBusy ? styles.turning : undefined} />}
      disabled={syncBusy || info.kind === 'syncing'}
      onClick={() => void syncNow()}
    >
      {info.retry ? 'Retry' : 'Sync now'}
    </Button>
  )
}
