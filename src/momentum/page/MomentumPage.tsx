import { useNavigate } from 'react-router-dom'
import { MomentumReveal } from '../reveal/MomentumReveal.tsx'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Trophy } from '@/ui/icons/icons.tsx'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import styles from './MomentumPage.module.css'
import { MomentumCards } from './MomentumCards.tsx'
import { useMomentumState } from './useMomentumState.ts'

function TurnedOff() {
  const navigate = useNavigate()
  return (
    <EmptyState
      icon={Trophy}
      title={<h1>Momentum is turned off</h1>}
      text="Coins, XP and badges are switched off in Settings. Your tasks, habits and focus work the same either way."
      action={
        <Button variant="primary" onClick={() => void navigate('/settings')}>
          Open Settings
        </Button>
      }
    />
  )
}

export function MomentumPage() {
  const { enabled } = useRewards()
  const { state, ...momentum } = useMomentumState()
  return (
    <>
      {!enabled && <TurnedOff />}
      {enabled && <PageHeader title="Momentum" className={styles.header} />}
      {enabled && !state && <p className={styles.loading}>Loading your momentum…</p>}
      {enabled && state && <MomentumCards state={state} {...momentum} />}
      {state?.quests && <MomentumReveal state={state} />}
    </>
  )
}
