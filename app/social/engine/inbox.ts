import type { GroveCounts, InboxItem, SocialNotice } from '@bridge/grove.ts'
import { cleanLine, TITLE_LENGTH } from '@bridge/groveRules.ts'
import { isRecord } from '@bridge/isRecord.ts'
import type { CloudInbox } from '../GroveCloud.ts'
import { LIMITS } from '../rules/limits.ts'
import { DAY, type Ground } from './ground.ts'
import { personOf } from './people.ts'

/** A follow that was accepted at once is no news; the event that tells of it is passed over for a day. */
export type SkippedFollow = { readonly userId: string; readonly at: number; readonly eventId?: string }

type Rows<Name extends keyof CloudInbox> = NonNullable<CloudInbox[Name]>
const listOf = <Name extends keyof CloudInbox>(answer: CloudInbox, name: Name): Rows<Name> =>
  (Array.isArray(answer[name]) ? answer[name] : []) as Rows<Name>

const timeOf = (at: unknown): string | null => (typeof at === 'string' && at ? at : null)
const objectOf = (data: unknown): Readonly<Record<string, unknown>> => (isRecord(data) ? data : {})

/** Whoever invites has chosen the id, which becomes part of an address and a key of the cache. */
const isItemId = (id: string): boolean => /^[\w-]+$/.test(id) && !(id in Object.prototype)

/** What the backend holds now: it goes when the person has answered it. */
function waitingItems(answer: CloudInbox): InboxItem[] {
  const requests = listOf(answer, 'requests').map((person): InboxItem => ({
    id: `request:${person.userId}`,
    kind: 'request',
    ...personOf(person),
    at: timeOf(person.at),
  }))
  const invites = listOf(answer, 'invites')
    .filter(({ itemId }) => isItemId(itemId))
    .map((invite): InboxItem => ({
      id: `invite:${invite.itemId}`,
      kind: 'invite',
      itemId: String(invite.itemId),
      itemKind: invite.kind === 'goal' ? 'goal' : 'habit',
      title: cleanLine(invite.title, TITLE_LENGTH),
      data: objectOf(invite.data),
      from: personOf(invite.from),
      at: timeOf(invite.at),
    }))
  const leaves = listOf(answer, 'leaves').map((leaf): InboxItem => ({
    id: `leaf:${leaf.id}`,
    kind: 'leaf',
    leafId: String(leaf.id),
    from: personOf(leaf.from),
    targetKind: String(leaf.kind),
    targetId: leaf.targetId ? String(leaf.targetId) : null,
    word: String(leaf.word),
    at: timeOf(leaf.at),
  }))
  return [...requests, ...invites, ...leaves]
}

/** Newest first; what has no time stands in front. */
const newestFirst = (items: readonly InboxItem[]): InboxItem[] =>
  items.toSorted((first, second) => {
    const [one, other] = [String(first.at), String(second.at)]
    if (one === other) return 0
    return one > other ? -1 : 1
  })

type Remembered = { readonly events: readonly InboxItem[]; readonly skipped: readonly SkippedFollow[] }

/** When the backend answered. Its times are compared with this one, since the clock of this PC may be wrong. */
export const timeOfAnswer = ({ now }: CloudInbox, startedAt: number): number =>
  Date.parse(String(now)) || startedAt

/** The bell's items, and what must be remembered of events that the backend tells only once. */
export function inboxFrom(
  answer: CloudInbox,
  { events: kept, skipped }: Remembered,
  startedAt: number,
  titleOf: (itemId: string) => string | undefined,
): Remembered & { readonly items: readonly InboxItem[] } {
  const skips = skipped.filter(({ at }) => startedAt - at < DAY)
  const accepted = listOf(answer, 'accepted').flatMap((person): InboxItem[] => {
    const id = `accepted:${person.userId}:${person.at}`
    // The next answers may tell it again: its id stays remembered.
    const skip = skips.findIndex(({ userId, eventId }) =>
      eventId ? eventId === id : userId === person.userId,
    )
    if (skip >= 0) {
      skips[skip] = { ...skips[skip]!, eventId: id }
      return []
    }
    return [{ id, kind: 'accepted', ...personOf(person), at: timeOf(person.at) }]
  })
  const joined = listOf(answer, 'joined').map((person): InboxItem => ({
    id: `joined:${person.itemId}:${person.userId}:${person.at}`,
    kind: 'joined',
    itemId: String(person.itemId),
    title: titleOf(String(person.itemId)),
    ...personOf(person),
    at: timeOf(person.at),
  }))
  const known = new Set(kept.map(({ id }) => id))
  const oldest = new Date(timeOfAnswer(answer, startedAt) - LIMITS.inboxEventDays * DAY).toISOString()
  const events = newestFirst([...kept, ...[...accepted, ...joined].filter(({ id }) => !known.has(id))])
    .filter(({ kind, at }) => kind === 'goal' || at === null || at >= oldest)
    .slice(0, LIMITS.inboxEventsMax)
  return { items: newestFirst([...waitingItems(answer), ...events]), events, skipped: skips }
}

export const inboxItems = ({ cacheVal }: Ground): readonly InboxItem[] =>
  cacheVal<readonly InboxItem[]>('inbox', [])

export function countsOf(items: readonly InboxItem[]): GroveCounts {
  const count = (kind: InboxItem['kind']) => items.filter((item) => item.kind === kind).length
  return { requests: count('request'), invites: count('invite'), leaves: count('leaf') }
}

/**
 * Tells what others did to a shared goal: at once to the pages that are open, and from the next look at the inbox on in the
 * bell, where it waits until it is seen, however long ago it was. Each of the person's PCs gives it the same id.
 */
export function tellOfGoal(
  { notices, cache, cacheVal }: Ground,
  notice: SocialNotice,
  at: string | null,
): void {
  // The time that the cloud tells of a new owner moves on with each change of the goal.
  const id = `goal:${notice.type}:${notice.itemId}:${notice.type === 'owner' ? notice.ownerId : at}`
  const events = cacheVal<readonly InboxItem[]>('inbox_events', [])
  if (events.some((event) => event.id === id)) return
  notices.push(notice)
  cache('inbox_events', [{ id, kind: 'goal', notice, at } satisfies InboxItem, ...events])
}

/** Takes items off the bell, and those of them that only this PC remembers out of its memory. */
export function dropFromInbox(ground: Ground, isGone: (item: InboxItem) => boolean): void {
  for (const key of ['inbox', 'inbox_events'])
    ground.cache(
      key,
      ground.cacheVal<readonly InboxItem[]>(key, []).filter((item) => !isGone(item)),
    )
}
