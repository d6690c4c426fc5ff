import { useAccount } from '@/account/accountStore.tsx'
import { useGrove } from '@/friends/groveStore.tsx'
import type { Profile } from '@/settings/profile.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import styles from './ProfileGroveBlock.module.css'

/** My card in Grove, or the way to one. */
export function ProfileGroveBlock(_props: { readonly profile: Profile }) {
  const { openAccount } = useAccount()
  const { signedIn } = useGrove()
  if (signedIn) return null
  return (
    <Card className={styles.invitation}>
      <p>
        Grove is for growing alongside a few friends. It needs a free account so we can connect you.
        Everything else in Pellmora works without one.
      </p>
      <div className={styles.buttons}>
        <Button variant="primary" onClick={() => openAccount('signup')}>
          Create account
        </Button>
        <Button onClick={() => openAccount('signin')}>Sign in</Button>
      </div>
    </Card>
  )
}
