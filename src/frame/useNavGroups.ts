import { useMemo } from 'react'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { sameCombo } from '@/settings/keyboard/keyCombo.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { buildNavGroups, type NavGroup } from './navigation.ts'

/** The screens that the sidebar and the palette offer now. A digit that the user has given to a shortcut is not theirs. */
export function useNavGroups(): readonly NavGroup[] {
  const { enabled: rewardsEnabled } = useRewards()
  const { sidebar, shortcuts } = useSettings().settings
  return useMemo(() => {
    const taken = Object.values(shortcuts ?? {})
    const isTaken = (digit: number) =>
      taken.some((combo) => sameCombo(combo, { key: String(digit), ctrl: true }))
    return buildNavGroups({ rewardsEnabled, ...sidebar }).map((group) => ({
      ...group,
      items: group.items.map(({ shortcut, ...item }) =>
        shortcut && !isTaken(shortcut) ? { ...item, shortcut } : item,
      ),
    }))
  }, [rewardsEnabled, sidebar, shortcuts])
}
