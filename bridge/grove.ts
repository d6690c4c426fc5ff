import type { CheckinDays } from './groveRules.ts'
import type { GroveCard } from './status.ts'

/** What the Grove channels take and answer. Plain data only. */

export type GrovePerson = { readonly userId: string; readonly name: string; readonly avatar?: string | null }

export type InboxItem =
  | {
      readonly id: string
      readonly kind: 'request' | 'accepted' | 'joined'
      readonly name: string
      readonly userId: string
      readonly avatar?: string | null
      readonly at: string | null
      readonly itemId?: string
      /** Of what somebody has joined, as far as this PC knows it. */
      readonly title?: string | undefined
    }
  | {
      readonly id: string
      readonly kind: 'invite'
      readonly from: GrovePerson
      readonly itemId: string
      readonly itemKind: 'habit' | 'goal'
      readonly title: string
      /** The shared look of the item, as the friend's PC has sent it. */
      readonly data?: Data
      readonly at: string | null
    }
  | {
      readonly id: string
      readonly kind: 'leaf'
      readonly leafId: string
      readonly from: GrovePerson
      /** What the leaf is about. */
      readonly targetKind: string
      readonly targetId: string | null
      readonly word: string
      readonly at: string | null
    }
  | {
      readonly id: string
      readonly kind: 'goal'
      readonly notice: SocialNotice
      readonly at: string | null
    }

export type GroveCounts = { readonly requests: number; readonly invites: number; readonly leaves: number }

/** An answer from the cache says when it was read and whether it may be out of date. */
type Cached = { readonly cachedAt: string | null; readonly stale: boolean }
type Data = Readonly<Record<string, unknown>>
type KeptCopy = { readonly itemId: string; readonly goalId?: string }

/** What a person has chosen to show: `SNAPSHOT_FIELDS` lists all that can stand in it. */
export type Snapshot = {
  /** Monday to Sunday. */
  readonly showUpWeek?: readonly boolean[]
  /** Badge ids. */
  readonly shelf?: readonly string[]
  readonly focusWeekMinutes?: number
  readonly level?: number
  readonly identity?: readonly string[]
  readonly habitsWeek?: number
  /** yyyy-MM */
  readonly since?: string
}
type FollowStatus = 'pending' | 'accepted'
/** A person with the line that they say about themselves. */
export type PersonCard = GrovePerson & { readonly about: string | null }
export type FollowedPerson = PersonCard & {
  readonly status: FollowStatus
  /** Null until they have accepted. */
  readonly snapshot: Snapshot | null
  /** When the cloud got it; missing where the cloud doesn't tell. */
  readonly snapshotAt?: string | null
}
export type GroveLists = {
  readonly following: readonly FollowedPerson[]
  readonly followers: readonly (PersonCard & { readonly since: string | null })[]
  readonly requests: readonly (PersonCard & { readonly at: string | null })[]
  readonly blocked: readonly PersonCard[]
}
export type VisitedPerson = PersonCard & {
  readonly iFollow: FollowStatus | null
  readonly followsMe: boolean
  readonly snapshot: Snapshot | null
  readonly snapshotAt?: string | null
  readonly shared: readonly { readonly id: string; readonly kind: 'habit' | 'goal'; readonly title: string }[]
}
export type FoundPerson = GrovePerson & { readonly relation: FollowStatus | 'none' }
export type SharedGoalSummary = Pick<SharedItem, 'id' | 'title' | 'ownerId' | 'amOwner' | 'ended'> & {
  /** Active members. */
  readonly members: number
  readonly room: number
  readonly cap: number
}

/** A goal or habit that people keep together. */
export type SharedItem = {
  readonly id: string
  readonly kind: 'habit' | 'goal'
  readonly title: string
  readonly data: Data
  readonly ownerId: string
  readonly amOwner: boolean
  /** Set once the owner has stopped sharing. */
  readonly ended: { readonly at: string; readonly by: string; readonly byName?: string } | null
}
export type SharedMember = GrovePerson & {
  readonly role: 'owner' | 'member'
  readonly status: 'invited' | 'active' | 'declined' | 'left' | 'removed'
  readonly joinedAt: string | null
  readonly isMe: boolean
}
export type MembersAnswer = {
  readonly item: SharedItem
  /** Me first, then by the time they joined. */
  readonly members: readonly SharedMember[]
  /** Free places. */
  readonly room: number
  readonly cap: number
} & Cached

export type SocialAnswers = {
  getMe: { readonly me: GroveCard | null }
  saveMe: { readonly me: GroveCard | null }
  startGrove: { readonly me: GroveCard | null }
  rotateCode: { readonly me: GroveCard | null }
  findByCode: { readonly person: FoundPerson }
  growWith: { readonly status: 'accepted' | 'pending' }
  stopGrowingWith: object
  respond: { readonly done: boolean; readonly accepted: boolean }
  removeFollower: object
  block: object
  unblock: object
  grove: GroveLists & Cached
  person: { readonly person: VisitedPerson } & Cached
  inbox: {
    readonly items: readonly InboxItem[]
    readonly counts: GroveCounts
    readonly cachedAt: string | null
  }
  markSeen: { readonly counts: GroveCounts }
  sendLeaf: { readonly queued: boolean; readonly sent: boolean }
  publishSnapshot: { readonly data: Data }
  shareGoal: { readonly goalId: string; readonly oldId: string; readonly existing?: true }
  shareHabit: { readonly itemId: string; readonly existing?: true }
  invite: {
    readonly results: readonly {
      readonly userId: string
      readonly status?: string
      readonly error?: string
    }[]
  }
  respondInvite: { readonly done: boolean; readonly accepted: boolean; readonly itemId: string }
  leave: KeptCopy
  removeMember: object
  endShare: KeptCopy
  members: MembersAnswer
  checkins: {
    /** By partner. */
    readonly days: Readonly<Record<string, CheckinDays>>
    readonly together: number
  } & Cached
  endedChoice: KeptCopy
  sharedGoals: { readonly items: readonly SharedGoalSummary[]; readonly pendingShared: number } & Cached
  forgetMe: object
  pause: { readonly findable: boolean; readonly snapshot: boolean }
}

/** What others did to a goal that we share. */
export type SocialNotice =
  | { readonly type: 'removed'; readonly itemId: string; readonly title: string }
  | { readonly type: 'ended'; readonly itemId: string; readonly title: string; readonly by?: string }
  | {
      readonly type: 'owner'
      readonly itemId: string
      readonly title: string
      readonly ownerId: string
      readonly ownerName: string
      readonly mine: boolean
    }

export type SocialChange = { readonly parts: readonly string[]; readonly notices?: readonly SocialNotice[] }
