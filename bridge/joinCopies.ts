import { isRecord } from './isRecord.ts'

/**
 * Settings, the profile and small lists travel whole, under one stamp. Where two copies of one have both been changed,
 * choosing the newer one would take back all that was done to the other, so they are joined: a three-way merge.
 */

export type Side = 'ours' | 'theirs'

/** JSON values. `base` is what both were made from; undefined where there was nothing. */
export type Copies = { readonly base: unknown; readonly ours: unknown; readonly theirs: unknown }

type Members = Readonly<Record<string, unknown>>

/** The order of members says nothing. */
const textOf = (value: unknown): string | undefined =>
  JSON.stringify(value, (_name, part: unknown) =>
    isRecord(part) ? Object.fromEntries(Object.entries(part).sort(([a], [b]) => (a < b ? -1 : 1))) : part,
  )

export const isSameValue = (one: unknown, other: unknown): boolean => textOf(one) === textOf(other)

/** A record with a `day` is that day's answer, given whole. */
export const hasParts = (value: unknown): value is object =>
  Array.isArray(value) || (isRecord(value) && !('day' in value))

/** Keeps what either side has changed, added or removed. `winner` decides where both have changed the same thing. */
export function joinCopies({ base, ours, theirs }: Copies, winner: Side): unknown {
  if (isSameValue(ours, base)) return theirs
  if (isSameValue(theirs, base)) return ours
  // Removed on one side and changed on the other: the work stays.
  if (ours === undefined || theirs === undefined) return ours ?? theirs
  if (Array.isArray(ours) && Array.isArray(theirs))
    return joinLists(Array.isArray(base) ? base : [], ours, theirs, winner)
  if (isRecord(ours) && isRecord(theirs) && hasParts(ours))
    return joinMembers(isRecord(base) ? base : {}, ours, theirs, winner)
  return winner === 'ours' ? ours : theirs
}

type Parts = ReadonlyMap<unknown, unknown>

function joinParts(base: Parts, ours: Parts, theirs: Parts, winnerOf: (name: unknown) => Side) {
  return [...new Set([...theirs.keys(), ...ours.keys()])].flatMap((name) => {
    const copies = { base: base.get(name), ours: ours.get(name), theirs: theirs.get(name) }
    const part = joinCopies(copies, winnerOf(name))
    return part === undefined ? [] : [[name, part] as const]
  })
}

function joinMembers(base: Members, ours: Members, theirs: Members, winner: Side): Members {
  const parts = (members: Members): Parts => new Map(Object.entries(members))
  return Object.fromEntries(joinParts(parts(base), parts(ours), parts(theirs), () => winner))
}

/** An entry is known by its `id`, `name` or `date`, else by all that it holds. */
const entriesOf = (list: readonly unknown[]): Parts =>
  new Map(
    list.map((entry) => [
      textOf((isRecord(entry) && (entry.id ?? entry.name ?? entry.date)) || entry),
      entry,
    ]),
  )

function isReordered(list: Parts, base: Parts): boolean {
  const shared = (one: Parts, other: Parts) => [...one.keys()].filter((name) => other.has(name))
  return !isSameValue(shared(list, base), shared(base, list))
}

function joinLists(
  baseList: readonly unknown[],
  ourList: readonly unknown[],
  theirList: readonly unknown[],
  winner: Side,
): readonly unknown[] {
  const [base, ours, theirs] = [entriesOf(baseList), entriesOf(ourList), entriesOf(theirList)]
  // Of an entry that both have added, the one that the other PCs know already stays.
  const joined = new Map(joinParts(base, ours, theirs, (name) => (base.has(name) ? winner : 'theirs')))
  const oursLeads = isReordered(ours, base) && (winner === 'ours' || !isReordered(theirs, base))
  const order = oursLeads ? new Set([...ours.keys(), ...theirs.keys()]) : joined.keys()
  return [...order].filter((name) => joined.has(name)).map((name) => joined.get(name))
}
