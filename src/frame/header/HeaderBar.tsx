import { memo, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { SyncIndicator } from '@/account/sync/SyncIndicator.tsx'
import { toggleMiniMode } from '@/platform/index.ts'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { useProfile } from '@/settings/profile.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useTheme } from '@/settings/theme.tsx'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Menu, Search } from '@/ui/icons/icons.tsx'
import { Kbd } from '@/ui/controls/Kbd.tsx'
import { afterPaint } from '@/ui/page/afterPaint.tsx'
import { topBar } from '@/ui/page/topBar.tsx'
import { paletteCombo, sameCombo } from '@/settings/keyboard/keyCombo.ts'
import { usePaletteKey } from '../palette/usePaletteKey.ts'
import { useNarrowWindow } from '../layout/useNarrowWindow.ts'
import { AppreciationBubble } from './AppreciationBubble.tsx'
import { Breadcrumbs } from './Breadcrumbs.tsx'
import styles from './HeaderBar.module.css'
import { CoinsChip, SessionChip, TimerChip } from './headerChips.tsx'
import { NotificationBell } from './NotificationBell.tsx'
import type { Notifications } from './notifications.ts'
import { ProfileMenu } from './ProfileMenu.tsx'

export type { GroveNotifications, Notifications } from './notifications.ts'

type HeaderBarProps = {
  readonly scrolled: boolean
  readonly isRescueMode: boolean
  readonly showAppreciation: boolean
  readonly appreciationMessage: string
  readonly onOpenDrawer: () => void
  readonly notifications: Notifications
  readonly sessionChip: { readonly label: string; readonly onOpen: () => void } | null
}

const CommandPalette = afterPaint(() => import('../palette/CommandPalette.tsx').then((m) => m.CommandPalette))

const offerStart = (start: HTMLElement | null) => topBar.setState({ start })

/** Memoised because the layout draws with every second of the timer. */
export const HeaderBar = memo(function HeaderBar({
  scrolled,
  isRescueMode,
  showAppreciation,
  appreciationMessage,
  onOpenDrawer,
  notifications,
  sessionChip,
}: HeaderBarProps) {
  const navigate = useNavigate()
  const { settings } = useSettings()
  const { theme, setTheme } = useTheme()
  const { profile } = useProfile()
  const rewards = useRewards()
  const narrow = useNarrowWindow()
  const [paletteOpen, setPaletteOpen] = useState(false)

  const keyIsTaken = Object.values(settings.shortcuts ?? {}).some((combo) => sameCombo(combo, paletteCombo))
  usePaletteKey(!keyIsTaken, paletteOpen, setPaletteOpen)

  // What the sidebar tells while it is in view, the header tells while it is not.
  const isAuto = settings.sidebar?.mode === 'auto'
  const isCompact = narrow || isAuto
  const openMomentum = () => void navigate('/momentum')

  return (
    <header className={`row ${styles.bar}`} data-scrolled={scrolled || undefined}>
      {isCompact && (
        <IconButton
          label="Open menu"
          title="Open menu"
          icon={Menu}
          tooltip={false}
          className={styles.menu}
          onClick={onOpenDrawer}
        />
      )}
      {/* The narrowest windows have room for one of the two. */}
      <div className={isRescueMode ? 'visually-hidden' : styles.start}>
        <Breadcrumbs />
        <div ref={offerStart} />
      </div>
      {/* A window that fills the screen, with its letters enlarged, can't become larger. */}
      {isRescueMode && window.outerWidth < window.screen.availWidth && (
        <Button size="sm" className={styles.restore} onClick={() => void toggleMiniMode(false)}>
          ⤢ Restore Full Screen
        </Button>
      )}
      {showAppreciation && <AppreciationBubble message={appreciationMessage} />}
      <div className={`row ${styles.cluster}`}>
        <div className={styles.searchBox}>
          <button
            type="button"
            data-tour="search"
            className={`row hint ${styles.search}`}
            aria-label={keyIsTaken ? 'Search or jump to' : 'Search or jump to (Ctrl K)'}
            aria-haspopup="dialog"
            onClick={() => setPaletteOpen(true)}
          >
            <Search size={16} />
            <span className={`truncate ${styles.searchText}`}>Search or jump to…</span>
          </button>
          {/* Beside the button: inside, its words would count as what voice control has to say. */}
          {!keyIsTaken && <Kbd keys={['Ctrl K']} className={styles.searchKeys} />}
        </div>
        {sessionChip && <SessionChip {...sessionChip} />}
        {isCompact && <TimerChip />}
        {isCompact && rewards.enabled && rewards.ready && (
          <CoinsChip balance={rewards.balance} level={rewards.level} onOpen={openMomentum} />
        )}
        <SyncIndicator />
        <NotificationBell {...notifications} />
        <ProfileMenu
          profile={profile}
          shortcuts={settings.shortcuts}
          theme={theme}
          setTheme={setTheme}
          onOpenProfile={() => void navigate('/profile')}
          onOpenSettings={() => void navigate('/settings')}
        />
      </div>
      <CommandPalette open={paletteOpen} onClose={() => setPaletteOpen(false)} />
    </header>
  )
})
