import type { SharedItem, SharedMember } from '@bridge/grove.ts'
import { isCheckinKind, type CheckinDays, type CheckinKind } from '@bridge/groveRules.ts'
import { checkedInToday } from '@/friends/checkins.ts'
import { isRecord, socialApi } from '@/platform/index.ts'

/** One habit kept together with friends. */
export type SharedHabitRoom = {
  readonly item: SharedItem
  /** Me first, then by the time they joined. */
  readonly members: readonly SharedMember[]
  /** Free places. */
  readonly room: number
  readonly cap: number
  /** The partners' days by their user id. */
  readonly days: Readonly<Record<string, CheckinDays>>
  /** Days on which I and somebody else both showed up. */
  readonly together: number
  readonly cachedAt: string | null
  /** Grove cannot be reached: this is what it last knew. */
  readonly stale: boolean
}

export type Buddy = {
  readonly userId: string
  readonly name: string
  readonly avatar: string | null
  readonly today: boolean
}

/** The days come from other people's PCs. */
function readDays(answer: unknown): SharedHabitRoom['days'] {
  if (!isRecord(answer)) return {}
  return Object.fromEntries(
    Object.entries(answer).map(([userId, days]) => [
      userId,
      Object.fromEntries(
        Object.entries(isRecord(days) ? days : {}).filter((entry): entry is [string, CheckinKind] =>
          isCheckinKind(entry[1]),
        ),
      ),
    ]),
  )
}

export async function readRoom(itemId: string): Promise<SharedHabitRoom | null> {
  const [members, checkins] = await Promise.all([socialApi.members(itemId), socialApi.checkins(itemId)])
  if (!members.ok) return null
  return {
    item: members.item,
    members: members.members,
    room: members.room,
    cap: members.cap,
    days: checkins.ok ? readDays(checkins.days) : {},
    together: (checkins.ok && Number(checkins.together)) || 0,
    cachedAt: members.cachedAt,
    stale: members.stale,
  }
}

export const buddyList = (room: SharedHabitRoom | null | undefined): readonly Buddy[] =>
  (room?.members ?? [])
    .filter((member) => !member.isMe && member.status === 'active')
    .map(({ userId, name, avatar = null }) => ({
      userId,
      name,
      avatar,
      today: checkedInToday(room?.days[userId] ?? {}),
    }))
