import type { ReactNode } from 'react'
import { useNavigate } from 'react-router-dom'
import { useAccount } from '@/account/accountStore.tsx'
import { useGrove } from '@/friends/groveStore.tsx'
import { hasBridge } from '@/platform/index.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Trees } from '@/ui/icons/icons.tsx'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { StartGrove } from '../card/StartGrove.tsx'
import styles from './page.module.css'

type ClosedProps = { readonly title: string; readonly text: string; readonly children?: ReactNode }

const Closed = ({ title, text, children }: ClosedProps) => (
  <>
    <PageHeader title="Grove" />
    <Card>
      <EmptyState icon={Trees} title={title} text={text} action={children} />
    </Card>
  </>
)

/** What has to come before the grove can be used, as a screen; null when nothing does. */
export function useGroveGate(): ReactNode {
  const { available, enabled, signedIn, loaded, me } = useGrove()
  const { openAccount } = useAccount()
  const navigate = useNavigate()
  if (!available)
    return hasBridge() ? (
      <Closed
        title="Grove needs a cloud."
        text="This copy of Pellmora is not connected to one, so friends cannot be reached. Everything else works without it."
      />
    ) : (
      <Closed
        title="Grove is part of the desktop app."
        text="Open Pellmora on your PC to grow alongside friends."
      />
    )
  if (!enabled)
    return (
      <Closed
        title="Grove is off."
        text="Turn on Use Grove in Settings to see your friends again. Nothing was removed."
      >
        <Button onClick={() => void navigate('/settings?group=grove')}>Open Grove settings</Button>
      </Closed>
    )
  if (!signedIn)
    return (
      <Closed
        title="Grove is for growing alongside a few friends."
        text="It needs a free account so we can connect you. Everything else in Pellmora works without one."
      >
        <div className={`wrap ${styles.choice}`}>
          <Button variant="primary" onClick={() => openAccount('signup')}>
            Create account
          </Button>
          <Button onClick={() => openAccount('signin')}>Sign in</Button>
        </div>
      </Closed>
    )
  if (!loaded) return <PageHeader title="Grove" />
  if (me) return null
  return (
    <>
      <PageHeader title="Grove" />
      <StartGrove />
    </>
  )
}
