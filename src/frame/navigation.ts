import {
  BookOpen,
  Calendar,
  CheckSquare,
  Clock,
  FileText,
  Heart,
  Puzzle,
  Repeat,
  Settings,
  Sun,
  Target,
  Trees,
  Trophy,
  User,
  type IconComponent,
} from '@/ui/icons/icons.tsx'

/** One table of screens: the sidebar, the breadcrumb and the palette are all drawn from it. */
export type NavItem = {
  readonly id: string
  readonly label: string
  /** The palette finds it by these, too. */
  readonly words: string
  readonly to: string
  readonly icon: IconComponent
  /** Current only on exactly its own route. */
  readonly end?: true
  readonly live?: 'glyph' | 'ring'
  /** Missing for a screen that always stands there. */
  readonly isShown?: (choice: Required<NavChoice>) => boolean
  readonly soon?: true
  /** The digit that opens it together with Ctrl. It stays when screens come or go. */
  readonly shortcut?: number
}

/** What the user has switched on. */
export type NavChoice = { readonly rewardsEnabled?: boolean; readonly showExtensions?: boolean }

export type NavGroup = {
  readonly id: string
  readonly label: string | null
  readonly items: readonly NavItem[]
}

const momentum: NavItem = {
  id: 'momentum',
  label: 'Momentum',
  words: 'coins rewards level garden room',
  to: '/momentum',
  icon: Trophy,
  isShown: (choice) => choice.rewardsEnabled,
}

export const navGroups: readonly NavGroup[] = [
  {
    id: 'today',
    label: null,
    items: [
      {
        id: 'today',
        label: 'Today',
        words: 'home dashboard overview',
        to: '/',
        icon: Sun,
        end: true,
        live: 'glyph',
        shortcut: 1,
      },
    ],
  },
  {
    id: 'do',
    label: 'Do',
    items: [
      {
        id: 'tasks',
        label: 'Tasks',
        words: 'todo to-do checklist',
        to: '/tasks',
        icon: CheckSquare,
        shortcut: 2,
      },
      {
        id: 'focus',
        label: 'Focus',
        words: 'timer pomodoro deep work',
        to: '/focus',
        icon: Clock,
        live: 'ring',
        shortcut: 3,
      },
      {
        id: 'calendar',
        label: 'Calendar',
        words: 'schedule events agenda',
        to: '/calendar',
        icon: Calendar,
        shortcut: 4,
      },
    ],
  },
  {
    id: 'grow',
    label: 'Grow',
    items: [
      { id: 'goals', label: 'Goals', words: 'projects plan', to: '/goals', icon: Target, shortcut: 5 },
      { id: 'habits', label: 'Habits', words: 'routine streak', to: '/habits', icon: Repeat, shortcut: 6 },
    ],
  },
  {
    id: 'reflect',
    label: 'Reflect',
    items: [
      {
        id: 'notes',
        label: 'Notes',
        words: 'inbox capture write',
        to: '/notes',
        icon: FileText,
        shortcut: 7,
      },
      {
        id: 'diary',
        label: 'Diary',
        words: 'journal reflect mood',
        to: '/diary',
        icon: BookOpen,
        shortcut: 8,
      },
    ],
  },
  {
    id: 'recharge',
    label: 'Recharge',
    items: [
      {
        id: 'wellness',
        label: 'Wellness',
        words: 'breathe rest break health',
        to: '/wellness',
        icon: Heart,
        shortcut: 9,
      },
      momentum,
    ],
  },
  {
    id: 'tools',
    label: 'Your tools',
    items: [
      {
        id: 'extensions',
        label: 'Extensions',
        words: 'plugins add-ons tools',
        to: '/extensions',
        icon: Puzzle,
        soon: true,
        isShown: (choice) => choice.showExtensions,
      },
    ],
  },
]

export const navFooterItems = [
  { id: 'profile', label: 'Profile', words: 'me account', to: '/profile', icon: User },
  { id: 'grove', label: 'Grove', words: 'friends people social buddies grow', to: '/grove', icon: Trees },
  { id: 'settings', label: 'Settings', words: 'preferences options', to: '/settings', icon: Settings },
  { ...momentum, id: 'momentum-footer' },
] as const satisfies readonly NavItem[]

/** The groups as the user has them now. */
export const buildNavGroups = ({
  rewardsEnabled = true,
  showExtensions = true,
}: NavChoice = {}): readonly NavGroup[] =>
  navGroups
    .map((group) => ({
      ...group,
      items: group.items.filter(({ isShown }) => isShown?.({ rewardsEnabled, showExtensions }) ?? true),
    }))
    .filter((group) => group.items.length > 0)

export const flatNavItems = (choice?: NavChoice): NavItem[] =>
  buildNavGroups(choice).flatMap((group) => group.items)

/** A screen is current on its own route and on those below it. */
export const isCurrentItem = ({ to, end }: Pick<NavItem, 'to' | 'end'>, pathname: string): boolean =>
  pathname === to || (!end && pathname.startsWith(`${to}/`))

/** The name of each screen's route, for the breadcrumb. */
export const routeLabels: Readonly<Record<string, string>> = Object.fromEntries(
  [...flatNavItems(), ...navFooterItems].map(({ to, label }) => [to, label]),
)
