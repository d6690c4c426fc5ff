import { useLocation } from 'react-router-dom'
import type { InboxItem } from '@/grove/groveStore.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { IconButton } from '@/ui/Button.tsx'
import { Menu } from '@/ui/icons.tsx'
import type { BellMessage, DueSoonTask } from './bellMessage.ts'
import styles from './HeaderBar.module.css'
import { routeLabels } from './navigation.ts'
import { useNarrowWindow } from './useNarrowWindow.ts'

export type GroveNotifications = {
  readonly items: readonly InboxItem[]
  readonly offline: boolean
  readonly busy: boolean
  readonly onRespond: (item: InboxItem, accept: boolean) => void
  readonly onOpen: (item: InboxItem) => void
  readonly onAccept: (item: InboxItem) => void
  readonly onDecline: (item: InboxItem) => void
  readonly onDismiss: (item: InboxItem) => void
}

export type Notifications = {
  readonly tasks: readonly DueSoonTask[]
  /** Newest first. */
  readonly messages: readonly BellMessage[]
  readonly enabled: boolean
  readonly onDismissMessage: (id: number) => void
  readonly onClearMessages: () => void
  readonly onOpenTasks: () => void
  readonly onOpenSettings: () => void
  readonly grove: GroveNotifications | null
  /** Nothing rings now: a focus session runs, or the hours are quiet. */
  readonly calm: boolean
}

export type HeaderBarProps = {
  readonly scrolled: boolean
  readonly isRescueMode: boolean
  readonly showAppreciation: boolean
  readonly appreciationMessage: string
  readonly onOpenDrawer: () => void
  readonly notifications: Notifications
  readonly sessionChip: { readonly label: string; readonly onOpen: () => void } | null
}

export function HeaderBar({ scrolled, onOpenDrawer }: HeaderBarProps) {
  const narrow = useNarrowWindow()
  const { settings } = useSettings()
  const section = `/${useLocation().pathname.split('/')[1] ?? ''}`
  return (
    <header className={styles.bar} data-scrolled={scrolled || undefined}>
      {(narrow || settings.sidebar.mode === 'auto') && (
        <IconButton label="Open menu" icon={Menu} onClick={onOpenDrawer} />
      )}
      <span>{routeLabels[section] ?? 'Pellmora'}</span>
    </header>
  )
}
