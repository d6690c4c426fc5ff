import { onAppHidden, onAuthChanged } from '@/platform/index.ts'
import { onSignOfLife } from '@/ui/page/onSignOfLife.ts'
import { isVaultUnlocked } from '../vaultCrypto.ts'

const checkMs = 10_000

type Watched = {
  /** Without a sign of life. */
  readonly quietMinutes: () => number
  readonly lockDiary: () => Promise<void>
}

/** Locks an open diary after quiet minutes, out of sight and when its user signs out, whatever page is shown. */
export function watchLock({ quietMinutes, lockDiary }: Watched): void {
  let active = Date.now()
  const lock = () => isVaultUnlocked() && void lockDiary()
  const look = () => Date.now() - active > quietMinutes() * 60_000 && lock()
  const stay = () => {
    // The mouse that wakes a PC may come before its timers: the hours that it slept count first.
    look()
    active = Date.now()
  }
  setInterval(look, checkMs)
  onSignOfLife(stay)
  document.addEventListener('visibilitychange', () => document.hidden && lock())
  onAppHidden(lock)
  onAuthChanged(({ signedIn }) => signedIn || lock())
}
