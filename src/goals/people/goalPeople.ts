import type { MembersAnswer, SharedItem, SharedMember } from '@bridge/grove.ts'
import { validAvatar } from '@bridge/groveRules.ts'
import type { Profile } from '@/settings/profile.tsx'

export type GoalPerson = {
  /** Null is me, else the Grove user id of a partner. */
  readonly id: string | null
  readonly name: string
  readonly photo: string | null
  /** Mine, as I chose it. */
  readonly color?: string
  readonly isMe: boolean
  readonly role?: SharedMember['role']
  readonly status?: SharedMember['status']
  /** Was part of the goal once. */
  readonly left?: true
}

export type GoalSharingState = {
  readonly itemId: string | null
  readonly shared: boolean
  /** Grove is there, switched on, and knows me. */
  readonly ready: boolean
  readonly info: MembersAnswer | null
  readonly item: SharedItem | null
  readonly members: readonly SharedMember[]
  /** Free places. */
  readonly room: number
  readonly cap: number
  readonly amOwner: boolean
  readonly ended: { readonly at: string; readonly by: string; readonly byName: string } | null
  readonly stale: boolean
}

const mostPeople = 8

export function goalSharingState(
  itemId: string | null,
  ready: boolean,
  info: MembersAnswer | null,
): GoalSharingState {
  const members = info?.members ?? []
  const ended = info?.item.ended ?? null
  return {
    itemId,
    shared: itemId !== null,
    ready,
    info,
    item: info?.item ?? null,
    members,
    room: info?.room ?? 0,
    cap: info?.cap ?? mostPeople,
    amOwner: info?.item.amOwner ?? false,
    ended: ended && {
      at: ended.at,
      by: ended.by,
      byName: members.find((member) => member.userId === ended.by)?.name || ended.byName || 'Someone',
    },
    stale: info?.stale ?? false,
  }
}

/** Grove also knows avatars made of letters, which are drawn from the name. */
export const avatarPhoto = (avatar: unknown): string | null =>
  validAvatar(avatar) && avatar && !avatar.startsWith('initials:') ? avatar : null

type Face = Pick<Profile, 'name' | 'photo' | 'color'>

export const personOfProfile = ({ name, photo, color }: Face): GoalPerson => ({
  id: null,
  name: name.trim() || 'You',
  photo: photo || null,
  color: color || 'blue',
  isMe: true,
})

/** Me first, then who takes part now. */
export function goalPeopleOf(
  { shared, members }: Pick<GoalSharingState, 'shared' | 'members'>,
  me: GoalPerson,
): readonly GoalPerson[] {
  if (!shared || members.length === 0) return [me]
  const role = members.find((member) => member.isMe)?.role ?? 'member'
  const partners = members.filter((member) => !member.isMe && member.status === 'active')
  return [
    { ...me, role, status: 'active' },
    ...partners.map((partner) => ({
      id: partner.userId,
      name: partner.name || 'Someone',
      photo: avatarPhoto(partner.avatar),
      isMe: false,
      role: partner.role,
      status: partner.status,
    })),
  ]
}

/** Who a step is for or a line of the logbook is from: null is me, the empty text is nobody. */
export function findGoalPerson(
  people: readonly GoalPerson[],
  id: string | null | undefined,
): GoalPerson | null {
  if (id === '') return null
  const wanted = id ?? null
  const found = people.find((person) => person.id === wanted)
  if (found || wanted === null) return found ?? null
  const stranger = { id: wanted, name: 'Someone', photo: null, isMe: false }
  // In a copy of my own it was I who left, and before the members are known nobody has.
  const isAlone = people.length === 1 && people[0]!.role === undefined
  return isAlone ? stranger : { ...stranger, name: 'Someone who left', left: true }
}

/** In a list of people, where my own name should say that it is mine. */
export const nameAmongOthers = ({ name, isMe }: Pick<GoalPerson, 'name' | 'isMe'>): string =>
  isMe && name !== 'You' ? `${name} (you)` : name

export function personInitials(name: string | null | undefined): string {
  const parts = (name ?? '').split(/\s+/).filter(Boolean)
  const letters = parts.slice(0, 2).map((part) => [...part][0])
  return letters.join('').toUpperCase() || '?'
}
