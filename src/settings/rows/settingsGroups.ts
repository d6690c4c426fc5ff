import {
  Bell,
  Cloud,
  Keyboard,
  LayoutGrid,
  LifeBuoy,
  ShieldCheck,
  Sliders,
  Sparkles,
  Timer,
  Trees,
  Volume2,
  type IconComponent,
} from '@/ui/icons/icons.tsx'
import type { AppSettings } from '../settings.ts'

export type SettingsGroupId =
  | 'general'
  | 'sound'
  | 'account'
  | 'grove'
  | 'focus'
  | 'notifications'
  | 'sections'
  | 'keyboard'
  | 'ai'
  | 'data'
  | 'help'

export type SettingsGroup = {
  readonly id: SettingsGroupId
  readonly label: string
  readonly icon: IconComponent
  /** The line under the heading. */
  readonly blurb: string
  /** What "Reset this section" puts back. `sidebar` stands in two groups, and either one resets all of it. */
  readonly resetKeys: readonly (keyof AppSettings)[]
  /** The reset also covers theme and accent, which are no part of the settings object. */
  readonly resetTheme?: true
}

/** In page order, which is also the order of search results. */
export const settingsGroups: readonly SettingsGroup[] = [
  {
    id: 'general',
    label: 'General',
    icon: Sliders,
    blurb: 'Look, clock and how the app starts.',
    resetKeys: ['general', 'startup', 'sidebar'],
    resetTheme: true,
  },
  {
    id: 'sound',
    label: 'Sound',
    icon: Volume2,
    blurb:
      'Soft, playful sounds made in the app. Quiet in quiet hours, and during a focus session only the timer sounds play.',
    resetKeys: ['soundEnabled', 'soundVolume', 'soundCategories'],
  },
  {
    id: 'account',
    label: 'Account & sync',
    icon: Cloud,
    blurb: 'An optional account, to keep your devices in step. Everything stays on this PC unless you sync.',
    resetKeys: [],
  },
  {
    id: 'grove',
    label: 'Grove',
    icon: Trees,
    blurb: 'Grow alongside a few friends. Optional, private by default, and it needs a free account.',
    resetKeys: ['grove'],
  },
  {
    id: 'focus',
    label: 'Focus & breaks',
    icon: Timer,
    blurb: 'Timer lengths, music, and reminders to rest.',
    resetKeys: ['timer', 'isMusicEnabled', 'musicVolume', 'focusLines', 'wellness'],
  },
  {
    id: 'notifications',
    label: 'Notifications',
    icon: Bell,
    blurb: 'What may interrupt you, and when it may not.',
    resetKeys: [
      'notificationsEnabled',
      'taskNotificationMinutes',
      'motivationalNotificationsEnabled',
      'motivationalNotificationInterval',
      'notifyAboutHabits',
      'notifyAboutFocusTasks',
      'notifyAboutGoals',
      'notifications',
    ],
  },
  {
    id: 'sections',
    label: 'Sections',
    icon: LayoutGrid,
    blurb: 'Options for Tasks, Calendar, Dashboard and more.',
    resetKeys: [
      'autoDeleteDoneTasks',
      'autoDeleteDoneTasksHours',
      'calendar',
      'dashboardWidgets',
      'dashboardOrder',
      'momentum',
      'sidebar',
    ],
  },
  {
    id: 'keyboard',
    label: 'Keyboard',
    icon: Keyboard,
    blurb: 'Shortcuts, all of them yours to change.',
    resetKeys: ['shortcuts', 'notes'],
  },
  {
    id: 'ai',
    label: 'AI assistant',
    icon: Sparkles,
    blurb: 'Where the assistant connects.',
    resetKeys: ['aiEndpoint'],
  },
  {
    id: 'data',
    label: 'Privacy & data',
    icon: ShieldCheck,
    blurb: 'Your data lives on this computer. Back it up or take it with you.',
    resetKeys: [],
  },
  {
    id: 'help',
    label: 'Help & about',
    icon: LifeBuoy,
    blurb: 'How each section works, and what version you have.',
    resetKeys: [],
  },
]
