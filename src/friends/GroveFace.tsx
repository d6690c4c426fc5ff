import { validAvatar } from '@bridge/groveRules.ts'
import { AvatarPicture } from '@/ui/icons/AvatarPicture.tsx'
import { Trees } from '@/ui/icons/icons.tsx'
import { avatarInitials } from './groveAvatar.ts'
import styles from './GroveFace.module.css'

type GroveFaceProps = {
  readonly value: string | null | undefined
  readonly name: string
  /** px. */
  readonly size?: number
}

/** A person's round face: the picture or initials of their Grove card, else the first letter of the name. */
export function GroveFace({ value, name, size = 52 }: GroveFaceProps) {
  // Friends' lists are also drawn as they were stored, perhaps by an older version that took any picture.
  const shown = validAvatar(value) ? value : null
  const letters = avatarInitials(shown) || [...name.trim()][0]?.toUpperCase()
  return (
    <span aria-hidden className={styles.face} style={{ width: size, height: size, fontSize: size * 0.36 }}>
      <AvatarPicture value={shown} fallback={letters ?? <Trees size={size * 0.45} />} />
    </span>
  )
}
