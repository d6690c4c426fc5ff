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
  Trees,
  User,
  UserPlus,
  type IconComponent,
} from '@/ui/icons/icons.tsx'
import { comboLabel } from '@/settings/keyboard/keyCombo.ts'
import { flatNavItems } from '../navigation.ts'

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

const navSynonyms: Readonly<Record<string, string>> = {
  today: 'home dashboard overview',
  tasks: 'todo to-do checklist',
  focus: 'timer pomodoro deep work',
  calendar: 'schedule events agenda',
  goals: 'projects plan',
  habits: 'routine streak',
  notes: 'inbox capture write',
  diary: 'journal reflect mood',
  wellness: 'breathe rest break health',
  momentum: 'coins rewards level garden room',
  extensions: 'plugins add-ons tools',
  profile: 'me account',
  grove: 'friends people social buddies grow',
  settings: 'preferences options',
}

const withShortcut = (shortcut: string): { readonly shortcut?: string } => (shortcut ? { shortcut } : {})

type GoInputs = {
  readonly rewardsEnabled: boolean
  readonly showExtensions: boolean
  readonly groveOn: boolean
  readonly shortcuts: AppSettings['shortcuts'] | undefined
}

export function goItems({ rewardsEnabled, showExtensions, groveOn, shortcuts }: GoInputs): PaletteItem[] {
  const screens = flatNavItems({ rewardsEnabled, showExtensions }).map(
    ({ id, label, icon, to, shortcut }): PaletteItem => ({
      id: `go-${id}`,
      label,
      icon,
      to,
      ...withShortcut(shortcut ? `Ctrl+${shortcut}` : ''),
      hay: `${label} ${navSynonyms[id] ?? ''}`,
    }),
  )
  return [
    ...screens,
    {
      id: 'go-profile',
      label: 'Profile',
      icon: User,
      to: '/profile',
      ...withShortcut(comboLabel(shortcuts?.goToProfile)),
      hay: `profile ${navSynonyms.profile}`,
    },
    ...(groveOn
      ? [
          {
            id: 'go-grove',
            label: 'Open Grove',
            icon: Trees,
            to: '/grove',
            hay: `open grove ${navSynonyms.grove}`,
          },
        ]
      : []),
    {
      id: 'go-settings',
      label: 'Settings',
      icon: Settings,
      to: '/settings',
      ...withShortcut(comboLabel(shortcuts?.goToSettings)),
      hay: `settings ${navSynonyms.settings}`,
    },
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
    { id: 'do-task', label: 'New task', icon: Plus, to: '/tasks?new=1', hay: 'new task add create todo' },
    {
      id: 'do-focus',
      label: 'Start focus',
      icon: Play,
      to: '/focus',
      state: { autoStart: true, timestamp },
      ...withShortcut(comboLabel(shortcuts?.startTimer)),
      hay: 'start focus timer session pomodoro begin',
    },
    {
      id: 'do-capture',
      label: 'Quick capture',
      icon: FileText,
      to: '/notes?capture=1',
      hay: 'quick capture note inbox jot write idea',
    },
    {
      id: 'do-diary',
      label: 'New diary entry',
      icon: BookOpen,
      to: '/diary?new=free',
      hay: 'new diary entry journal write',
    },
    groveOn && {
      id: 'do-grove-add',
      label: 'Add a friend by grove code',
      icon: UserPlus,
      to: '/grove?add=1',
      hay: 'add a friend by grove code grow with people',
    },
    groveOn && {
      id: 'do-grove-code',
      label: 'Show my grove code',
      icon: KeyRound,
      to: '/grove?code=1',
      hay: 'show my grove code share friend code',
    },
    {
      id: 'do-tour',
      label: 'Take the tour',
      icon: Play,
      run: startTour,
      hay: 'take the tour onboarding welcome help intro guide walkthrough',
    },
    available &&
      signedIn &&
      syncOn && {
        id: 'do-syncnow',
        label: 'Sync now',
        icon: RefreshCw,
        run: () => account.syncNow(),
        hay: 'sync now cloud refresh save',
      },
    available &&
      signedIn && {
        id: 'do-syncsettings',
        label: 'Account & sync settings',
        icon: Cloud,
        run: () => account.goToSyncSettings('account'),
        hay: 'account & sync settings cloud diary passphrase email',
      },
    available &&
      signedIn && {
        id: 'do-signout',
        label: 'Sign out',
        icon: LogOut,
        run: () => account.signOut(),
        hay: 'sign out log out logout account',
      },
    available &&
      !signedIn && {
        id: 'do-signin',
        label: 'Sign in',
        icon: LogIn,
        run: () => account.openAccount('signin'),
        hay: 'sign in log in login account sync',
      },
    available &&
      !signedIn && {
        id: 'do-signup',
        label: 'Create account',
        icon: UserPlus,
        run: () => account.openAccount('signup'),
        hay: 'create account sign up register new account sync',
      },
    {
      id: 'do-settings',
      label: 'Open settings',
      icon: Settings,
      to: '/settings',
      ...withShortcut(comboLabel(shortcuts?.goToSettings)),
      hay: 'open settings preferences',
    },
  ]
  return items.filter((item) => item !== false)
}
