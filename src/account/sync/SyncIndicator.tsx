/*
 * Shows the sync state as a header button with a spoken live region, and opens a popover from it.
 * The account's status becomes one SyncStatusInfo, which a missing diary passphrase may replace.
 * That info passes through useCalm, which holds back short cycles, before it reaches the button
 * and the news. The popover gets it undelayed, and while it is open the button follows suit.
 */
import { useEffect, useRef, useState } from 'react'
import { IconButton } from '@/ui/controls/Button.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { useAccount } from '../accountStore.tsx'
import { useMissingPassphrase } from './diaryPassphrase.ts'
import { SyncGlyph } from './SyncGlyph.tsx'
import { SyncPopover } from './SyncPopover.tsx'
import { describeSyncStatus, type SyncKind, type SyncStatusInfo } from './syncWords.ts'

const BRIEF_MS = 1500
/**
 * After any other kind, such as 'decision', syncing shows without the wait.
 */
const resting: readonly SyncKind[] = ['synced', 'offline', 'error']

const signedOut = (email: string): SyncStatusInfo => ({
  kind: 'error',
  short: 'You are signed out',
  text: `${email} is no longer signed in on this PC. Everything stays here, and nothing syncs until you sign in again.`,
  retry: false,
})

const withoutDiary: SyncStatusInfo = {
  kind: 'error',
  short: 'Your diary needs its passphrase',
  text: 'Everything but your diary is in the cloud.',
  retry: false,
}

/** In the header, while an account is signed in: whether this PC's data is in the cloud. */
export function SyncIndicator() {
  const { available, status, endedFor, syncStatus, askDecision } = useAccount()
  const now = useNow().getTime()
  // A session that has ended takes precedence over whatever the sync status says.
  const info = endedFor ? signedOut(endedFor) : describeSyncStatus(syncStatus, now)
  const isShown = available && (status.signedIn || endedFor !== null) && info.kind !== 'idle'
  return isShown ? <Indicator info={info} onDecide={() => askDecision(syncStatus.email)} /> : null
}

function Indicator({
  info: told,
  onDecide,
}: {
  readonly info: SyncStatusInfo
  readonly onDecide: () => void
}) {
  // Only 'synced' gives way to the diary notice, so an error or a running cycle is still told. A
  // passphrase that has yet to be set changes nothing here.
  const info = useMissingPassphrase() === 'enter' && told.kind === 'synced' ? withoutDiary : told
  const [isOpen, setIsOpen] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  const calm = useCalm(info)
  const shown = isOpen ? info : calm
  return (
    <>
      <IconButton
        ref={button}
        label={`Cloud sync: ${shown.short}`}
        icon={<SyncGlyph kind={shown.kind} />}
        tooltip={!isOpen}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => (info.kind === 'decision' ? onDecide() : setIsOpen(!isOpen))}
      />
      <span className="visually-hidden" aria-live="polite">
        {useNews(shown)}
      </span>
      {isOpen && <SyncPopover anchor={button} info={info} onClose={() => setIsOpen(false)} />}
    </>
  )
}

/** Most cycles end at once, and one runs every minute: only a long one is worth a new picture and a word. */
function useCalm(info: SyncStatusInfo): SyncStatusInfo {
  const isSyncing = info.kind === 'syncing'
  const [isLong, setIsLong] = useState(false)
  const [before, setBefore] = useState(info)
  // Set during render, so React renders again at once with the new value. The text decides, as
  // describeSyncStatus builds a new object on each call.
  if (!isSyncing && before.text !== info.text) setBefore(info)
  useEffect(() => {
    if (!isSyncing) return
    const timer = setTimeout(() => setIsLong(true), BRIEF_MS)
    // Runs when syncing ends, so the next cycle starts its own 1500 ms wait.
    return () => {
      clearTimeout(timer)
      setIsLong(false)
    }
  }, [isSyncing])
  return isSyncing && !isLong && resting.includes(before.kind) ? before : info
}

/** What a screen reader hears when the state changes; the usual one needs no word as the button appears. */
function useNews({ kind, text }: SyncStatusInfo): string {
  const [news, setNews] = useState('')
  const before = useRef<string>('synced')
  useEffect(() => {
    // Only a change of kind speaks. A new text of the same kind, such as another count of changes,
    // stays silent.
    if (before.current === kind) return
    before.current = kind
    setNews(kind === 'synced' ? 'Saved to cloud' : text)
  }, [kind, text])
  return news
}
