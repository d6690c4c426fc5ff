import { countLabel } from '@/dates/dates.ts'
import { useCallback, useEffect, useEffectEvent, useMemo, useRef, useState, type KeyboardEvent } from 'react'
import { useLocation } from 'react-router-dom'
import { useTimer } from '@/timer/timerStore.tsx'
import { useGrove } from '@/friends/groveStore.tsx'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { useProfile } from '@/settings/profile.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { keepTabInside } from '@/ui/dialogs/focusable.ts'
import { Moon, Sun, Sunrise, Sunset } from '@/ui/icons/icons.tsx'
import { useEscape } from '@/ui/dialogs/useEscape.ts'
import { comboLabel } from '@/settings/keyboard/keyCombo.ts'
import { navFooterItems } from '../navigation.ts'
import { useNarrowWindow } from '../layout/useNarrowWindow.ts'
import { useShortcuts } from '../layout/useShortcuts.ts'
import { useNavGroups } from '../useNavGroups.ts'
import { focusRingState } from './focusRing.ts'
import { GardenStageIcon } from './GardenStage.tsx'
import styles from './Sidebar.module.css'
import { SidebarAvatar } from './SidebarAvatar.tsx'
import { SidebarHighlight } from './SidebarHighlight.tsx'
import { SidebarItem } from './SidebarItem.tsx'
import { sidebarPosture, toggledSidebar } from './sidebarMode.ts'
import { moveFocus, useDigitKeys, useDrawerFocus } from './sidebarKeys.ts'
import type { SidebarSignals } from './sidebarSignals.ts'
import { SidebarTop } from './SidebarTop.tsx'
import { useSidebarReveal } from './useSidebarReveal.ts'
import { useSidebarSignals } from './useSidebarSignals.ts'
import { useSidebarTooltip } from './useSidebarTooltip.tsx'

type SidebarProps = {
  readonly drawerOpen?: boolean
  readonly onDrawerChange?: (open: boolean) => void
}

const glyphIcons = { sunrise: Sunrise, sun: Sun, sunset: Sunset, moon: Moon } as const
const [profileItem, groveItem, settingsItem, identityItem] = navFooterItems

const signalOf = (signals: SidebarSignals, id: string) =>
  Object.hasOwn(signals, id) ? signals[id as keyof SidebarSignals] : undefined

/** Something on the page points at the rail and asks it to open. */
function usePeek(): boolean {
  const [peeked, setPeeked] = useState(false)
  useEffect(() => {
    const listener = (event: Event) => setPeeked((event as CustomEvent<unknown>).detail === true)
    window.addEventListener('pellmora:sidebar-peek', listener)
    return () => window.removeEventListener('pellmora:sidebar-peek', listener)
  }, [])
  return peeked
}

export function Sidebar({ drawerOpen = false, onDrawerChange }: SidebarProps) {
  const { settings, updateSettings } = useSettings()
  const { profile } = useProfile()
  const { enabled: rewardsEnabled, ready: rewardsReady, level, balance } = useRewards()
  const grove = useGrove()
  const isRunning = useTimer((timer) => timer.mode === 'running')
  const { minutesLeft, fraction, sessionType } = useTimer((timer) =>
    focusRingState(timer.timeLeft, timer.duration, timer.sessionType),
  )
  const { signals, glyph, bloomed } = useSidebarSignals()
  const { pathname } = useLocation()
  const narrow = useNarrowWindow()
  const peeked = usePeek()
  const root = useRef<HTMLElement>(null)

  const { mode, pinned, showCounts } = settings.sidebar
  const reveal = useSidebarReveal({ mode, pinned, narrow })
  const { expanded, hidden, room } = sidebarPosture({
    mode,
    pinned,
    narrow,
    drawerOpen,
    peeked,
    hovered: reveal.hovered,
    revealed: reveal.revealed,
  })
  const tooltip = useSidebarTooltip(expanded, pathname)

  const groups = useNavGroups()
  useDigitKeys(groups.flatMap((group) => group.items))
  useDrawerFocus(drawerOpen, root)

  const closeDrawer = useEffectEvent(() => onDrawerChange?.(false))
  useEffect(() => closeDrawer(), [pathname])

  const toggle = () => {
    if (narrow) onDrawerChange?.(!drawerOpen)
    else updateSettings({ sidebar: toggledSidebar(settings.sidebar) })
  }
  useShortcuts({ toggleSidebar: toggle })
  useEscape(drawerOpen, () => {
    onDrawerChange?.(false)
    reveal.close()
  })

  const { hide } = tooltip
  const onSelect = useCallback(() => {
    hide()
    onDrawerChange?.(false)
  }, [hide, onDrawerChange])

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    // Behind the open drawer the page is dimmed.
    if (drawerOpen) keepTabInside(event, event.currentTarget)
    if (event.key === 'Escape' && (reveal.hovered || reveal.revealed)) {
      event.preventDefault()
      event.stopPropagation()
      reveal.close()
    } else if (!event.ctrlKey && !event.altKey && !event.metaKey) {
      moveFocus(event)
    }
  }

  const ring = useMemo(
    () => (isRunning ? { minutesLeft, fraction, sessionType } : null),
    [isRunning, minutesLeft, fraction, sessionType],
  )
  const avatar = useMemo(() => <SidebarAvatar profile={profile} />, [profile])
  const plant = useMemo(() => <GardenStageIcon blooms={bloomed} />, [bloomed])
  const coins = useMemo(
    () => (
      <>
        {balance}
        <span className="visually-hidden"> coins</span>
      </>
    ),
    [balance],
  )
  const shared = { showCount: showCounts, handlersFor: tooltip.handlersFor, onSelect }

  return (
    <div className={styles.slot} data-room={room}>
      {drawerOpen && <div className={styles.backdrop} onClick={() => onDrawerChange?.(false)} />}
      {mode === 'auto' && !narrow && hidden && <div className={styles.edge} {...reveal.edgeHandlers} />}
      <nav
        ref={root}
        className={styles.sidebar}
        aria-label="Main"
        data-tour="sidebar"
        data-expanded={expanded || undefined}
        data-floating={(expanded && room !== 'wide') || undefined}
        data-hidden={hidden || undefined}
        data-focus-session={(isRunning && sessionType === 'focus') || undefined}
        inert={hidden}
        onKeyDown={onKeyDown}
        {...reveal.sidebarHandlers}
      >
        <SidebarTop
          expanded={expanded}
          narrow={narrow}
          mode={mode}
          pinned={pinned}
          toggleKeys={comboLabel(settings.shortcuts.toggleSidebar)}
          onToggle={toggle}
          onSelect={onSelect}
        />
        <div className={styles.groups}>
          <SidebarHighlight pathname={pathname} groups={groups} />
          {groups.map((group) => (
            <section key={group.id} data-tour={`group-${group.id}`} aria-label={group.label ?? undefined}>
              {group.label && (
                <h2 className={`caption ${styles.groupName}`} aria-hidden>
                  <span>{group.label}</span>
                </h2>
              )}
              {group.items.map((item) => (
                <SidebarItem
                  key={item.id}
                  item={item}
                  icon={item.live === 'glyph' ? glyphIcons[glyph] : undefined}
                  ring={item.live === 'ring' ? ring : null}
                  signal={signalOf(signals, item.id)}
                  {...shared}
                />
              ))}
            </section>
          ))}
        </div>
        <div className={styles.footer}>
          {rewardsEnabled && rewardsReady && (
            <SidebarItem
              item={identityItem}
              picture={plant}
              label={`Level ${level.level}, ${level.title}`}
              meta={coins}
              reason={countLabel(balance, 'coin')}
              {...shared}
            />
          )}
          <SidebarItem item={profileItem} picture={avatar} {...shared} />
          {grove.available && grove.enabled && (
            <SidebarItem item={groveItem} signal={signals.grove} {...shared} />
          )}
          <SidebarItem item={settingsItem} {...shared} />
        </div>
      </nav>
      {tooltip.element}
    </div>
  )
}
