/*
 * Works out who can still be invited to a shared item and how many places it has left, counting
 * open invitations like active members in both.
 */
import { BUDDY_CAP, GOAL_CAP } from '@bridge/groveRules.ts'
import type { SharedMember } from '@bridge/grove.ts'
import type { GroveLists } from '@bridge/grove.ts'

type Members = readonly Pick<SharedMember, 'userId' | 'status'>[]

const isIn = ({ status }: Members[number]): boolean => status === 'active' || status === 'invited'

/** Friends both ways who are not in the item yet. */
export function inviteCandidates(
  { following, followers }: Pick<GroveLists, 'following' | 'followers'>,
  members: Members = [],
): GroveLists['following'] {
  const friends = new Set(followers.map(({ userId }) => userId))
  const taken = new Set(members.filter(isIn).map(({ userId }) => userId))
  return following.filter(
    ({ userId, status }) => status === 'accepted' && friends.has(userId) && !taken.has(userId),
  )
}

/**
 * Never falls below zero, even with more members than the cap: a cap of 8 with six taken gives 2,
 * with nine 0.
 */
const roomLeft =
  (cap: number) =>
  (members: Members = []): number =>
    Math.max(0, cap - members.filter(isIn).length)

export const buddyRoomLeft = roomLeft(BUDDY_CAP)
export const goalRoomLeft = roomLeft(GOAL_CAP)
