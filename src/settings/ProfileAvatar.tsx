import { AvatarPicture } from '@/ui/icons/AvatarPicture.tsx'
import type { Profile } from '@/settings/profile.tsx'
import { User } from '@/ui/icons/icons.tsx'
import styles from './ProfileAvatar.module.css'

type ProfileAvatarProps = {
  readonly profile: Pick<Profile, 'name' | 'photo' | 'color'>
  /** px. */
  readonly size: number
  /** px, of the figure: a small circle needs a larger one. */
  readonly figureSize?: number
}

/** The user's picture, or the first letter of the name, or a figure for somebody unknown. */
export function ProfileAvatar({ profile, size, figureSize = size / 2 }: ProfileAvatarProps) {
  const letter = [...profile.name.trim()][0]?.toUpperCase()
  return (
    <span
      aria-hidden
      className={styles.avatar}
      data-hue={profile.color || 'blue'}
      data-unset={letter || profile.photo ? undefined : ''}
      style={{ width: size, height: size, fontSize: size * 0.42 }}
    >
      <AvatarPicture value={profile.photo} fallback={letter ?? <User size={figureSize} />} />
    </span>
  )
}
