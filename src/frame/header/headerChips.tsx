import { countLabel } from '@/dates/dates.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import { CoinMark } from '@/rewards/emblems/CoinMark.tsx'
import type { LevelInfo } from '@/rewards/rewardsStore.tsx'
import { Check, Clock } from '@/ui/icons/icons.tsx'
import styles from './headerChips.module.css'

export function SessionChip({ label, onOpen }: { readonly label: string; readonly onOpen: () => void }) {
  return (
    <button
      type="button"
      className={`inline ${styles.chip}`}
      data-tone="done"
      title="Reopen your session summary"
      onClick={onOpen}
    >
      <Check size={15} />
      {label}
    </button>
  )
}

/** Stands alone, so that the seconds redraw nothing else of the header. */
export function TimerChip() {
  const { mode, timeLeft, formatTime } = useTimer()
  if (mode !== 'running') return null
  return (
    <span className={`inline ${styles.chip}`} title="Focus timer running">
      <Clock size={15} />
      <span className={styles.number}>{formatTime(timeLeft)}</span>
    </span>
  )
}

type CoinsChipProps = {
  readonly balance: number
  readonly level: LevelInfo
  readonly onOpen: () => void
}

export function CoinsChip({ balance, level, onOpen }: CoinsChipProps) {
  return (
    <button
      type="button"
      className={`inline ${styles.chip} ${styles.coins}`}
      title={`Level ${level.level}: ${level.title}. ${countLabel(balance, 'coin')}. Open Momentum.`}
      aria-label={`${countLabel(balance, 'coin')}, level ${level.level} ${level.title}. Open Momentum`}
      onClick={onOpen}
    >
      <CoinMark size={16} />
      <span className={styles.number}>{balance}</span>
      {/* Drawn, not written: the button's name says it in words. */}
      <span className={`caption ${styles.level}`} data-level={level.level} />
    </button>
  )
}
