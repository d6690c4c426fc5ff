import type { SavingsTarget } from '@/garden/shop/savings.ts'
import { CoinBar } from '../coins/CoinBar.tsx'
import { coinsToGo, daysWord } from '../words.ts'
import styles from './PlaceCard.module.css'

type PlaceGoalProps = { readonly goal: SavingsTarget | undefined; readonly balance: number }

/** What the user saves for in this place. */
export function PlaceGoal({ goal, balance }: PlaceGoalProps) {
  if (!goal) {
    return (
      <p className={styles.goal}>
        <b className="name">Everything here is within reach</b>
      </p>
    )
  }
  const { item, ratio, days } = goal
  const remaining = coinsToGo(Math.max(0, item.price - balance))
  return (
    <div className={styles.goal}>
      <p className={styles.goalLine}>
        <b className="name">Next: {item.name}</b>
        <span>{days ? `about ${daysWord(days)}` : remaining}</span>
      </p>
      <CoinBar value={ratio} label={`Saved for ${item.name}`} />
      {days ? <p className="caption">{remaining}</p> : null}
    </div>
  )
}
