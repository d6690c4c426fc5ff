import type { ItemColor } from '@/ui/theme/itemColors.ts'
import type { BadgeRarity } from '../badges/badges.ts'

export const rarityHue: Readonly<Record<BadgeRarity, ItemColor>> = {
  common: 'slate',
  rare: 'blue',
  epic: 'violet',
  legendary: 'amber',
}
