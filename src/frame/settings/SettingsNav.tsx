import { AvatarPicture } from '@/ui/icons/AvatarPicture.tsx'
import { User } from '@/ui/icons/icons.tsx'
import { useProfile } from '@/settings/profile.tsx'
import type { SettingsGroup, SettingsGroupId } from '@/settings/rows/settingsGroups.ts'
import styles from './SettingsNav.module.css'

type SettingsNavProps = {
  readonly groups: readonly SettingsGroup[]
  /** Null while search results are shown. */
  readonly current: SettingsGroupId | null
  readonly onOpen: (group: SettingsGroupId) => void
  readonly onOpenProfile: () => void
}

export function SettingsNav({ groups, current, onOpen, onOpenProfile }: SettingsNavProps) {
  const { profile } = useProfile()
  const name = profile.name.trim()
  return (
    <div className={`column ${styles.side}`}>
      <button
        type="button"
        className={`row pressable ${styles.profile}`}
        title="Open your profile"
        onClick={onOpenProfile}
      >
        <span className={`centred ${styles.avatar}`}>
          <AvatarPicture
            value={profile.photo}
            fallback={name ? ([...name][0] ?? '').toUpperCase() : <User size={18} />}
          />
        </span>
        <span className={styles.who}>
          <b className="truncate">{name || 'Your profile'}</b>
          <span className="caption">View profile</span>
        </span>
      </button>
      <nav aria-label="Settings sections" className={`column ${styles.groups}`}>
        {groups.map(({ id, label, icon: Icon }) => (
          <button
            key={id}
            type="button"
            className={`row pressable ${styles.group}`}
            aria-current={id === current ? 'page' : undefined}
            onClick={() => onOpen(id)}
          >
            <Icon size={18} />
            {label}
          </button>
        ))}
      </nav>
    </div>
  )
}
