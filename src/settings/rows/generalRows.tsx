import type { LaunchAtLogin } from '@bridge/appBridge.ts'
import { systemName } from '@/platform/index.ts'
import { AccentPicker } from '../look/AccentPicker.tsx'
import { defaultAccentId } from '../accents.ts'
import { SettingSegmented, SettingSwitch } from './controls.tsx'
import type { SettingEntry, SettingKit } from './settingEntry.ts'

export const lookRows = ({
  theme,
  setTheme,
  accent,
  setAccent,
  customAccent,
}: SettingKit): SettingEntry[] => [
  {
    id: 'theme',
    group: 'general',
    title: 'Appearance',
    desc: `Dark, light, or match ${systemName} automatically.`,
    keywords: 'theme dark light mode night system windows linux mac',
    control: (
      <SettingSegmented
        label="Appearance"
        value={theme}
        options={[
          { value: 'dark', label: 'Dark' },
          { value: 'light', label: 'Light' },
          { value: 'system', label: `Match ${systemName}` },
        ]}
        onChange={setTheme}
      />
    ),
    changed: theme !== 'dark',
    reset: () => setTheme('dark'),
  },
  {
    id: 'accent',
    group: 'general',
    title: 'Accent theme',
    desc: 'The color buttons, links and highlights take across the app. Every option stays readable.',
    keywords: 'accent color colour theme palette anime movie series custom',
    full: true,
    control: <AccentPicker accent={accent} customAccent={customAccent} onPick={setAccent} />,
    changed: accent !== defaultAccentId,
    reset: () => setAccent(defaultAccentId),
  },
]

export function generalRows(
  launch: LaunchAtLogin,
  onLaunch: (on: boolean) => void,
  { section, patch, ofFields }: SettingKit,
): SettingEntry[] {
  const general = section('general')
  const sidebar = section('sidebar')
  return [
    {
      id: 'timefmt',
      group: 'general',
      title: 'Clock',
      desc: 'How times look in the Calendar.',
      keywords: 'time format 12 24 hour clock am pm',
      control: (
        <SettingSegmented
          label="Clock"
          value={general.timeFormat}
          options={[
            { value: '12', label: '12-hour' },
            { value: '24', label: '24-hour' },
          ]}
          onChange={(timeFormat) => patch('general', { timeFormat })}
        />
      ),
      ...ofFields('general', 'timeFormat'),
    },
    {
      id: 'weekstart',
      group: 'general',
      title: 'Week starts on',
      desc: 'The first day of the week in the Calendar.',
      keywords: 'week start monday sunday first day calendar',
      control: (
        <SettingSegmented
          label="Week starts on"
          value={general.weekStartsOn}
          options={[
            { value: 1, label: 'Monday' },
            { value: 0, label: 'Sunday' },
          ]}
          onChange={(weekStartsOn) => patch('general', { weekStartsOn })}
        />
      ),
      ...ofFields('general', 'weekStartsOn'),
    },
    {
      id: 'sidebar-mode',
      group: 'general',
      title: 'Sidebar style',
      desc: 'A slim rail that widens when you rest the pointer on it, a full sidebar that stays open, or one that hides until you touch the left edge. Ctrl+B pins it open.',
      keywords: 'sidebar menu navigation rail expanded auto hide pin side bar',
      control: (
        <SettingSegmented
          label="Sidebar style"
          value={sidebar.mode}
          options={[
            { value: 'rail', label: 'Rail' },
            { value: 'expanded', label: 'Always expanded' },
            { value: 'auto', label: 'Auto-hide' },
          ]}
          onChange={(mode) => patch('sidebar', { mode })}
        />
      ),
      ...ofFields('sidebar', 'mode'),
    },
    {
      id: 'sidebar-counts',
      group: 'general',
      title: 'Show counts in the sidebar',
      desc: 'Show a number instead of a soft dot when something needs you now. Off keeps the sidebar calm.',
      keywords: 'sidebar counts numbers badges dots notifications',
      control: (
        <SettingSwitch
          label="Show counts in the sidebar"
          checked={sidebar.showCounts === true}
          onChange={(showCounts) => patch('sidebar', { showCounts })}
        />
      ),
      ...ofFields('sidebar', 'showCounts'),
    },
    {
      id: 'spellcheck',
      group: 'general',
      title: 'Underline spelling mistakes',
      desc: `Red underlines from ${systemName} spell check in Notes and Diary.`,
      keywords: 'spellcheck spell check spelling red underline squiggle typo notes diary writing',
      control: (
        <SettingSwitch
          label="Underline spelling mistakes"
          checked={section('writing').spellcheck === true}
          onChange={(spellcheck) => patch('writing', { spellcheck })}
        />
      ),
      changed: section('writing').spellcheck === true,
    },
    {
      id: 'login',
      group: 'general',
      title: `Open Pellmora when I sign in to ${systemName}`,
      desc: launch.supported
        ? 'Starts the app in the background when your computer starts.'
        : 'Available in the installed app (not in development).',
      keywords: 'startup start login windows linux mac boot autostart',
      control: (
        <SettingSwitch
          label="Open at sign-in"
          checked={launch.enabled}
          disabled={!launch.supported}
          onChange={onLaunch}
        />
      ),
      changed: launch.enabled,
      reset: () => onLaunch(false),
    },
  ]
}
