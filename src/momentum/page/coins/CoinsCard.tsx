import { CoinMark } from '@/rewards/emblems/CoinMark.tsx'
import { rewardRules } from '@/rewards/rules/rewardRules.ts'
import type { SavingsTarget } from '@/garden/shop/savings.ts'
import { Card } from '@/ui/controls/Card.tsx'
import { Pill } from '@/ui/controls/Pill.tsx'
import { Wallet } from '@/ui/icons/icons.tsx'
import { daysWord } from '../words.ts'
import { CoinBar } from './CoinBar.tsx'
import styles from './CoinsCard.module.css'

type CoinsCardProps = {
  readonly balance: number
  readonly earnedToday: number
  /** Coins a day lately. */
  readonly pace: number | undefined
  readonly goal: SavingsTarget | undefined
}

export function CoinsCard({ balance, earnedToday, pace, goal }: CoinsCardProps) {
  const cap = rewardRules.dailyCoinCap
  return (
    <Card as="section" padding="lg" aria-label="Coins" className={`column ${styles.card}`}>
      <p className={`hint ${styles.balance}`}>
        <CoinMark size={40} />
        <b>{balance}</b>
        <span>{balance === 1 ? 'coin' : 'coins'} to spend</span>
      </p>
      <div className={styles.today}>
        <p className={styles.line}>
          <span>Today</span>
          <span>
            <b>{Math.min(earnedToday, cap)}</b> of {cap}
          </span>
        </p>
        <CoinBar value={earnedToday} max={cap} label="Coins earned today" />
        {earnedToday >= cap ? (
          <p
            title={`Daily limit reached. Work still earns XP and badges. Tomorrow brings ${cap} more.`}
            className="caption"
          >
            Daily limit reached · XP still counts
          </p>
        ) : (
          <p className="caption">About {pace || 0} a day lately.</p>
        )}
      </div>
      {goal ? (
        <Pill icon={Wallet} title={`${goal.item.name} costs ${goal.item.price} coins`}>
          Saving for: {goal.item.name}
          {goal.days ? ` · ~${daysWord(goal.days)}` : ''}
        </Pill>
      ) : (
        <Pill icon={Wallet}>Everything is within reach</Pill>
      )}
    </Card>
  )
}
