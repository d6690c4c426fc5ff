import { randomInt } from 'node:crypto'
import { ALPHABET, CODE_LENGTH } from '@bridge/groveRules.ts'
import type { FollowStatus, ItemRow, MemberRow, PersonCard, CheckinCloudRow } from '../GroveCloud.ts'
import type { ProfileRow } from '../rules/card.ts'

type Mutable<Type> = { -readonly [Key in keyof Type]: Type[Key] }

export type Person = Mutable<Omit<ProfileRow, 'user_id'>> & { readonly id: string; code: string }
export type Follow = {
  readonly follower: string
  readonly followee: string
  status: FollowStatus
  readonly created_at: string
  accepted_at: string | null
}
export type Leaf = {
  readonly id: string
  readonly from: string
  readonly to: string
  readonly kind: string
  readonly target_id: string | null
  readonly word: string
  readonly created_at: string
  seen_at: string | null
}
export type Item = Mutable<ItemRow>
export type Member = Mutable<Omit<MemberRow, 'card'>>
export type Checkin = Mutable<CheckinCloudRow>
export type GoalRow = Record<string, unknown> & { id: string; item_id: string; synced_at: string }
export const goalLists = ['goal_phases', 'goal_steps', 'goal_activity'] as const

/** Every call of the backend, also those that failed. */
export type CallLog = { readonly name: string; readonly args: Readonly<Record<string, unknown>> }[]

type Seed = Pick<ProfileRow, 'display_name' | 'avatar' | 'about' | 'approve_followers' | 'findable'> & {
  readonly code: string
}

/** The people who live in the world: one who takes everybody in, one to block, and one whom no code finds. */
export const SEED: Readonly<Record<'aiko' | 'ben' | 'chen' | 'dee', Seed>> = {
  aiko: {
    display_name: 'Aiko',
    avatar: 'mascot:fox',
    about: 'Slow and steady.',
    approve_followers: false,
    findable: true,
    code: 'A1K07Q3M',
  },
  ben: {
    display_name: 'Ben',
    avatar: 'mascot:owl',
    about: null,
    approve_followers: true,
    findable: true,
    code: 'BEN4W8XZ',
  },
  chen: {
    display_name: 'Chen',
    avatar: 'initials:CH',
    about: null,
    approve_followers: true,
    findable: true,
    code: 'CHEN5T2R',
  },
  dee: {
    display_name: 'Dee',
    avatar: null,
    about: null,
    approve_followers: true,
    findable: false,
    code: 'DEE9P6VJ',
  },
}

export const idOf = (key: string): string => `fake-${key}`

const HOUR = 3_600_000
const limits = {
  find: { most: 20, windowMs: HOUR },
  follow: { most: 50, windowMs: 24 * HOUR },
  leaf: { most: 40, windowMs: 24 * HOUR },
  rotate: { most: 5, windowMs: 24 * HOUR },
} as const

export const isoNow = (): string => new Date().toISOString()

/** Everything that the simulated backend holds, and the rules that need only what it holds. */
export class World {
  readonly people = new Map<string, Person>()
  follows: Follow[] = []
  /** Whoever is blocked goes on seeing the blocker's face of that moment. */
  blocks: {
    readonly blocker: string
    readonly blocked: string
    readonly face?: Pick<PersonCard, 'name' | 'avatar'> | undefined
  }[] = []
  leaves: Leaf[] = []
  readonly snapshots = new Map<string, unknown>()
  private readonly snapshotTimes = new Map<string, string>()
  readonly items = new Map<string, Item>()
  members: Member[] = []
  checkins: Checkin[] = []
  readonly goalRows: Record<(typeof goalLists)[number], GoalRow[]> = {
    goal_phases: [],
    goal_steps: [],
    goal_activity: [],
  }
  offline = false
  private attempts: { readonly who: string; readonly action: string; readonly at: number }[] = []
  private leafCount = 0
  private lastStamp = 0

  constructor() {
    this.reset()
  }

  reset(): void {
    this.people.clear()
    this.follows = []
    this.blocks = []
    this.leaves = []
    this.snapshots.clear()
    this.snapshotTimes.clear()
    this.items.clear()
    this.members = []
    this.checkins = []
    for (const list of goalLists) this.goalRows[list] = []
    this.attempts = []
    this.leafCount = 0
    this.lastStamp = 0
    this.offline = false
    for (const [key, seed] of Object.entries(SEED))
      this.people.set(idOf(key), { ...seed, id: idOf(key), leaves_from: 'grove', created_at: isoNow() })
  }

  /** Never the same and never going back, like the backend's own. */
  stamp(): string {
    this.lastStamp = Math.max(Date.now(), this.lastStamp + 1)
    return new Date(this.lastStamp).toISOString()
  }

  nextLeafId(): string {
    this.leafCount += 1
    return `leaf-${this.leafCount}`
  }

  newCode(): string {
    const used = new Set([...this.people.values()].map(({ code }) => code))
    const draw = () =>
      Array.from({ length: CODE_LENGTH }, () => ALPHABET[randomInt(ALPHABET.length)]).join('')
    let code = draw()
    while (used.has(code)) code = draw()
    return code
  }

  /** Across a block it is a name and a face. */
  card(reader: string, userId: string): PersonCard | null {
    const person = this.people.get(userId)
    if (!person) return null
    const about = this.isBlocked(reader, userId) ? null : person.about
    const face = this.blocks.find(({ blocker, blocked }) => blocker === userId && blocked === reader)?.face
    return { userId, name: person.display_name, avatar: person.avatar, about, ...face }
  }

  publish(userId: string, data: unknown): void {
    this.snapshots.set(userId, data)
    this.snapshotTimes.set(userId, isoNow())
  }
  snapshotFor(reader: string, userId: string): { snapshot: unknown; snapshotAt: string | null } {
    if (reader !== userId && !this.isAccepted(reader, userId)) return { snapshot: null, snapshotAt: null }
    return {
      snapshot: this.snapshots.get(userId) ?? null,
      snapshotAt: this.snapshotTimes.get(userId) ?? null,
    }
  }

  follow(follower: string, followee: string): Follow | undefined {
    return this.follows.find((one) => one.follower === follower && one.followee === followee)
  }
  isAccepted(follower: string, followee: string): boolean {
    return this.follow(follower, followee)?.status === 'accepted'
  }
  areFriends(one: string, other: string): boolean {
    return this.isAccepted(one, other) && this.isAccepted(other, one)
  }
  isBlocked(one: string, other: string): boolean {
    return this.blocks.some(
      ({ blocker, blocked }) =>
        (blocker === one && blocked === other) || (blocker === other && blocked === one),
    )
  }

  /** Counts an attempt unless there were too many. */
  allows(who: string, action: keyof typeof limits): boolean {
    const now = Date.now()
    const { most, windowMs } = limits[action]
    this.attempts = this.attempts.filter(({ at }) => now - at < 48 * HOUR)
    const recent = this.attempts.filter(
      (one) => one.who === who && one.action === action && now - one.at < windowMs,
    )
    if (recent.length >= most) return false
    this.attempts.push({ who, action, at: now })
    return true
  }

  member(itemId: string, userId: string): Member | undefined {
    return this.members.find((one) => one.item_id === itemId && one.user_id === userId)
  }
  isActive(itemId: string, userId: string): boolean {
    return this.member(itemId, userId)?.status === 'active'
  }

  /** An invitation holds while the item goes on, among friends, and not across a block of whoever sent it. */
  isInvited(itemId: string, userId: string): boolean {
    const item = this.items.get(itemId)
    const member = this.member(itemId, userId)
    return (
      member?.status === 'invited' &&
      item?.deleted_at === null &&
      this.areFriends(userId, item.owner_id) &&
      !this.isBlocked(userId, String(member.invited_by))
    )
  }

  endItem(item: Item): void {
    item.deleted_at = item.updated_at = isoNow()
    item.synced_at = this.stamp()
  }

  /** An owner who leaves hands the item to whoever has been in it longest. */
  leaveItem(member: Member): void {
    const wasOwner = member.role === 'owner'
    this.touch(member, { status: 'left' })
    const item = this.items.get(member.item_id)
    if (!wasOwner || !item) return
    const [heir] = this.members
      .filter(({ item_id, status }) => item_id === item.id && status === 'active')
      .toSorted((one, other) => (String(one.joined_at) < String(other.joined_at) ? -1 : 1))
    if (!heir) {
      this.endItem(item)
      return
    }
    this.touch(heir, { role: 'owner' })
    this.touch(member, { role: 'member' })
    item.owner_id = heir.user_id
    item.updated_at = isoNow()
    item.synced_at = this.stamp()
  }

  touch(member: Member, change: Partial<Member>): void {
    Object.assign(member, change, { updated_at: isoNow(), synced_at: this.stamp() })
  }
}
