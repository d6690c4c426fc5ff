import type { ReactNode } from 'react'
import type { ToastOptions, ToastType } from '@/ui/toasts/toasts.tsx'
import type { SettingsValue } from '../SettingsProvider.tsx'
import type { EntryBlocks } from './entryBlocks.tsx'
import type { SettingsGroupId } from './settingsGroups.ts'
import type { ThemeValue } from '../theme.tsx'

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
export type SettingInputs = Pick<SettingsValue, 'settings' | 'updateSettings' | 'addTrack' | 'removeTrack'> &
  Pick<ThemeValue, 'theme' | 'setTheme' | 'accent' | 'setAccent' | 'customAccent'> & {
    readonly notify: Notify
    readonly navigate: (route: string) => unknown
  }

/** What a feature needs to build its rows. */
export type SettingKit = SettingInputs & EntryBlocks

/** A row that shows its default has nothing to reset. */
export const withoutIdleReset = ({ reset, ...entry }: SettingEntry): SettingEntry =>
  entry.changed && reset ? { ...entry, reset } : entry

/** A row that says nothing of a change has no default to differ from. */
export const inGroup = (
  group: SettingsGroupId,
  rows: readonly (Omit<SettingEntry, 'group' | 'changed'> & { readonly changed?: boolean })[],
): SettingEntry[] => rows.map((row) => ({ changed: false, ...row, group }))
