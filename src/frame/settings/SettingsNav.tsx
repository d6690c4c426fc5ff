/*
 * Draws the side column of the settings: a button with the user's picture and name, then one
 * button per group. Which group is open lives with the caller; clicks only report back through the
 * two callbacks.
 */
import { useProfile } from '@/settings/profile.tsx'
import { ProfileAvatar } from '@/settings/ProfileAvatar.tsx'
import type { SettingsGroup, SettingsGroupId } from '@/settings/rows/settingsGroups.ts'
import styles from './SettingsNav.module.css'

type SettingsNavProps = {
  /**
   * Drawn as given and in this order; a group that should not be offered has to be left out by the
   * caller.
   */
  readonly groups: readonly SettingsGroup[]
  /** Null while search results are shown. */
  readonly current: SettingsGroupId | null
  readonly onOpen: (group: SettingsGroupId) => void
  readonly onOpenProfile: () => void
}

/**
 * The group equal to `current` gets `aria-current`; with null none does, as results can come from
 * several groups. A name of only spaces counts as empty and shows "Your profile".
 */
export function SettingsNav({ groups, current, onOpen, onOpenProfile }: SettingsNavProps) {
  const { profile } = useProfile()
  return (
    <div className={`column ${styles.side}`}>
      <button
        type="button"
        className={`row pressable ${styles.profile}`}
        title="Open your profile"
        onClick={onOpenProfile}
      >
        <ProfileAvatar profile={profile} size={36} />
        <span className={styles.who}>
          <b className="truncate">{profile.name.trim() || 'Your profile'}</b>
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
