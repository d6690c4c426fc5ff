import { Button, type ButtonProps } from '@/ui/controls/Button.tsx'
import { RefreshCw } from '@/ui/icons/icons.tsx'
import { useAccount } from '../accountStore.tsx'
import styles from './SyncButton.module.css'
import type { SyncStatusInfo } from './syncWords.ts'

type SyncButtonProps = ButtonProps & {
  readonly info: SyncStatusInfo
  /** Before the question about another account's data comes up. */
  readonly onAsk?: () => void
}

/** The one thing to do: sync now, try again what has failed, or answer the question that keeps sync waiting. */
export function SyncButton({ info, onAsk, ...props }: SyncButtonProps) {
  const { syncStatus, syncBusy, syncNow, askDecision } = useAccount()
  if (info.kind === 'decision') {
    const ask = () => {
      onAsk?.()
      askDecision(syncStatus.email)
    }
    return (
      <Button {...props} onClick={ask}>
        Choose how to sync
      </Button>
    )
  }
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
