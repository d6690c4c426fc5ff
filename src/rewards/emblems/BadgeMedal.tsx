import type { CSSProperties } from 'react'
import { classes } from '@/ui/page/classes.ts'
import type { Badge } from '../badges/badges.ts'
import { BadgeEmblem } from './BadgeEmblem.tsx'
import { frames } from './frames.ts'
import { rarityHue } from './rarityHue.ts'
import styles from './BadgeMedal.module.css'

type BadgeMedalProps = {
  readonly badge: Pick<Badge, 'id' | 'rarity'>
  /** Of the emblem; the frame around it takes as much again. */
  readonly size: number
  /** A locked badge is an empty setting that waits for its metal. */
  readonly isLocked?: boolean
}

/** A badge's emblem in the frame of its rarity. */
export const BadgeMedal = ({ badge, size, isLocked = false }: BadgeMedalProps) => {
  const frame = frames[badge.rarity]
  return (
    <span
      className={classes(styles.medal, badge.rarity === 'legendary' && styles.gold)}
      data-hue={rarityHue[badge.rarity]}
      data-locked={isLocked || undefined}
      style={{ '--emblem': `${size}px` } as CSSProperties}
    >
      <svg viewBox="0 0 64 64" aria-hidden focusable="false" className={styles.frame}>
        <path className={styles.edge} d={frame} />
        <path className={styles.face} d={frame} />
        {badge.rarity === 'legendary' && <circle className={styles.inlay} cx="32" cy="31" r="23.5" />}
        <path className={styles.shine} d="M11.5 24A21.5 21.5 0 0 1 24 11" />
      </svg>
      <BadgeEmblem id={badge.id} size={size} />
    </span>
  )
}
