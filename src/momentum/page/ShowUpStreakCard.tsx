import { useMemo, type CSSProperties } from 'react'
import { dayKey } from '@/dates/dates.ts'
import { usePageVisible } from '@/garden/shell/usePageVisible.ts'
import { FlameMark } from '@/rewards/emblems/FlameMark.tsx'
import type { StreakFreezes } from '@/rewards/ledger/streakFreezes.ts'
import { Card } from '@/ui/controls/Card.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { FreezeRow } from './streak/FreezeRow.tsx'
import { lastWeek } from './streak/lastWeek.ts'
import styles from './streak/ShowUpStreakCard.module.css'
import { useIgnite } from './streak/useIgnite.ts'
import { WeekStrip } from './streak/WeekStrip.tsx'
import { daysWord } from './words.ts'

type ShowUpStreakCardProps = {
  readonly streak: number
  readonly best: number
  readonly freezes: StreakFreezes | undefined
  /** Yesterday was missed, and a freeze covers it once the user shows up again. */
  readonly pendingFreeze: boolean
  readonly onBuy: () => void
  readonly balance: number
  readonly busy: boolean
  readonly activeDays?: readonly string[]
  /** Lights the flame up when it turns on. */
  readonly ignite?: boolean
  /** The large number, while it counts up to the streak. */
  readonly displayed?: number
}

const fullWarmthDays = 30
const noDays: readonly string[] = []

export function ShowUpStreakCard({
  streak,
  best,
  freezes,
  pendingFreeze,
  onBuy,
  balance,
  busy,
  activeDays = noDays,
  ignite = false,
  displayed = streak,
}: ShowUpStreakCardProps) {
  const isVisible = usePageVisible()
  const today = dayKey(useNow())
  const frozenDays = freezes?.frozenDays ?? noDays
  const days = useMemo(() => lastWeek(activeDays, frozenDays, today), [activeDays, frozenDays, today])
  const isIgniting = useIgnite(days.at(-1)?.state === 'showed', ignite)
  const held = freezes?.held ?? 0
  const warmth = Math.min(1, Math.max(0, streak) / fullWarmthDays)
  return (
    <Card
      as="section"
      padding="lg"
      aria-label="Show-up streak"
      className={`column ${styles.card}`}
      data-igniting={isIgniting || undefined}
      data-paused={!isVisible || undefined}
      style={{ '--warmth': warmth } as CSSProperties}
    >
      <div className={styles.head}>
        <div>
          <b className={styles.number}>{displayed}</b>
          <p className="hint">
            {daysWord(streak)} in a row · best {best}
          </p>
        </div>
        <span className={styles.flame} data-lit={streak > 0 || undefined}>
          <FlameMark size={64} isLit={streak > 0} />
        </span>
      </div>
      <WeekStrip days={days} />
      <FreezeRow held={held} balance={balance} busy={busy} onBuy={onBuy} />
      {pendingFreeze && held > 0 && (
        <p className={styles.pending}>You missed yesterday. Do one thing today and a freeze covers it.</p>
      )}
    </Card>
  )
}
