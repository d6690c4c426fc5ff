import type { GameId } from '@/garden/shell/gameSnapshots.ts'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import styles from './PlaceScene.module.css'

const Room = () => (
  <>
    <path data-tone="wall" d="M0 0H480V150H0Z" />
    <path data-tone="floor" d="M0 150H480V206H0Z" />
    <path data-tone="light" d="M96 150L150 150L214 206H120Z" />
    <rect data-tone="sky" x="64" y="34" width="78" height="84" rx="6" />
    <path data-tone="frame" d="M103 34V118M64 76H142" />
    <rect data-tone="frame" x="64" y="34" width="78" height="84" rx="6" />
    <rect data-tone="frame" x="336" y="46" width="52" height="38" rx="4" />
    <path data-tone="frame" d="M342 78L356 62L366 72L372 66L382 78" />
    <ellipse data-tone="rug" cx="240" cy="178" rx="92" ry="15" />
  </>
)

const Garden = () => (
  <>
    <path data-tone="sky" d="M0 0H480V206H0Z" />
    <circle data-tone="sun" cx="384" cy="52" r="22" />
    <path data-tone="far" d="M0 132C90 92 176 104 250 128C330 96 410 100 480 124V206H0Z" />
    <path data-tone="near" d="M0 168C120 132 350 132 480 164V206H0Z" />
    <ellipse data-tone="soil" cx="240" cy="176" rx="76" ry="13" />
    <path data-tone="frame" d="M28 150V178M52 146V174M76 143V171M18 158L86 150" />
  </>
)

/** A place that has no picture of its own yet. */
export const PlaceScene = ({ kind, emoji }: { readonly kind: GameId; readonly emoji: string }) => (
  <div className={styles.scene} data-kind={kind}>
    <svg viewBox="0 0 480 206" preserveAspectRatio="xMidYMax slice" aria-hidden="true">
      {kind === 'room' ? <Room /> : <Garden />}
    </svg>
    <EmojiIcon e={emoji} size={84} className={styles.icon} />
  </div>
)
