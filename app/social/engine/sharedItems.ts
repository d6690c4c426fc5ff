import type { SharedMember } from '@bridge/grove.ts'
import {
  cleanLine,
  isCheckinKind,
  TITLE_LENGTH,
  type CheckinDays,
  type ItemKind,
} from '@bridge/groveRules.ts'
import type { CheckinCloudRow, ItemRow, MemberRow } from '../GroveCloud.ts'
import { isoOf } from '../sharedGoalRows.ts'
import type { Ground } from './ground.ts'
import { personOf } from './people.ts'

/** What this PC knows of the items that its user is an active member of. */

export type SharedItemEntry = {
  readonly id: string
  readonly kind: ItemKind
  readonly title: string
  readonly data: Readonly<Record<string, unknown>>
  readonly ownerId: string
  /** Set once the owner has stopped sharing a goal, until the person says what becomes of it here. */
  readonly ended?: { readonly at: string; readonly by: string }
}
export type ItemEntries = Readonly<Record<string, SharedItemEntry>>

/** Members of every status stay known: their old check-ins and ticks keep a name. */
export type MemberEntry = Omit<SharedMember, 'isMe'>
export type MemberEntries = Readonly<Record<string, MemberEntry>>

/** By user id. */
export type ItemCheckins = Readonly<Record<string, CheckinDays>>

const keys = {
  members: (itemId: string) => `members:${itemId}`,
  checkins: (itemId: string) => `checkins:${itemId}`,
  together: (itemId: string) => `together:${itemId}`,
}

export const createItemCache = ({ db, cache, cacheVal }: Ground) => ({
  all: () => cacheVal<ItemEntries>('shared_items', {}),
  setAll: (items: ItemEntries) => cache('shared_items', items),
  members: (itemId: string) => cacheVal<MemberEntries>(keys.members(itemId), {}),
  setMembers: (itemId: string, members: MemberEntries) => cache(keys.members(itemId), members),
  checkins: (itemId: string) => cacheVal<ItemCheckins>(keys.checkins(itemId), {}),
  setCheckins: (itemId: string, checkins: ItemCheckins) => cache(keys.checkins(itemId), checkins),
  together: (itemId: string) => cacheVal<number>(keys.together(itemId), 0),
  setTogether: (itemId: string, days: number) => cache(keys.together(itemId), days),
  forgetDetails: (itemId: string) => {
    for (const key of Object.values(keys)) db.grove.socialCacheDelete(key(itemId))
  },
})
export type ItemCache = ReturnType<typeof createItemCache>

export const entryOf = ({ id, kind, title, data, owner_id }: ItemRow): SharedItemEntry => ({
  id,
  kind,
  title: cleanLine(title, TITLE_LENGTH),
  data: typeof data === 'object' && data !== null ? (data as SharedItemEntry['data']) : {},
  ownerId: String(owner_id),
})

const statuses = ['invited', 'active', 'declined', 'left', 'removed'] as const

export function withMembers(known: MemberEntries, rows: readonly MemberRow[]): MemberEntries {
  const members: Record<string, MemberEntry> = { ...known }
  for (const { user_id: userId, role, status, joined_at, card } of rows) {
    const before = members[userId]
    const person = personOf({ ...card, userId })
    members[userId] = {
      userId,
      role: role === 'owner' ? 'owner' : 'member',
      status: statuses.find((one) => one === status) ?? 'left',
      joinedAt: isoOf(joined_at),
      name: card?.name ? person.name : (before?.name ?? 'Someone'),
      avatar: person.avatar ?? before?.avatar ?? null,
    }
  }
  return members
}

export function withCheckins(known: ItemCheckins, rows: readonly CheckinCloudRow[]): ItemCheckins {
  const checkins: Record<string, CheckinDays> = { ...known }
  for (const { user_id: userId, day: given, kind, deleted_at } of rows) {
    const day = String(given).slice(0, 10)
    if (!/^\d{4}-\d{2}-\d{2}$/.test(day) || !isCheckinKind(kind)) continue
    const { [day]: _before, ...others } = checkins[userId] ?? {}
    const days = deleted_at ? others : { ...others, [day]: kind }
    if (Object.keys(days).length > 0) checkins[userId] = days
    else delete checkins[userId]
  }
  return checkins
}
