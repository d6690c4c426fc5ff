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
  readonly to: string
  readonly icon: IconComponent
  /** Current only on exactly its own route. */
  readonly end?: true
  readonly live?: 'glyph' | 'ring'
  readonly needs?: 'rewards' | 'extensions'
  readonly soon?: true
  /** The digit that opens it together with Ctrl. */
  readonly shortcut?: number
}

export type NavGroup = {
  readonly id: string
  readonly label: string | null
  readonly items: readonly NavItem[]
}

export const navGroups: readonly NavGroup[] = [
  {
    id: 'today',
    label: null,
    items: [{ id: 'today', label: 'Today', to: '/', icon: Sun, end: true, live: 'glyph' }],
  },
  {
    id: 'do',
    label: 'Do',
    items: [
      { id: 'tasks', label: 'Tasks', to: '/tasks', icon: CheckSquare },
      { id: 'focus', label: 'Focus', to: '/focus', icon: Clock, live: 'ring' },
      { id: 'calendar', label: 'Calendar', to: '/calendar', icon: Calendar },
    ],
  },
  {
    id: 'grow',
    label: 'Grow',
    items: [
      { id: 'goals', label: 'Goals', to: '/goals', icon: Target },
      { id: 'habits', label: 'Habits', to: '/habits', icon: Repeat },
    ],
  },
  {
    id: 'reflect',
    label: 'Reflect',
    items: [
      { id: 'notes', label: 'Notes', to: '/notes', icon: FileText },
      { id: 'diary', label: 'Diary', to: '/diary', icon: BookOpen },
    ],
  },
  {
    id: 'recharge',
    label: 'Recharge',
    items: [
      { id: 'wellness', label: 'Wellness', to: '/wellness', icon: Heart },
      { id: 'momentum', label: 'Momentum', to: '/momentum', icon: Trophy, needs: 'rewards' },
    ],
  },
  {
    id: 'tools',
    label: 'Your tools',
    items: [
      {
        id: 'extensions',
        label: 'Extensions',
        to: '/extensions',
        icon: Puzzle,
        soon: true,
        needs: 'extensions',
      },
    ],
  },
]

export const navFooterItems: readonly NavItem[] = [
  { id: 'profile', label: 'Profile', to: '/profile', icon: User },
  { id: 'grove', label: 'Grove', to: '/grove', icon: Trees },
  { id: 'settings', label: 'Settings', to: '/settings', icon: Settings },
  { id: 'momentum-footer', label: 'Momentum', to: '/momentum', icon: Trophy },
]

type NavChoice = { readonly rewardsEnabled?: boolean; readonly showExtensions?: boolean }

/** The groups as the user has them now; the first nine items carry their Ctrl digit. */
export function buildNavGroups({ rewardsEnabled = true, showExtensions = true }: NavChoice = {}): NavGroup[] {
  let number = 0
  const numbered = (item: NavItem): NavItem => {
    number += 1
    return number <= 9 ? { ...item, shortcut: number } : item
  }
  return navGroups
    .map((group) => ({
      ...group,
      items: group.items
        .filter((item) =>
          item.needs === 'rewards' ? rewardsEnabled : item.needs !== 'extensions' || showExtensions,
        )
        .map(numbered),
    }))
    .filter((group) => group.items.length > 0)
}

export const flatNavItems = (choice?: NavChoice): NavItem[] =>
  buildNavGroups(choice).flatMap((group) => group.items)

/** A screen is current on its own route and on those below it. */
export const isCurrentItem = ({ to, end }: Pick<NavItem, 'to' | 'end'>, pathname: string): boolean =>
  pathname === to || (!end && pathname.startsWith(`${to}/`))

const allItems: readonly NavItem[] = [...flatNavItems(), ...navFooterItems]

/** The name of each screen's route, for the breadcrumb. */
export const routeLabels: Readonly<Record<string, string>> = Object.fromEntries(
  allItems.map(({ to, label }) => [to, label]),
)

export const navItem = (id: string): NavItem | undefined => allItems.find((item) => item.id === id)
