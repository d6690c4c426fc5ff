/*
 * Turns the raw sync status into the kind and the words that the sync views show.
 * describeSyncStatus puts an open decision before the state, then words the state, with errorText
 * choosing the text for a failure. The smaller helpers word times, counts, the diary and
 * migrations for the popover. Nothing here keeps state, and the current time is a parameter that
 * defaults to the clock.
 */
import type { ServiceError, SyncStatus } from '@bridge/status.ts'
import { countLabel } from '@/dates/dates.ts'

export type SyncKind = 'decision' | 'synced' | 'syncing' | 'offline' | 'error' | 'idle'

export type SyncStatusInfo = {
  readonly kind: SyncKind
  /** For the tooltip. */
  readonly short: string
  /**
   * The longer wording. describeSyncStatus repeats the short one here except when offline.
   */
  readonly text: string
  /** The button tries again what has failed. */
  readonly retry: boolean
}

/** "3 hours ago", and a date for what lies a week back. Empty for something that is no time. */
export function timeAgo(time: string | null, now = Date.now()): string {
  const then = time ? new Date(time) : null
  // An unreadable string gives a Date whose time is NaN, and it ends up empty just like null.
  if (!then || Number.isNaN(then.getTime())) return ''
  // Each step rounds down: 90 minutes are 1 hour and 36 hours are 1 day. So 'yesterday' means 24
  // to under 48 hours ago, not the calendar day before. A time in the future gives a negative
  // number and reads 'just now'.
  const minutes = Math.floor((now - then.getTime()) / 60_000)
  if (minutes < 1) return 'just now'
  if (minutes < 60) return `${minutes} min ago`
  const hours = Math.floor(minutes / 60)
  if (hours < 24) return `${countLabel(hours, 'hour')} ago`
  const days = Math.floor(hours / 24)
  if (days === 1) return 'yesterday'
  return days < 7
    ? `${days} days ago`
    : then.toLocaleDateString(undefined, { month: 'short', day: 'numeric' })
}

export const waitingText = (pending: number): string =>
  pending > 0 ? countLabel(pending, 'change') : 'nothing'

/** The cloud answers that it cannot serve anyone for now. */
const isCloudResting = ({ code }: ServiceError): boolean => code === 'unreachable' || code === 'paused'

/**
 * Goes by the code alone; the error's own message never gets into the text.
 */
function errorText(error: ServiceError | null): string {
  if (error?.code === 'other')
    return "Sync hit a problem on this PC. Your data is safe here; we'll try again."
  if (error && isCloudResting(error))
    return "The cloud is resting. Your data is safe here; it will sync when it's back."
  if (error?.code === 'auth') return 'Your sign-in needs a refresh. Your data is safe on this PC.'
  // Also the answer when there is no error object, or when its code is none of those above, such
  // as 'offline'.
  return "Can't reach the cloud. Your data is safe on this PC."
}

/** What the person reads of the state of sync. */
export function describeSyncStatus(status: SyncStatus, now = Date.now()): SyncStatusInfo {
  const { state, pending, error, lastSyncedAt } = status
  const info = (kind: SyncKind, short: string, text = short): SyncStatusInfo => ({
    kind,
    short,
    text,
    retry: kind === 'error',
  })
  // Comes before the state, because a status can be 'synced' and still wait for an answer.
  if (status.needsDecision) return info('decision', 'Choose how to sync this PC')
  const changes = pending > 0 ? countLabel(pending, 'change') : ''
  switch (state) {
    case 'synced':
      // With no usable time timeAgo is empty, and 'just now' takes its place.
      return info('synced', `Saved to cloud · ${timeAgo(lastSyncedAt, now) || 'just now'}`)
    case 'syncing':
      return info('syncing', changes ? `Syncing ${changes}…` : 'Syncing…')
    case 'offline':
      return changes
        ? info(
            'offline',
            `Offline · ${changes} saved on this PC`,
            `Offline · ${changes} saved on this PC. They'll sync when you're back online.`,
          )
        : info(
            'offline',
            'Offline',
            "Offline · everything is saved on this PC. It will sync when you're back online.",
          )
    case 'error':
      return info('error', errorText(error))
    // Off ends up here. SyncIndicator shows no button for 'idle', so the empty text is not seen
    // there.
    default:
      return info('idle', '')
  }
}

/**
 * Gives an empty line for anything but 'on' and 'needsPassphrase', and the popover leaves that
 * out.
 */
export function diarySyncLine(diary: SyncStatus['diary'], hasPassphrase: boolean): string {
  if (diary !== 'needsPassphrase') return diary === 'on' ? 'Diary syncs encrypted' : ''
  return `Diary sync is off. ${hasPassphrase ? 'Enter your' : 'Set a'} diary passphrase to turn it on.`
}

/** Empty while the cloud knows everything that this PC would send. */
export const migrationLine = ({ missingMigrations }: SyncStatus): string =>
  missingMigrations.length > 0
    ? `Your cloud still needs ${missingMigrations.join(', ')}. Until it has run, a part of your data stays on this PC; everything else syncs.`
    : ''
