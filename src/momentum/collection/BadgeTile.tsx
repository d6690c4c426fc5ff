/*
 * Draws one badge as a tile: medal, name and description, then either the day it was unlocked or a
 * progress bar. The row decides which, and also whether the tile counts as locked. The button is
 * an empty element beside the visible content, so its label has to say in words what the tile
 * shows.
 */
import { format } from 'date-fns'
import { ProgressBar } from '@/ui/controls/Progress.tsx'
import { badgeProgress, rarityTiers, type Badge } from '@/rewards/badges/badges.ts'
import { BadgeMedal } from '@/rewards/emblems/BadgeMedal.tsx'
import { rarityHue } from '@/rewards/emblems/rarityHue.ts'
import type { RewardBadge } from '@/rewards/ledger/ledgerEntry.ts'
import type { AllTimeStats } from '@/rewards/stats/momentumStats.ts'
import styles from './BadgeTile.module.css'

type BadgeTileProps = {
  readonly badge: Badge
  readonly stats: Partial<AllTimeStats>
  /** The badge as it was unlocked; none while it is locked. */
  readonly row: Pick<RewardBadge, 'unlocked_at'> | undefined
  readonly isNew?: boolean
  /**
   * Without it the tile still draws its button, but a press does nothing.
   */
  readonly onOpen?: ((badge: Badge) => void) | undefined
}

export function BadgeTile({ badge, stats, row, isNew = false, onOpen }: BadgeTileProps) {
  const { value, target } = badgeProgress(badge, stats)
  const rarity = rarityTiers[badge.rarity].label
  // Used twice: in the button's label, and next to the bar while the badge is locked.
  const state = row ? 'collected' : `${value} of ${target}`
  // The data attributes fall back to undefined because React then leaves them out; false would be
  // written as the text "false" and still match a style that only asks for the attribute.
  return (
    <div
      className={styles.tile}
      data-hue={rarityHue[badge.rarity]}
      data-locked={!row || undefined}
      data-new={isNew || undefined}
    >
      <button
        type="button"
        className={styles.press}
        aria-label={`${badge.name}, ${rarity}, ${state}. ${badge.desc}`}
        title={badge.desc}
        onClick={() => onOpen?.(badge)}
      />
      <span className={styles.top}>
        <span className={styles.rarity}>{rarity}</span>
        {isNew && <span className={styles.new}>New</span>}
      </span>
      <BadgeMedal badge={badge} size={36} isLocked={!row} />
      <b className={styles.name}>{badge.name}</b>
      <span className={`caption ${styles.desc}`}>{badge.desc}</span>
      {row ? (
        <span className={`row caption ${styles.foot}`}>
          {format(new Date(row.unlocked_at), 'MMM d, yyyy')}
        </span>
      ) : (
        <span className={`row caption ${styles.foot}`}>
          <ProgressBar
            label={`${badge.name} progress`}
            value={value}
            max={target}
            counted
            className={styles.bar}
          />
          {state}
        </span>
      )}
    </div>
  )
}
