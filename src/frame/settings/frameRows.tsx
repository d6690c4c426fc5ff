import { introSeen } from '@/habits/page/habitsValues.ts'
import { SettingSwitch } from '@/settings/rows/controls.tsx'
import type { SettingEntry, SettingKit } from '@/settings/rows/settingEntry.ts'
import { AboutCard } from './AboutCard.tsx'
import { HelpList } from './HelpList.tsx'

export function extensionRows({ section, patch, ofFields }: SettingKit): SettingEntry[] {
  const showsExtensions = section('sidebar').showExtensions !== false
  return [
    {
      id: 'ext-sidebar',
      group: 'sections',
      title: 'Extensions in the sidebar',
      desc: 'Show the Extensions page (coming soon) in the sidebar. Hiding it only removes the menu item.',
      keywords: 'extensions sidebar hide show coming soon plugins add-ons',
      control: (
        <SettingSwitch
          label="Extensions in the sidebar"
          checked={showsExtensions}
          onChange={(showExtensions) => patch('sidebar', { showExtensions })}
        />
      ),
      ...ofFields('sidebar', 'showExtensions'),
    },
  ]
}

export const helpRows = ({ navigate }: SettingKit): SettingEntry[] => [
  {
    id: 'help',
    group: 'help',
    title: 'How each section works',
    desc: 'A line on every section. Click one to open it.',
    keywords: 'help guide how tutorial sections learn',
    full: true,
    control: (
      <HelpList
        navigate={navigate}
        onReplayHabits={() => {
          introSeen.set(false)
          navigate('/habits')
        }}
      />
    ),
    changed: false,
  },
  {
    id: 'about',
    group: 'help',
    title: 'About',
    desc: '',
    keywords: 'about version credits app',
    full: true,
    control: <AboutCard />,
    changed: false,
  },
]
