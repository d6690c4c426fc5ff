import {
  badgeProgress,
  badges,
  rarityTiers,
  type Badge,
  type BadgeGroup,
  type BadgeProgress,
} from '@/rewards/badges/badges.ts'
import type { RewardBadge } from '@/rewards/ledger/ledgerEntry.ts'
import type { AllTimeStats } from '@/rewards/stats/momentumStats.ts'

/** Unlocked badges by their id. */
export type BadgeRows = Readonly<Partial<Record<string, RewardBadge>>>

export type BadgeFilter = 'all' | 'got' | 'next'
export type BadgeSort = 'near' | 'rarity'
export type GroupFilter = 'all' | BadgeGroup

export const badgeSortOptions = [
  { value: 'near', label: 'Nearly done' },
  { value: 'rarity', label: 'Rarity' },
] as const satisfies readonly { readonly value: BadgeSort; readonly label: string }[]

export type ListedBadge = {
  readonly badge: Badge
  readonly progress: BadgeProgress
  readonly row: RewardBadge | undefined
}

export const rowOf = (rows: BadgeRows, id: string): RewardBadge | undefined =>
  Object.hasOwn(rows, id) ? rows[id] : undefined

export const withProgress = (rows: BadgeRows, stats: Partial<AllTimeStats>): ListedBadge[] =>
  badges.map((badge) => ({ badge, progress: badgeProgress(badge, stats), row: rowOf(rows, badge.id) }))

const isInGroup =
  (group: GroupFilter) =>
  ({ badge }: ListedBadge): boolean =>
    group === 'all' || badge.group === group

export function countCollected(
  list: readonly ListedBadge[],
  group: GroupFilter,
): { readonly collected: number; readonly total: number } {
  const members = list.filter(isInGroup(group))
  return { collected: members.filter(({ row }) => row).length, total: members.length }
}

const orders: Readonly<Record<BadgeSort, (a: ListedBadge, b: ListedBadge) => number>> = {
  near: (a, b) => Number(Boolean(a.row)) - Number(Boolean(b.row)) || b.progress.ratio - a.progress.ratio,
  rarity: (a, b) => rarityTiers[a.badge.rarity].order - rarityTiers[b.badge.rarity].order,
}

/** Equal ones keep the order of the catalogue. */
export const chooseBadges = (
  list: readonly ListedBadge[],
  choice: { readonly show: BadgeFilter; readonly group: GroupFilter; readonly sort: BadgeSort },
): ListedBadge[] =>
  list
    .filter(isInGroup(choice.group))
    .filter(({ row }) => choice.show === 'all' || (choice.show === 'got') === Boolean(row))
    .sort(orders[choice.sort])
