import { SettingSwitch } from '@/settings/rows/controls.tsx'
import type { SettingEntry, SettingKit } from '@/settings/rows/settingEntry.ts'

export function rewardRows({ section, patch, ofFields }: SettingKit): SettingEntry[] {
  const momentum = section('momentum')
  const isGameOff = momentum.enabled === false
  return [
    {
      id: 'momentum',
      group: 'sections',
      title: 'Momentum rewards',
      desc: 'Coins, XP, badges and quests for the work you do. Turn off if you prefer no game layer: your work is never affected.',
      keywords: 'momentum rewards coins xp badges achievements quests game streak freeze',
      control: (
        <SettingSwitch
          label="Momentum rewards"
          checked={!isGameOff}
          onChange={(enabled) => patch('momentum', { enabled })}
        />
      ),
      ...ofFields('momentum', 'enabled'),
    },
    {
      id: 'momentum-toasts',
      group: 'sections',
      title: 'Reward notes',
      desc: 'Small "+5 coins" notes when you finish something.',
      keywords: 'momentum rewards coins toast popup note',
      control: (
        <SettingSwitch
          label="Reward notes"
          checked={momentum.toasts !== false}
          disabled={isGameOff}
          onChange={(toasts) => patch('momentum', { toasts })}
        />
      ),
      ...ofFields('momentum', 'toasts'),
    },
    {
      id: 'momentum-reveals',
      group: 'sections',
      title: 'Reveal moments',
      desc: 'Open new badges from a crate and see streak and XP fill when you visit Momentum.',
      keywords: 'momentum reveal crate chest badge animation streak xp celebrate',
      control: (
        <SettingSwitch
          label="Reveal moments"
          checked={momentum.reveals !== false}
          disabled={isGameOff}
          onChange={(reveals) => patch('momentum', { reveals })}
        />
      ),
      ...ofFields('momentum', 'reveals'),
    },
  ]
}
