/*
 * Lists the badges it is given, each as a button with its medal, its count and a progress bar, and
 * passes the pressed one to onOpen. It neither picks nor sorts: the caller decides both.
 */
import { ProgressBar } from '@/ui/controls/Progress.tsx'
import type { Badge, NextBadge } from '@/rewards/badges/badges.ts'
import { BadgeMedal } from '@/rewards/emblems/BadgeMedal.tsx'
import { rarityHue } from '@/rewards/emblems/rarityHue.ts'
import styles from './NextUp.module.css'

type NextUpProps = {
  /**
   * Shown in the order given. An empty list would still draw the heading, which is why
   * BadgeCollection leaves the whole strip out when there are none.
   */
  readonly badges: readonly NextBadge[]
  readonly onOpen: (badge: Badge) => void
}

/** The badges that are nearest. */
export const NextUp = ({ badges, onOpen }: NextUpProps) => (
  <div className={styles.next}>
    <h3 className="hint">Next up</h3>
    <ul>
      {badges.map(({ badge, progress }) => (
        <li key={badge.id}>
          <button type="button" data-hue={rarityHue[badge.rarity]} onClick={() => onOpen(badge)}>
            <BadgeMedal badge={badge} size={26} />
            <span className={`grow ${styles.words}`}>
              <span className={styles.line}>
                <b className="truncate">{badge.name}</b>
                <span className={`caption ${styles.steps}`}>
                  {progress.value} of {progress.target}
                </span>
              </span>
              <ProgressBar
                label={`${badge.name} progress`}
                value={progress.value}
                max={progress.target}
                counted
              />
            </span>
          </button>
        </li>
      ))}
    </ul>
  </div>
)
