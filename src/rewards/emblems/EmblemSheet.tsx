import { Section } from '@/ui/controls/Card.tsx'
import { badges } from '../badges/badges.ts'
import { BadgeEmblem } from './BadgeEmblem.tsx'
import { BadgeMedal } from './BadgeMedal.tsx'
import { CoinMark } from './CoinMark.tsx'
import { CrateBack, CrateFront } from './Crate.tsx'
import { FlameMark } from './FlameMark.tsx'
import { LevelEmblem } from './LevelEmblem.tsx'
import styles from './EmblemSheet.module.css'

/** Every drawing of the rewards at its real sizes. */
export const EmblemSheet = () => (
  <Section title="Rewards">
    <div className={`row ${styles.row}`}>
      {[14, 18, 24, 48, 96].map((size) => (
        <CoinMark key={size} size={size} />
      ))}
      {[18, 32, 48, 96].map((size) => (
        <FlameMark key={size} size={size} />
      ))}
      <FlameMark size={48} isLit={false} />
      <LevelEmblem level={1} progress={0} />
      <LevelEmblem level={12} progress={0.64} />
      <LevelEmblem level={108} progress={1} />
      <div className={styles.crate}>
        <CrateBack isOpened={false} />
        <CrateFront isOpened={false} />
      </div>
    </div>
    <div className={`row ${styles.row}`}>
      {badges.map((badge) => (
        <BadgeMedal key={badge.id} badge={badge} size={36} />
      ))}
    </div>
    <div className={`row ${styles.row}`}>
      {badges.map((badge) => (
        <BadgeMedal key={badge.id} badge={badge} size={26} isLocked />
      ))}
    </div>
    <div className={`row ${styles.row}`}>
      {badges.map((badge) => (
        <BadgeEmblem key={badge.id} id={badge.id} size={15} />
      ))}
    </div>
  </Section>
)
