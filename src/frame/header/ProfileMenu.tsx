import { useEffect, useRef, type KeyboardEvent } from 'react'
import { useAccount } from '@/account/accountStore.tsx'
import { systemName } from '@/platform/index.ts'
import type { Profile } from '@/settings/profile.tsx'
import type { AppSettings } from '@/settings/settings.ts'
import type { ThemeValue } from '@/settings/theme.tsx'
import { focusableIn } from '@/ui/dialogs/focusable.ts'
import { Cloud, LogIn, Monitor, Moon, Settings, Sun, User, type IconComponent } from '@/ui/icons/icons.tsx'
import { comboLabel } from '@/settings/keyboard/keyCombo.ts'
import { ProfileAvatar } from '@/settings/ProfileAvatar.tsx'
import styles from './ProfileMenu.module.css'
import { useHeaderPanel } from './useHeaderPanel.ts'

type ProfileMenuProps = Pick<ThemeValue, 'theme' | 'setTheme'> & {
  readonly profile: Pick<Profile, 'name' | 'photo' | 'bio' | 'color'>
  readonly shortcuts: AppSettings['shortcuts'] | undefined
  readonly onOpenProfile: () => void
  readonly onOpenSettings: () => void
}

const looks = [
  { theme: 'dark', label: 'Dark', icon: Moon },
  { theme: 'light', label: 'Light', icon: Sun },
  { theme: 'system', label: `Match ${systemName}`, icon: Monitor },
] as const

type ItemProps = {
  readonly icon: IconComponent
  readonly label: string
  readonly hint?: string
  readonly onSelect: () => void
}

function Item({ icon: Icon, label, hint, onSelect }: ItemProps) {
  return (
    <button type="button" role="menuitem" className={`row name ${styles.item}`} onClick={onSelect}>
      <Icon size={16} />
      <span className="truncate grow">{label}</span>
      {hint && <span className="caption">{hint}</span>}
    </button>
  )
}

/** Arrow keys, Home and End walk through the items. */
function walk(event: KeyboardEvent<HTMLElement>): void {
  const items = focusableIn(event.currentTarget)
  const current = items.indexOf(document.activeElement as HTMLElement)
  const steps: Readonly<Record<string, number>> = {
    ArrowDown: (current + 1) % items.length,
    ArrowRight: (current + 1) % items.length,
    ArrowUp: (Math.max(current, 0) - 1 + items.length) % items.length,
    ArrowLeft: (Math.max(current, 0) - 1 + items.length) % items.length,
    Home: 0,
    End: items.length - 1,
  }
  const next = steps[event.key]
  if (next === undefined) return
  event.preventDefault()
  items[next]?.focus()
}

type PanelProps = ProfileMenuProps & { readonly onClose: () => void }

function ProfilePanel({
  profile,
  shortcuts,
  theme,
  setTheme,
  onOpenProfile,
  onOpenSettings,
  onClose,
}: PanelProps) {
  const { available, status, openAccount } = useAccount()
  const menu = useRef<HTMLDivElement>(null)
  useEffect(() => menu.current?.focus({ preventScroll: true }), [])

  const closeAnd = (run: () => void) => () => {
    onClose()
    run()
  }

  return (
    <div
      ref={menu}
      role="menu"
      aria-label="Profile menu"
      tabIndex={-1}
      className={styles.menu}
      onKeyDown={walk}
    >
      <div className={`row ${styles.person}`}>
        <ProfileAvatar profile={profile} size={48} />
        <div className={styles.about}>
          <strong className="truncate">{profile.name.trim() || 'Welcome'}</strong>
          {profile.bio ? (
            <p className="clamp">{profile.bio}</p>
          ) : (
            <button type="button" role="menuitem" className={styles.link} onClick={closeAnd(onOpenProfile)}>
              Add a line about you
            </button>
          )}
        </div>
      </div>
      <div className={styles.items}>
        <Item
          icon={User}
          label="View profile"
          hint={comboLabel(shortcuts?.goToProfile)}
          onSelect={closeAnd(onOpenProfile)}
        />
        <Item
          icon={Settings}
          label="Settings"
          hint={comboLabel(shortcuts?.goToSettings)}
          onSelect={closeAnd(onOpenSettings)}
        />
        {available && (
          <Item
            icon={status.signedIn ? Cloud : LogIn}
            label={status.signedIn ? status.email || 'Account' : 'Sign in to sync'}
            onSelect={closeAnd(() => openAccount(status.signedIn ? 'account' : 'signin'))}
          />
        )}
      </div>
      <div role="group" aria-label="Appearance" className={`row hint ${styles.looks}`}>
        <span aria-hidden>Appearance</span>
        <div role="presentation">
          {looks.map(({ theme: look, label, icon: Icon }) => (
            <button
              key={look}
              type="button"
              role="menuitemradio"
              className="centred"
              aria-checked={theme === look}
              aria-label={label}
              title={label}
              onClick={() => setTheme(look)}
            >
              <Icon size={16} />
            </button>
          ))}
        </div>
      </div>
    </div>
  )
}

export function ProfileMenu(props: ProfileMenuProps) {
  const { name, photo } = props.profile
  const { open, setOpen, triggerRef, holder } = useHeaderPanel()
  const label = name.trim() || photo ? `Profile menu for ${name.trim()}`.trim() : 'Set up your profile'
  return (
    <div {...holder}>
      <button
        ref={triggerRef}
        type="button"
        aria-label={label}
        aria-haspopup="menu"
        aria-expanded={open}
        className={`centred ${styles.trigger}`}
        onClick={() => setOpen(!open)}
      >
        <ProfileAvatar profile={props.profile} size={28} />
      </button>
      {open && (
        <ProfilePanel
          {...props}
          onClose={() => {
            setOpen(false)
            triggerRef.current?.focus()
          }}
        />
      )}
    </div>
  )
}
