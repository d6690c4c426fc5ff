import type { ReactNode } from 'react'
import type { AccountStatus } from '@bridge/status.ts'
import type { GroveValue } from '@/grove/groveStore.tsx'
import type { LaunchAtLogin } from '@bridge/appBridge.ts'
import type { ToastOptions, ToastType } from '@/ui/toasts/toasts.tsx'
import type { SettingsValue } from './SettingsProvider.tsx'
import type { SettingsGroupId } from './settingsGroups.ts'
import type { ThemeValue } from './theme.tsx'

/** One row of the settings page; the command palette searches the same rows. */
export type SettingEntry = {
  /** Unique and stable: links name a row by it. */
  readonly id: string
  readonly group: SettingsGroupId
  readonly title: string
  /** May be empty. */
  readonly desc: string
  /** Search words, separated by blanks. */
  readonly keywords: string
  readonly control: ReactNode
  /** What the row shows differs from its default. */
  readonly changed: boolean
  /** A wide control, standing under the text. */
  readonly full?: true
  /** Only while `changed` is true. */
  readonly reset?: () => void
}

export type Notify = (message: ReactNode, type?: ToastType, options?: ToastOptions) => unknown

/** Who only reads titles and search words (the palette) passes operations that do nothing. */
export type SettingInputs = Pick<SettingsValue, 'settings' | 'updateSettings' | 'removeTrack'> &
  Pick<ThemeValue, 'theme' | 'setTheme' | 'accent' | 'setAccent' | 'customAccent'> & {
    readonly addTrack: SettingsValue['addTrack']
    readonly notify: Notify
    readonly navigate: (route: string) => unknown
    /** Minutes of the focus timer. */
    readonly setDuration: (minutes: number) => void
    readonly launch: LaunchAtLogin
    readonly onLaunch: (on: boolean) => void
    /** Missing counts as signed out. */
    readonly account?: AccountStatus
    readonly grove: GroveValue
  }
