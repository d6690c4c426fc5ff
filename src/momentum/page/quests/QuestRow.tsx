import { CoinMark } from '@/rewards/emblems/CoinMark.tsx'
import type { QuestTheme } from '@/rewards/quests/questPools.ts'
import type { OfferedQuest } from '@/rewards/quests/quests.ts'
import { payWithinDailyCap } from '@/rewards/rules/rewardRules.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { ProgressBar } from '@/ui/controls/Progress.tsx'
import { appIconComponents } from '@/ui/icons/byName.ts'
import { Check, Gift, Sparkles, Star, type IconComponent } from '@/ui/icons/icons.tsx'
import type { ItemColor } from '@/ui/theme/itemColors.ts'
import styles from './QuestRow.module.css'

export type QuestListProps = {
  /** By quest key. */
  readonly values: Readonly<Record<string, number>>
  /** Coins that count toward the day's limit. */
  readonly earnedToday: number
  readonly claimed: ReadonlySet<string>
  readonly onClaim: (quest: OfferedQuest, value: number) => void
  readonly isBusy: (key: string) => boolean
}

const themeHues: Readonly<Record<QuestTheme, ItemColor>> = {
  tasks: 'blue',
  focus: 'coral',
  habits: 'green',
  calm: 'teal',
  reflect: 'violet',
  plan: 'amber',
  goals: 'rose',
  consistency: 'coral',
}
const questIcons: Readonly<Partial<Record<string, IconComponent>>> = appIconComponents
const minuteStats = new Set(['focusMinutes', 'longestSession'])

/** Said before anybody claims: what is paid is paid once. */
const limitWords = ({ coins, xp }: OfferedQuest, paid: number): string =>
  paid > 0 ? `Today's coin limit leaves ${paid} of ${coins}.` : `Today's coin limit is reached: +${xp} XP.`

export function QuestRow({
  quest,
  values,
  earnedToday,
  claimed,
  onClaim,
  isBusy,
}: QuestListProps & { readonly quest: OfferedQuest }) {
  const { key, target, title } = quest
  const value = Math.min(values[key] ?? 0, target)
  const isClaimed = claimed.has(key)
  const isDone = value >= target
  const { paid, capped } = payWithinDailyCap(quest.coins, earnedToday)
  const Icon = isClaimed ? Check : (questIcons[quest.icon] ?? (quest.kind === 'weekly' ? Star : Sparkles))
  const hue = isClaimed ? 'green' : themeHues[quest.theme]
  return (
    <li className={`row ${styles.row}`} data-hue={hue} data-claimed={isClaimed || undefined}>
      <span className={`centred ${styles.icon}`}>
        <Icon size={18} />
      </span>
      <div className={`grow ${styles.words}`}>
        <p>{title}</p>
        <ProgressBar value={value} max={target} label={title} hue={hue} counted />
        <p className={`caption ${styles.count}`}>
          {value} of {target}
          {minuteStats.has(quest.stat) && ' min'}
          {isDone && !isClaimed && capped && ` · ${limitWords(quest, paid)}`}
        </p>
      </div>
      <div className={styles.end}>
        {isClaimed ? (
          <span className={styles.claimed}>Claimed</span>
        ) : isDone ? (
          <Button variant="primary" icon={Gift} disabled={isBusy(key)} onClick={() => onClaim(quest, value)}>
            Claim
          </Button>
        ) : (
          <span className={`row ${styles.prize}`}>
            <CoinMark size={16} />
            <b>{quest.coins}</b> +{quest.xp} XP
          </span>
        )}
      </div>
    </li>
  )
}
