import { rewardRules } from '@/rewards/rules/rewardRules.ts'
import { Snowflake } from '@/ui/icons/icons.tsx'
import styles from './FreezeRow.module.css'

type FreezeRowProps = {
  readonly held: number
  readonly balance: number
  readonly busy: boolean
  readonly onBuy: () => void
}

const { price, maxHeld } = rewardRules.freeze
const about =
  'Show up = finish a task, focus 5+ minutes, or check in a habit. A freeze covers a missed day; you earn one every 7 days in a row.'

export function FreezeRow({ held, balance, busy, onBuy }: FreezeRowProps) {
  const isFull = held >= maxHeld
  return (
    <div className={`row ${styles.row}`}>
      <span title={about}>Streak freezes</span>
      <span className={styles.slots} role="img" aria-label={`${held} of ${maxHeld} held`}>
        {Array.from({ length: maxHeld }, (_, index) => (
          <span
            key={index}
            className={`centred ${styles.slot}`}
            data-filled={index < held || undefined}
            title={index < held ? 'Ready to cover a missed day' : 'Empty slot'}
          >
            <Snowflake size={14} />
          </span>
        ))}
      </span>
      <button
        type="button"
        className={styles.buy}
        disabled={isFull || balance < price || busy}
        title={isFull ? 'You hold the most freezes you can' : `Costs ${price} coins`}
        data-once
        onClick={onBuy}
      >
        Buy one for {price}
      </button>
    </div>
  )
}
