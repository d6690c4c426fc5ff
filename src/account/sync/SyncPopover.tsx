/*
 * Shows the sync state in a popover with the actions that fit it. An ended session offers only
 * signing in again or staying signed out; otherwise the facts, the notes on diary and migrations,
 * and the sync button appear. The headline comes from the info handed in, while times, counts and
 * the account are read from the account store. Actions that lead elsewhere close the popover
 * first; a plain sync leaves it open.
 */
import type { RefObject } from 'react'
import { useMetaValue } from '@/store/metaValue.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Settings } from '@/ui/icons/icons.tsx'
import type { PlaceRule } from '@/ui/menus/placement.ts'
import { Popover } from '@/ui/menus/Popover.tsx'
import { useAccount } from '../accountStore.tsx'
import { hasPassphrase } from './diaryPassphrase.ts'
import { SyncButton } from './SyncButton.tsx'
import { SyncGlyph } from './SyncGlyph.tsx'
import styles from './SyncPopover.module.css'
import { diarySyncLine, migrationLine, timeAgo, waitingText, type SyncStatusInfo } from './syncWords.ts'

const rule: PlaceRule = { sides: ['bottom', 'top'], align: 'end', gap: 10, margin: 8, otherwise: 'bottom' }

type SyncPopoverProps = {
  readonly anchor: RefObject<HTMLButtonElement | null>
  /**
   * Comes without the delay that the header button applies to short cycles.
   */
  readonly info: SyncStatusInfo
  readonly onClose: () => void
}

/** The facts about sync and what can be done about them. */
export function SyncPopover({ anchor, info, onClose }: SyncPopoverProps) {
  const { syncStatus, endedFor, openAccount, staySignedOut, goToSyncSettings } = useAccount()
  const { lastSyncedAt, pending, email, diary } = syncStatus
  // Either line may be empty, and the filter drops those. The text serves as the React key further
  // down, which works because the two lines never read alike.
  const lines = [diarySyncLine(diary, useMetaValue(hasPassphrase)), migrationLine(syncStatus)].filter(Boolean)
  // Builds a click handler that calls onClose before the action, so the popover is already told to
  // close when the action starts.
  const closeAnd = (run: () => void) => () => {
    onClose()
    run()
  }

  return (
    <Popover
      role="dialog"
      aria-label="Cloud sync"
      anchor={anchor}
      rule={rule}
      firstFocus={(box) => box.querySelector('button')}
      className={styles.popover}
      onClose={onClose}
    >
      <div className={styles.head} data-kind={info.kind}>
        <SyncGlyph kind={info.kind} />
        <p className="name">{info.text}</p>
      </div>
      {endedFor ? (
        <div className={`wrap ${styles.actions}`}>
          <Button variant="primary" size="sm" onClick={closeAnd(() => openAccount('signin'))}>
            Sign in again
          </Button>
          <Button size="sm" variant="quiet" onClick={closeAnd(staySignedOut)}>
            Stay signed out
          </Button>
        </div>
      ) : (
        <>
          <dl className={styles.facts}>
            <dt>Last synced</dt>
            <dd className="truncate">{timeAgo(lastSyncedAt) || 'Not yet'}</dd>
            <dt>Waiting to sync</dt>
            <dd className="truncate">{pending > 0 ? waitingText(pending) : 'Nothing'}</dd>
            {email && (
              <>
                <dt>Account</dt>
                <dd className="truncate" title={email}>
                  {email}
                </dd>
              </>
            )}
          </dl>
          {lines.map((line) => (
            <p key={line} className={`hint ${styles.note}`}>
              {line}
            </p>
          ))}
          <div className={`wrap ${styles.actions}`}>
            <SyncButton info={info} variant="primary" size="sm" onAsk={onClose} />
            <Button
              size="sm"
              variant="quiet"
              icon={Settings}
              onClick={closeAnd(() => goToSyncSettings('account'))}
            >
              Account & sync settings
            </Button>
          </div>
        </>
      )}
    </Popover>
  )
}
