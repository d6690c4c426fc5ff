import type { AppSettings } from '@/settings/settings.ts'
import {
  BookOpen,
  Cloud,
  FileText,
  KeyRound,
  LogIn,
  LogOut,
  Play,
  Plus,
  RefreshCw,
  Settings,
  UserPlus,
  type IconComponent,
} from '@/ui/icons/icons.tsx'
import { comboLabel } from '@/settings/keyboard/keyCombo.ts'
import { navFooterItems, type NavItem } from '../navigation.ts'

type Target =
  | { readonly to: string; readonly state?: unknown; readonly run?: undefined }
  | { readonly run: () => unknown; readonly to?: undefined }

export type PaletteItem = Target & {
  readonly id: string
  readonly label: string
  readonly icon: IconComponent
  /** A key combination, as in "Ctrl+1". */
  readonly shortcut?: string
  readonly hint?: string
  /** The text that the search looks in. */
  readonly hay: string
}

export type PaletteGroup = {
  readonly id: 'go' | 'do' | 'settings'
  readonly label: string
  readonly items: readonly PaletteItem[]
}

/** `words` are found as well as the label. */
const item = (
  id: string,
  label: string,
  icon: IconComponent,
  words: string,
  target: Target & { readonly shortcut?: string },
): PaletteItem => ({ id, label, icon, hay: `${label.toLowerCase()} ${words}`, ...target })

const withShortcut = (shortcut: string): { readonly shortcut?: string } => (shortcut ? { shortcut } : {})

type GoInputs = {
  readonly screens: readonly NavItem[]
  readonly groveOn: boolean
  readonly shortcuts: AppSettings['shortcuts'] | undefined
}

const goTo = ({ id, label, icon, words, to }: NavItem, shortcut = '') =>
  item(`go-${id}`, label, icon, words, { to, ...withShortcut(shortcut) })

const [profile, grove, settings] = navFooterItems

export function goItems({ screens, groveOn, shortcuts }: GoInputs): PaletteItem[] {
  return [
    ...screens.map((screen) => goTo(screen, screen.shortcut ? `Ctrl+${screen.shortcut}` : '')),
    goTo(profile, comboLabel(shortcuts?.goToProfile)),
    ...(groveOn ? [goTo({ ...grove, label: 'Open Grove' })] : []),
    goTo(settings, comboLabel(shortcuts?.goToSettings)),
  ]
}

type DoInputs = {
  readonly groveOn: boolean
  readonly shortcuts: AppSettings['shortcuts'] | undefined
  readonly account: {
    readonly available: boolean
    readonly signedIn: boolean
    readonly syncOn: boolean
    openAccount(view: 'signin' | 'signup'): void
    signOut(): unknown
    syncNow(): unknown
    goToSyncSettings(row: string): void
  }
  readonly startTour: () => void
  /** When the rows were built: the focus screen acts once for each such time. */
  readonly timestamp: number
}

export function doItems({ groveOn, shortcuts, account, startTour, timestamp }: DoInputs): PaletteItem[] {
  const { available, signedIn, syncOn } = account
  const items: readonly (PaletteItem | false)[] = [
    item('do-task', 'New task', Plus, 'add create todo', { to: '/tasks?new=1' }),
    item('do-focus', 'Start focus', Play, 'timer session pomodoro begin', {
      to: '/focus',
      state: { autoStart: true, timestamp },
      ...withShortcut(comboLabel(shortcuts?.startTimer)),
    }),
    item('do-capture', 'Quick capture', FileText, 'note inbox jot write idea', { to: '/notes?capture=1' }),
    item('do-diary', 'New diary entry', BookOpen, 'journal write', { to: '/diary?new=free' }),
    groveOn &&
      item('do-grove-add', 'Add a friend by grove code', UserPlus, 'grow with people', {
        to: '/grove?add=1',
      }),
    groveOn &&
      item('do-grove-code', 'Show my grove code', KeyRound, 'share friend code', { to: '/grove?code=1' }),
    item('do-tour', 'Take the tour', Play, 'onboarding welcome help intro guide walkthrough', {
      run: startTour,
    }),
    available &&
      signedIn &&
      syncOn &&
      item('do-syncnow', 'Sync now', RefreshCw, 'cloud refresh save', { run: () => account.syncNow() }),
    available &&
      signedIn &&
      item('do-syncsettings', 'Account & sync settings', Cloud, 'cloud diary passphrase email', {
        run: () => account.goToSyncSettings('account'),
      }),
    available &&
      signedIn &&
      item('do-signout', 'Sign out', LogOut, 'log out logout account', { run: () => account.signOut() }),
    available &&
      !signedIn &&
      item('do-signin', 'Sign in', LogIn, 'log in login account sync', {
        run: () => account.openAccount('signin'),
      }),
    available &&
      !signedIn &&
      item('do-signup', 'Create account', UserPlus, 'sign up register new account sync', {
        run: () => account.openAccount('signup'),
      }),
    item('do-settings', 'Open settings', Settings, 'preferences', {
      to: '/settings',
      ...withShortcut(comboLabel(shortcuts?.goToSettings)),
    }),
  ]
  return items.filter((entry) => entry !== false)
}
