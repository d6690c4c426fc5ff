import type { CheckinKind } from '@bridge/groveRules.ts'
import type { ProfilePatch, ProfileRow } from './rules/card.ts'

/** How the backend shows a person. Outside input, like everything that comes from friends: clean it before use. */
export type PersonCard = {
  readonly userId: string
  readonly name?: string
  readonly avatar?: string | null
  readonly about?: string | null
}
export type FollowStatus = 'pending' | 'accepted'

export type FoundPerson = PersonCard & { readonly relation: FollowStatus | 'none' }

/** `snapshotAt` is the backend's time of the snapshot; one without the newest migration doesn't tell it. */
type Published = { readonly snapshot: unknown; readonly snapshotAt?: string | null }

export type CloudGrove = {
  readonly following: readonly (PersonCard & Published & { readonly status: FollowStatus })[]
  readonly followers: readonly (PersonCard & { readonly since: string | null })[]
  readonly requests: readonly (PersonCard & { readonly at: string | null })[]
  readonly blocked: readonly PersonCard[]
}

export type CloudPerson = PersonCard &
  Published & {
    readonly iFollow: FollowStatus | null
    readonly followsMe: boolean
    readonly shared: readonly { readonly id: string; readonly kind: string; readonly title: string }[]
  }

export type CloudInbox = {
  /** The backend's time, from which the next question goes on. One without the newest migration doesn't tell it. */
  readonly now?: string
  readonly requests?: readonly (PersonCard & { readonly at: string | null })[]
  readonly accepted?: readonly (PersonCard & { readonly at: string | null })[]
  readonly invites?: readonly {
    readonly itemId: string
    readonly kind: string
    readonly title: string
    readonly data: unknown
    readonly from: PersonCard | null
    readonly at: string | null
  }[]
  readonly joined?: readonly (PersonCard & { readonly itemId: string; readonly at: string | null })[]
  readonly leaves?: readonly {
    readonly id: string
    readonly from: PersonCard | null
    readonly kind: string
    readonly targetId: string | null
    readonly word: string
    readonly at: string | null
  }[]
}

/** The lists of `sharedPull`, each with a cursor of its own. */
export const sharedLists = [
  'items',
  'members',
  'habit_checkins',
  'goal_phases',
  'goal_steps',
  'goal_activity',
] as const
export type SharedList = (typeof sharedLists)[number]
export type SharedCursors = Partial<Record<SharedList, string>>

/** `synced_at` is the time the backend stored the row, and the cursor that passes it. */
type Pulled = { readonly synced_at: string }

export type ItemRow = Pulled & {
  readonly id: string
  readonly kind: 'habit' | 'goal'
  readonly owner_id: string
  readonly title: string
  readonly data: unknown
  readonly created_at: string | null
  readonly updated_at: string | null
  /** Set once the owner has ended the item. */
  readonly deleted_at: string | null
}
export type MemberRow = Pulled & {
  readonly item_id: string
  readonly user_id: string
  readonly role: 'owner' | 'member'
  readonly status: 'invited' | 'active' | 'declined' | 'left' | 'removed'
  readonly invited_by: string | null
  readonly joined_at: string | null
  readonly updated_at: string | null
  readonly card: PersonCard | null
}
export type CheckinCloudRow = Pulled & {
  readonly item_id: string
  readonly user_id: string
  readonly day: string
  readonly kind: CheckinKind
  readonly updated_at: string | null
  readonly deleted_at: string | null
}
/** A phase, step or logbook line of a shared goal; `sharedGoalRows.ts` turns it into a local row. */
export type GoalCloudRow = Pulled &
  Readonly<Record<string, unknown>> & { readonly id: string; readonly item_id: string }

export type SharedPage = {
  readonly items?: readonly ItemRow[]
  readonly members?: readonly MemberRow[]
  readonly habit_checkins?: readonly CheckinCloudRow[]
  readonly goal_phases?: readonly GoalCloudRow[]
  readonly goal_steps?: readonly GoalCloudRow[]
  readonly goal_activity?: readonly GoalCloudRow[]
}

export type PushedList = Exclude<SharedList, 'members'>
export type PushedRow = Readonly<Record<string, unknown>>

/**
 * What Grove's engine asks of the backend. Every operation answers, or rejects with a `SocialError`. A quiet "no" is an
 * answer: false, "pending" or null, so that a block is never revealed.
 */
export type GroveCloud = {
  getMe(): Promise<{ readonly profile: ProfileRow; readonly code: string | null } | null>
  ensureMe(name: string, avatar: string | null): Promise<{ readonly code?: string }>
  saveMe(patch: ProfilePatch): Promise<ProfileRow | null>
  rotateCode(): Promise<{ readonly code?: string }>
  findByCode(code: string): Promise<FoundPerson | null>
  requestFollow(userId: string): Promise<FollowStatus>
  respondFollow(userId: string, accept: boolean): Promise<boolean>
  stopFollowing(userId: string): Promise<void>
  removeFollower(userId: string): Promise<void>
  block(userId: string): Promise<boolean>
  unblock(userId: string): Promise<void>
  sendLeaf(to: string, kind: string, targetId: string | null, word: string): Promise<boolean>
  grove(): Promise<CloudGrove>
  person(userId: string): Promise<CloudPerson | null>
  inbox(since: string | null): Promise<CloudInbox>
  markSeen(ids?: readonly string[]): Promise<void>
  publishSnapshot(data: unknown): Promise<void>
  forgetMe(): Promise<boolean>
  sharedCreate(id: string, kind: 'habit' | 'goal', title: string, data?: unknown): Promise<boolean>
  sharedInvite(itemId: string, userId: string): Promise<string>
  sharedRespond(itemId: string, accept: boolean): Promise<boolean>
  sharedLeave(itemId: string): Promise<boolean>
  sharedRemoveMember(itemId: string, userId: string): Promise<boolean>
  sharedEnd(itemId: string): Promise<boolean>
  sharedPull(cursors?: SharedCursors, limit?: number, itemId?: string | null): Promise<SharedPage>
  sharedPush(list: PushedList, rows: readonly PushedRow[]): Promise<number>
  sharedDelete(list: 'goal_phases' | 'goal_steps', ids: readonly string[], at: string): Promise<number>
}
