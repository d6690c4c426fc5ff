import { AvatarPicture } from '@/ui/icons/AvatarPicture.tsx'
import styles from './GroveFace.module.css'

/** A friend's round face: the mascot or picture of the Grove card, else the first letter of the name. */
export const GroveFace = ({
  value,
  name,
  size = 52,
}: {
  readonly value: string | null | undefined
  readonly name: string
  readonly size?: number
}) => (
  <span className={styles.face} style={{ width: size, height: size, fontSize: size * 0.42 }}>
    <AvatarPicture
      value={value && /^(?:mascot:|data:image)/.test(value) ? value : null}
      fallback={name.trim().slice(0, 1).toUpperCase() || '?'}
    />
  </span>
)
