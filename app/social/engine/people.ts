import type { GroveLists, GrovePerson, Snapshot, VisitedPerson } from '@bridge/grove.ts'
import { ABOUT_LENGTH, cleanName, cutText, validAvatar } from '@bridge/groveRules.ts'
import type { CloudGrove, CloudPerson, FollowStatus, PersonCard } from '../GroveCloud.ts'
import { sanitizeSnapshot } from '../rules/snapshot.ts'

/** Everything here was written by other people, on PCs that we know nothing of. */

const textOrNull = (value: unknown): string | null => (typeof value === 'string' && value ? value : null)
const listOf = <Entry>(value: readonly Entry[] | null | undefined): readonly Entry[] =>
  Array.isArray(value) ? value.filter((entry) => typeof entry === 'object' && entry !== null) : []

/** The part of a person that stands beside a leaf, an invite or a shared item. */
export function personOf(card: PersonCard | null | undefined): GrovePerson {
  const { userId, name, avatar } = card ?? ({} as Partial<PersonCard>)
  return {
    userId: textOrNull(userId) ?? '',
    name: cleanName(textOrNull(name)) || 'Someone',
    avatar: validAvatar(avatar) ? (avatar ?? null) : null,
  }
}

const cardOf = (card: PersonCard) => ({
  ...personOf(card),
  about: textOrNull(card.about) && cutText(String(card.about), ABOUT_LENGTH),
})

const followOf = (status: unknown): FollowStatus | null =>
  status === 'accepted' || status === 'pending' ? status : null

const snapshotOf = (snapshot: unknown): Snapshot | null => (snapshot ? sanitizeSnapshot(snapshot) : null)

export function shapeLists(lists: Partial<CloudGrove>): GroveLists {
  return {
    following: listOf(lists.following).map((person) => ({
      ...cardOf(person),
      status: followOf(person.status) ?? 'pending',
      snapshot: snapshotOf(person.snapshot),
      snapshotAt: textOrNull(person.snapshotAt),
    })),
    followers: listOf(lists.followers).map((person) => ({
      ...cardOf(person),
      since: textOrNull(person.since),
    })),
    requests: listOf(lists.requests).map((person) => ({ ...cardOf(person), at: textOrNull(person.at) })),
    blocked: listOf(lists.blocked).map(cardOf),
  }
}
export const EMPTY_GROVE: GroveLists = { following: [], followers: [], requests: [], blocked: [] }

export const shapePerson = (person: CloudPerson): VisitedPerson => ({
  ...cardOf(person),
  iFollow: followOf(person.iFollow),
  followsMe: person.followsMe === true,
  snapshot: snapshotOf(person.snapshot),
  snapshotAt: textOrNull(person.snapshotAt),
  shared: listOf(person.shared).map(({ id, kind, title }) => ({
    id: String(id),
    kind: kind === 'goal' ? ('goal' as const) : ('habit' as const),
    title: textOrNull(title) ?? '',
  })),
})
