import { useNavigate } from 'react-router-dom'
import { useAccount } from '@/account/accountStore.tsx'
import { useGrove } from '@/friends/groveStore.tsx'
import { GroveCodeCard } from '@/grove/card/GroveCodeCard.tsx'
import { GroveStatusNote } from '@/grove/card/GroveStatusNote.tsx'
import { MyGroveCard } from '@/grove/card/MyGroveCard.tsx'
import { StartGrove } from '@/grove/card/StartGrove.tsx'
import { useCopiedCode } from '@/grove/card/useCopiedCode.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { Users } from '@/ui/icons/icons.tsx'
import styles from './ProfileGroveBlock.module.css'

function Invitation() {
  const { openAccount } = useAccount()
  return (
    <Card className={styles.block}>
      <p>
        Grove is for growing alongside a few friends. It needs a free account so we can connect you.
        Everything else in Pellmora works without one.
      </p>
      <div className="wrap">
        <Button onClick={() => openAccount('signup')}>Create account</Button>
        <Button variant="quiet" onClick={() => openAccount('signin')}>
          Sign in
        </Button>
      </div>
    </Card>
  )
}

/** My card in Grove, or the way to one. */
export function ProfileGroveBlock() {
  const navigate = useNavigate()
  const { signedIn, loaded, me, status, busy, rotateWithConfirm } = useGrove()
  const { copied, copy } = useCopiedCode()
  if (!signedIn) return <Invitation />
  if (!loaded) return null
  if (!me) return <StartGrove />
  return (
    <Card className={styles.block}>
      <MyGroveCard me={me} />
      <GroveCodeCard
        me={me}
        busy={busy || status.state === 'offline'}
        copied={copied}
        onCopy={copy}
        onRotate={() => void rotateWithConfirm()}
      />
      <GroveStatusNote status={status} />
      <Button className={styles.open} icon={Users} onClick={() => void navigate('/grove')}>
        Open Grove
      </Button>
    </Card>
  )
}
