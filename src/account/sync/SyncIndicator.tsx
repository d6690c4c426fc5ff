import { useEffect, useRef, useState } from 'react'
import { IconButton } from '@/ui/controls/Button.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { useAccount } from '../accountStore.tsx'
import { SyncGlyph } from './SyncGlyph.tsx'
import { SyncPopover } from './SyncPopover.tsx'
import { describeSyncStatus, type SyncStatusInfo } from './syncWords.ts'

const signedOut = (email: string): SyncStatusInfo => ({
  kind: 'error',
  short: 'You are signed out',
  text: `${email} is no longer signed in on this PC. Everything stays here, and nothing syncs until you sign in again.`,
  retry: false,
})

/** In the header, while an account is signed in: whether this PC's data is in the cloud. */
export function SyncIndicator() {
  const { available, status, endedFor, syncStatus, askDecision } = useAccount()
  const now = useNow().getTime()
  const info = endedFor ? signedOut(endedFor) : describeSyncStatus(syncStatus, now)
  const isShown = available && (status.signedIn || endedFor !== null) && info.kind !== 'idle'
  return isShown ? <Indicator info={info} onDecide={() => askDecision(syncStatus.email)} /> : null
}

function Indicator({ info, onDecide }: { readonly info: SyncStatusInfo; readonly onDecide: () => void }) {
  const [isOpen, setIsOpen] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  return (
    <>
      <IconButton
        ref={button}
        label={`Cloud sync: ${info.short}`}
        icon={<SyncGlyph kind={info.kind} />}
        tooltip={!isOpen}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => (info.kind === 'decision' ? onDecide() : setIsOpen(!isOpen))}
      />
      <span className="visually-hidden" aria-live="polite">
        {useNews(info)}
      </span>
      {isOpen && <SyncPopover anchor={button} info={info} onClose={() => setIsOpen(false)} />}
    </>
  )
}

/** What a screen reader hears when the state changes; the usual one needs no word as the button appears. */
function useNews({ kind, text }: SyncStatusInfo): string {
  const [news, setNews] = useState('')
  const before = useRef<string>('synced')
  useEffect(() => {
    if (before.current === kind) return
    before.current = kind
    setNews(kind === 'synced' ? 'Saved to cloud' : text)
  }, [kind, text])
  return news
}
