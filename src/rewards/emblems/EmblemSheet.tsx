import { Section } from '@/ui/controls/Card.tsx'
import { BadgeEmblem } from './BadgeEmblem.tsx'
import { emblemPaths } from './emblemPaths.ts'
import { CoinMark } from './CoinMark.tsx'
import { FlameMark } from './FlameMark.tsx'
import { LevelEmblem } from './LevelEmblem.tsx'
import styles from './EmblemSheet.module.css'

/** Every drawing of the rewards at its real sizes. */
export const EmblemSheet = () => (
  <Section title="Rewards">
    <div className={styles.row}>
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
    </div>
    <div className={styles.row}>{Object.keys(emblemPaths).map((id) => <div key={id} style={{width:92,fontSize:10}}><BadgeEmblem id={id} size={80} /><BadgeEmblem id={id} size={36} /><BadgeEmblem id={id} size={26} /><BadgeEmblem id={id} size={15} /><br/>{id}</div>)}</div>
  </Section>
)
