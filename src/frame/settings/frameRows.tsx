import { introSeen } from '@/habits/page/habitsValues.ts'
import { inGroup, type SettingEntry, type SettingKit } from '@/settings/rows/settingEntry.ts'
import { AboutCard } from './AboutCard.tsx'
import { HelpList } from './HelpList.tsx'
import { switchRow } from '@/settings/rows/valueRows.tsx'

export function extensionRows({ field }: SettingKit): SettingEntry[] {
  return [
    {
      id: 'ext-sidebar',
      group: 'sections',
      title: 'Extensions in the sidebar',
      desc: 'Show the Extensions page (coming soon) in the sidebar. Hiding it only removes the menu item.',
      keywords: 'extensions sidebar hide show coming soon plugins add-ons',
      ...switchRow(field('sidebar', 'showExtensions'), 'Extensions in the sidebar'),
    },
  ]
}

export const helpRows = ({ navigate }: SettingKit): SettingEntry[] =>
  inGroup('help', [
    {
      id: 'help',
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
    },
    {
      id: 'about',
      title: 'About',
      desc: '',
      keywords: 'about version credits app',
      full: true,
      control: <AboutCard />,
    },
  ])
