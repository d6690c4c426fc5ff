import type { QuietHours } from '@/platform/index.ts'
import { defaultSoundCategories, type CueCategory } from '@/sound/cues.ts'
import { defaultTrackRef, type TrackRef, type UserTrack } from '@/sound/tracks.ts'

export type KeyCombo = {
  readonly key: string
  readonly ctrl: boolean
  readonly alt: boolean
  readonly shift: boolean
  readonly meta: boolean
}

const combo = (key: string, modifier: 'ctrl' | 'alt'): KeyCombo => ({
  key,
  ctrl: modifier === 'ctrl',
  alt: modifier === 'alt',
  shift: false,
  meta: false,
})

const defaultShortcuts = {
  toggleSidebar: combo('b', 'ctrl'),
  toggleMusic: combo('m', 'ctrl'),
  startTimer: combo('Enter', 'ctrl'),
  pauseTimer: combo('p', 'ctrl'),
  stopTimer: combo('Escape', 'ctrl'),
  goToDashboard: combo('d', 'alt'),
  goToTasks: combo('t', 'alt'),
  goToGoals: combo('g', 'alt'),
  goToHabits: combo('h', 'alt'),
  goToNotes: combo('n', 'alt'),
  goToCalendar: combo('c', 'alt'),
  goToDiary: combo('j', 'alt'),
  goToWellness: combo('w', 'alt'),
  goToProfile: combo('u', 'alt'),
  goToSettings: combo('s', 'alt'),
}
export type ShortcutName = keyof typeof defaultShortcuts

export type DashboardWidget =
  'dayStrip' | 'dailyProgress' | 'dailyArticle' | 'goals' | 'tasks' | 'habits' | 'notes'
export type CalendarLayer = 'events' | 'tasks' | 'goals' | 'habits' | 'focus' | 'holidays'

export type SidebarSettings = {
  readonly showExtensions: boolean
  readonly mode: 'rail' | 'expanded' | 'auto'
  readonly showCounts: boolean
  readonly pinned: boolean
}

/** What friends may see on the Grove card. */
export type SnapshotField =
  'showUpWeek' | 'shelf' | 'since' | 'focusWeekMinutes' | 'level' | 'identity' | 'habitsWeek'

export type AppSettings = {
  readonly timer: { readonly focus: number; readonly shortBreak: number; readonly longBreak: number }
  readonly soundEnabled: boolean
  /** 0 to 1, like `musicVolume`. */
  readonly soundVolume: number
  readonly soundCategories: Readonly<Record<CueCategory, boolean>>
  readonly taskNotificationMinutes: number
  /** The master switch of every reminder and nudge. */
  readonly notificationsEnabled: boolean
  readonly isMusicEnabled: boolean
  readonly currentTrack: TrackRef
  readonly musicVolume: number
  readonly playlist: readonly UserTrack[]
  /** An action without an entry has no shortcut. */
  readonly shortcuts: Readonly<Partial<Record<ShortcutName, KeyCombo>>>
  readonly dashboardWidgets: Readonly<Record<DashboardWidget, boolean>>
  readonly dashboardOrder: readonly string[]
  readonly sidebar: SidebarSettings
  readonly momentum: { readonly enabled: boolean; readonly toasts: boolean; readonly reveals: boolean }
  readonly grove: {
    readonly enabled: boolean
    readonly nativeNotify: boolean
    readonly visibility: Readonly<Record<SnapshotField, boolean>>
  }
  readonly focusLines: boolean
  readonly motivationalNotificationsEnabled: boolean
  readonly motivationalNotificationInterval: number
  readonly notifyAboutHabits: boolean
  readonly notifyAboutFocusTasks: boolean
  readonly notifyAboutGoals: boolean
  readonly notifications: { readonly quiet: QuietHours }
  readonly autoDeleteDoneTasks: boolean
  readonly autoDeleteDoneTasksHours: number
  readonly aiEndpoint: string
  readonly general: { readonly timeFormat: '12' | '24'; readonly weekStartsOn: 0 | 1 }
  readonly startup: {
    readonly arrival: 'daily' | 'weekdays' | 'off'
    readonly breath: boolean
    readonly identity: boolean
    readonly eveningClose: boolean
  }
  readonly wellness: {
    readonly breaks: { readonly enabled: boolean; readonly everyMin: number }
    readonly windDown: { readonly enabled: boolean; readonly bedtime: string; readonly leadMin: number }
    readonly voice: 'natural' | 'system'
  }
  readonly notes: { readonly captureHotkey: string }
  readonly writing: { readonly spellcheck: boolean }
  readonly calendar: {
    readonly workStart: string
    readonly workEnd: string
    readonly showHolidays: boolean
    readonly layers: Readonly<Record<CalendarLayer, boolean>>
  }
}

export const defaultSettings: AppSettings = {
  timer: { focus: 25, shortBreak: 5, longBreak: 15 },
  soundEnabled: true,
  soundVolume: 0.5,
  soundCategories: defaultSoundCategories,
  taskNotificationMinutes: 60,
  notificationsEnabled: true,
  isMusicEnabled: true,
  currentTrack: defaultTrackRef(),
  musicVolume: 0.5,
  playlist: [],
  shortcuts: defaultShortcuts,
  dashboardWidgets: {
    dayStrip: true,
    dailyProgress: true,
    dailyArticle: true,
    goals: true,
    tasks: true,
    habits: true,
    notes: true,
  },
  dashboardOrder: ['tasks', 'habits', 'dailyProgress', 'goals', 'dailyArticle', 'notes'],
  sidebar: { showExtensions: true, mode: 'rail', showCounts: false, pinned: false },
  momentum: { enabled: true, toasts: true, reveals: true },
  grove: {
    enabled: true,
    nativeNotify: false,
    visibility: {
      showUpWeek: true,
      shelf: true,
      since: true,
      focusWeekMinutes: false,
      level: false,
      identity: false,
      habitsWeek: false,
    },
  },
  focusLines: true,
  motivationalNotificationsEnabled: true,
  motivationalNotificationInterval: 60,
  notifyAboutHabits: true,
  notifyAboutFocusTasks: true,
  notifyAboutGoals: true,
  notifications: { quiet: { enabled: false, from: '22:00', to: '07:00' } },
  autoDeleteDoneTasks: true,
  autoDeleteDoneTasksHours: 1,
  aiEndpoint: 'http://localhost:11434',
  general: { timeFormat: '12', weekStartsOn: 1 },
  startup: { arrival: 'daily', breath: true, identity: true, eveningClose: true },
  wellness: {
    breaks: { enabled: true, everyMin: 50 },
    windDown: { enabled: false, bedtime: '23:00', leadMin: 45 },
    voice: 'natural',
  },
  notes: { captureHotkey: 'CommandOrControl+Shift+Space' },
  writing: { spellcheck: false },
  calendar: {
    workStart: '09:00',
    workEnd: '18:00',
    showHolidays: true,
    layers: { events: true, tasks: true, goals: true, habits: true, focus: true, holidays: true },
  },
}
