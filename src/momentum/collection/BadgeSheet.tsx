/*
 * Shows a single badge in a dialog, with its rarity, description and XP. Whether a row is passed
 * decides between the two states: with one, the sheet gives the day of collecting; without one, a
 * locked medal and the progress so far.
 */
import { format } from 'date-fns'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { badgeProgress, rarityTiers, type Badge } from '@/rewards/badges/badges.ts'
import { BadgeMedal } from '@/rewards/emblems/BadgeMedal.tsx'
import { rarityHue } from '@/rewards/emblems/rarityHue.ts'
import type { RewardBadge } from '@/rewards/ledger/ledgerEntry.ts'
import { rewardRules } from '@/rewards/rules/rewardRules.ts'
import type { AllTimeStats } from '@/rewards/stats/momentumStats.ts'
import styles from './BadgeSheet.module.css'

type BadgeSheetProps = {
  readonly badge: Badge
  readonly stats: Partial<AllTimeStats>
  readonly row: Pick<RewardBadge, 'unlocked_at'> | undefined
  /**
   * The dialog is open for as long as this component is rendered, so the parent closes it by no
   * longer rendering it.
   */
  readonly onClose: () => void
}

/** One badge, large, with what it asks for and what it is worth. */
export function BadgeSheet({ badge, stats, row, onClose }: BadgeSheetProps) {
  // Worked out in both states but shown only while the badge is locked.
  const { value, target } = badgeProgress(badge, stats)
  // The worth hangs on the rarity alone, not on the single badge.
  const xp = rewardRules.badgeXp[badge.rarity]
  return (
    <Modal isOpen onClose={onClose} size="sm" ariaLabel={badge.name}>
      <div className={styles.sheet} data-hue={rarityHue[badge.rarity]}>
        <BadgeMedal badge={badge} size={58} isLocked={!row} />
        <p className={styles.rarity}>{rarityTiers[badge.rarity].label}</p>
        <h2>{badge.name}</h2>
        <p>{badge.desc}</p>
        <p className={`hint ${styles.worth}`}>
          {row
            ? `Collected on ${format(new Date(row.unlocked_at), 'MMMM d, yyyy')}. Worth ${xp} XP.`
            : `Progress: ${value} of ${target}. Worth ${xp} XP when you unlock it.`}
        </p>
      </div>
    </Modal>
  )
}
