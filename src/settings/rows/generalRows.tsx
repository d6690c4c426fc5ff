import type { LaunchAtLogin } from '@bridge/appBridge.ts'
import { systemName } from '@/platform/index.ts'
import { AccentPicker } from '../look/AccentPicker.tsx'
import { defaultAccentId } from '../accents.ts'
import { SettingSegmented, SettingSwitch } from './controls.tsx'
import { inGroup, type SettingEntry, type SettingKit } from './settingEntry.ts'
import { switchRow, choiceRow } from './valueRows.tsx'

export const lookRows = ({ theme, setTheme, accent, setAccent, customAccent }: SettingKit): SettingEntry[] =>
  inGroup('general', [
    {
      id: 'theme',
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
      title: 'Accent theme',
      desc: 'The color buttons, links and highlights take across the app. Every option stays readable.',
      keywords: 'accent color colour theme palette anime movie series custom',
      full: true,
      control: <AccentPicker accent={accent} customAccent={customAccent} onPick={setAccent} />,
      changed: accent !== defaultAccentId,
      reset: () => setAccent(defaultAccentId),
    },
  ])

export function generalRows(
  launch: LaunchAtLogin,
  onLaunch: (on: boolean) => void,
  { field }: SettingKit,
): SettingEntry[] {
  const spellcheck = switchRow(field('writing', 'spellcheck'), 'Underline spelling mistakes')
  return inGroup('general', [
    {
      id: 'timefmt',
      title: 'Clock',
      desc: 'How times look in the Calendar.',
      keywords: 'time format 12 24 hour clock am pm',
      ...choiceRow(field('general', 'timeFormat'), 'Clock', [
        { value: '12', label: '12-hour' },
        { value: '24', label: '24-hour' },
      ]),
    },
    {
      id: 'weekstart',
      title: 'Week starts on',
      desc: 'The first day of the week in the Calendar.',
      keywords: 'week start monday sunday first day calendar',
      ...choiceRow(field('general', 'weekStartsOn'), 'Week starts on', [
        { value: 1, label: 'Monday' },
        { value: 0, label: 'Sunday' },
      ]),
    },
    {
      id: 'sidebar-mode',
      title: 'Sidebar style',
      desc: 'A slim rail that widens when you rest the pointer on it, a full sidebar that stays open, or one that hides until you touch the left edge. Ctrl+B pins it open.',
      keywords: 'sidebar menu navigation rail expanded auto hide pin side bar',
      ...choiceRow(field('sidebar', 'mode'), 'Sidebar style', [
        { value: 'rail', label: 'Rail' },
        { value: 'expanded', label: 'Always expanded' },
        { value: 'auto', label: 'Auto-hide' },
      ]),
    },
    {
      id: 'sidebar-counts',
      title: 'Show counts in the sidebar',
      desc: 'Show a number instead of a soft dot when something needs you now. Off keeps the sidebar calm.',
      keywords: 'sidebar counts numbers badges dots notifications',
      ...switchRow(field('sidebar', 'showCounts'), 'Show counts in the sidebar'),
    },
    {
      id: 'spellcheck',
      title: 'Underline spelling mistakes',
      desc: `Red underlines from ${systemName} spell check in Notes and Diary.`,
      keywords: 'spellcheck spell check spelling red underline squiggle typo notes diary writing',
      control: spellcheck.control,
      changed: spellcheck.changed,
    },
    {
      id: 'login',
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
  ])
}
