import { hasBridge } from '@/platform/index.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { useAccount } from '../accountStore.tsx'
import styles from './accountSettings.module.css'

/** Who is signed in, or the way in. */
export function AccountButtons() {
  const { available, status, openAccount, signOut } = useAccount()
  const { run, isBusy } = useInFlight()
  if (!available) return hasBridge() ? null : <span>Available in the desktop app</span>
  if (status.signedIn)
    return (
      <>
        <span className={`truncate ${styles.email}`} title={status.email ?? undefined}>
          {status.email}
        </span>
        <Button disabled={isBusy()} onClick={() => void run(signOut)}>
          Sign out
        </Button>
      </>
    )
  return (
    <>
      <Button onClick={() => openAccount('signup')}>Create account</Button>
      <Button variant="primary" onClick={() => openAccount('signin')}>
        Sign in
      </Button>
    </>
  )
}
