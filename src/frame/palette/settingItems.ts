import { buildSettingEntries, type AllInputs } from '../settings/settingEntries.tsx'
import { settingsGroups } from '@/settings/rows/settingsGroups.ts'
import { Sliders } from '@/ui/icons/icons.tsx'
import type { PaletteItem } from './paletteItems.ts'

type Readable = Pick<
  AllInputs,
  | 'settings'
  | 'updateSettings'
  | 'theme'
  | 'setTheme'
  | 'accent'
  | 'setAccent'
  | 'customAccent'
  | 'grove'
  | 'navigate'
>

const nothing = () => {}

/** Every row of the settings page as something to jump to. Loaded apart: it carries all the page's controls. */
export const settingItems = (inputs: Readable): PaletteItem[] =>
  buildSettingEntries({
    ...inputs,
    notify: nothing,
    setDuration: nothing,
    launch: { supported: false, enabled: false },
    onLaunch: nothing,
    addTrack: nothing as unknown as AllInputs['addTrack'],
    removeTrack: nothing as unknown as AllInputs['removeTrack'],
  }).map(({ id, group, title, keywords }) => ({
    id: `set-${id}`,
    label: title,
    hint: settingsGroups.find((entry) => entry.id === group)?.label ?? '',
    icon: Sliders,
    to: `/settings?row=${encodeURIComponent(id)}`,
    hay: `${title} ${keywords}`.toLowerCase(),
  }))
