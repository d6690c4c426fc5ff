import { AvatarPicture } from '@/ui/icons/AvatarPicture.tsx'
import type { Profile } from '@/settings/profile.tsx'
import { User } from '@/ui/icons/icons.tsx'
import styles from './Sidebar.module.css'

/** The user's picture, or the first letter of the name, or a person. */
export function SidebarAvatar({ profile }: { readonly profile: Pick<Profile, 'name' | 'photo' | 'color'> }) {
  const letter = [...profile.name.trim()][0]?.toUpperCase() ?? null
  return (
    <span
      className={`centred ${styles.avatar}`}
      data-hue={profile.color || 'blue'}
      data-empty={letter ? undefined : ''}
    >
      <AvatarPicture value={profile.photo} fallback={letter ?? <User size={18} />} />
    </span>
  )
}
