/*
 * Draws the card of a badge between the back and the front of a crate. The card is there from the
 * start, but inert and hidden from assistive technology until `isOpened` turns true. Rarity and
 * opening reach the styles as classes and data attributes.
 */
import { classes } from '@/ui/page/classes.ts'
import { BadgeTile } from '../../collection/BadgeTile.tsx'
import { CrateBack, CrateFront } from '@/rewards/emblems/Crate.tsx'
import { rarityHue } from '@/rewards/emblems/rarityHue.ts'
import { rarityEffects, type BadgeBeat } from '../planReveal.ts'
import styles from './RevealBadgeStep.module.css'

type RevealBadgeStepProps = { readonly beat: BadgeBeat; readonly isOpened: boolean }

/** A crate, and the badge that comes out of it. */
export function RevealBadgeStep({ beat: { badge }, isOpened }: RevealBadgeStepProps) {
  // A rare badge flips, an epic or legendary one also glows, a common one does neither.
  const { flip, glow } = rarityEffects(badge.rarity)
  return (
    <div
      className={classes('centred', styles.scene, flip && styles.flips, glow && styles.glows)}
      data-hue={rarityHue[badge.rarity]}
      data-opened={isOpened || undefined}
    >
      <CrateBack className={styles.crate} isOpened={isOpened} />
      <div className={styles.card} aria-hidden={!isOpened} inert={!isOpened}>
        <BadgeTile badge={badge} stats={{}} row={badge} />
      </div>
      <CrateFront className={styles.crate} isOpened={isOpened} />
    </div>
  )
}
