/*
 * Describes the three switches for rewards in the settings: the whole game layer, its small notes
 * and its reveal moments. The search words and texts stand beside each switch, and the last two
 * depend on the first.
 */
import { inGroup, type SettingEntry, type SettingKit } from '@/settings/rows/settingEntry.ts'
import { switchRow } from '@/settings/rows/valueRows.tsx'

export function rewardRows({ section, field }: SettingKit): SettingEntry[] {
  const momentum = section('momentum')
  // Only an explicit `false` counts as off, so a missing value leaves the other two switches
  // usable. They are passed this flag; their own values are not changed here.
  const isGameOff = momentum.enabled === false
  return inGroup('sections', [
    {
      id: 'momentum',
      title: 'Momentum rewards',
      desc: 'Coins, XP, badges and quests for the work you do. Turn off if you prefer no game layer: your work is never affected.',
      keywords: 'momentum rewards coins xp badges achievements quests game streak freeze',
      ...switchRow(field('momentum', 'enabled'), 'Momentum rewards'),
    },
    {
      id: 'momentum-toasts',
      title: 'Reward notes',
      desc: 'Small "+5 coins" notes when you finish something.',
      keywords: 'momentum rewards coins toast popup note',
      ...switchRow(field('momentum', 'toasts'), 'Reward notes', isGameOff),
    },
    {
      id: 'momentum-reveals',
      title: 'Reveal moments',
      desc: 'Open new badges from a crate and see streak and XP fill when you visit Momentum.',
      keywords: 'momentum reveal crate chest badge animation streak xp celebrate',
      ...switchRow(field('momentum', 'reveals'), 'Reveal moments', isGameOff),
    },
  ])
}
