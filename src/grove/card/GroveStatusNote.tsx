import type { GroveStatus } from '@bridge/status.ts'
import { TimeAgo } from '@/friends/TimeAgo.tsx'
import { OfflineLine } from '@/friends/OfflineLine.tsx'
import styles from './card.module.css'

/** Why the grove may not be up to date; nothing while it is. */
export function GroveStatusNote({
  status: { state, lastRefreshedAt, error },
}: {
  readonly status: Pick<GroveStatus, 'state' | 'lastRefreshedAt' | 'error'>
}) {
  if (state === 'offline')
    return (
      <OfflineLine>
        You&apos;re offline. Your grove will refresh when you&apos;re back. Everything else works as usual.
        {lastRefreshedAt && (
          <>
            {' '}
            Last updated <TimeAgo time={lastRefreshedAt} />.
          </>
        )}
      </OfflineLine>
    )
  if (state !== 'error' || !error) return null
  return (
    <p role="status" className={styles.trouble}>
      {error.message}
    </p>
  )
}
