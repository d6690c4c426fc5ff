import { hasParts, joinCopies } from '@bridge/joinCopies.ts'
import { beforeAnyChange, isLater, stampAfter } from '@bridge/stamps.ts'
import { parseJson } from '@/platform/pageStorage.ts'

/** A text with the time of its last change. */
export type Copy = { readonly value: string; readonly at: string }

/** The row that this page's text was made from, if there was one and the page has met it since its start. */
export type Origin = Copy | 'no row' | 'unknown'

export type FollowRules = {
  /** What a missing value means. Members that still say the same are no change of the user's. */
  readonly fallback?: unknown
  /**
   * Takes the text of this PC and of the database, answers the one that both should hold. For lists that two PCs both
   * add to: choosing the newer one would lose the entries of the other.
   */
  readonly merge?: ((local: string, database: string) => string) | undefined
  /** A text from elsewhere that the feature cannot read is left where it is. */
  readonly canRead?: (text: string) => boolean
}

type Meeting = {
  /** Null where page storage holds nothing. */
  readonly local: string | null
  /** Missing for a text that nobody has changed since values have stamps. */
  readonly stamp: string | undefined
  readonly row: Copy | undefined
  readonly from: Origin
  readonly rules: FollowRules
  readonly now: string
}

/** What page storage is to hold from now on, and whether the row still has to get it. */
export type Verdict =
  { readonly does: 'rest' } | ({ readonly does: 'take' } & Copy) | ({ readonly does: 'send' } & Copy)

const rest: Verdict = { does: 'rest' }

/** What becomes of a value of page storage and its row in the database. */
export function meetRow(meeting: Meeting): Verdict {
  const { local, stamp, row, from, rules, now } = meeting
  if (!row) return local === null ? rest : { does: 'send', value: local, at: stampWithoutRow(meeting) }
  // A later stamp, such as a restore's, would pass for a change, and replace what the next pull brings.
  if (local === row.value) return stamp === row.at ? rest : { does: 'take', ...row }
  if (rules.canRead?.(row.value) === false) return rest
  if (local === null) return { does: 'take', ...row }

  const both = joined(local, row.value, meeting)
  if (both === row.value) return { does: 'take', ...row }
  if (both !== null) return { does: 'send', value: both, at: stampAfter(row.at, now) }

  // The rows of a restored backup are older than what they replace.
  const isUntouched = typeof from === 'object' && from.value === local && from.at === stamp
  if (isUntouched || !stamp || isLater(row.at, stamp)) return { does: 'take', ...row }
  return isLater(stamp, row.at) ? { does: 'send', value: local, at: stamp } : rest
}

function stampWithoutRow({ stamp, from, now }: Meeting): string {
  if (!stamp) return beforeAnyChange
  // A restore has deleted the row. With its old stamp it would lose against that delete, and be written without end.
  return typeof from === 'object' ? stampAfter(stamp, now) : stamp
}

/** The text that both should hold; null where one of them simply gives way to the other. */
function joined(local: string, row: string, { from, stamp, rules }: Meeting): string | null {
  if (rules.merge) return rules.merge(local, row)
  if (from === 'unknown') return null
  const origin = from === 'no row' ? null : from.value
  if (origin === local || origin === row) return null
  const [ours, theirs] = [parseJson(local), parseJson(row)]
  if (!hasParts(ours) || !hasParts(theirs)) return null
  const base = origin === null ? rules.fallback : parseJson(origin)
  const isOffered = (stamp ?? beforeAnyChange) === beforeAnyChange
  return JSON.stringify(joinCopies({ base, ours, theirs }, isOffered ? 'theirs' : 'ours'))
}
