import { isSameValue, joinCopies } from '@bridge/joinCopies.ts'
import { isLater, justAfter } from '@bridge/stamps.ts'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { keepState, parsedState } from './syncState.ts'

/** What nobody asked for is stamped on the first day of 1970, a millisecond later with each change. */
const NOBODY_ASKED = '1970-01-02T00:00:00.000Z'

export type Stamped = { readonly value: unknown; readonly at: string }

/** The pages own the defaults; without them nobody can tell what a person has changed. */
export function keepDefault(store: DatabaseManager, name: unknown, value: unknown): void {
  if (typeof name === 'string' && typeof value === 'object') keepState(store, `default:${name}`, value)
}

export const defaultOf = (store: DatabaseManager, name: string): unknown =>
  parsedState(store, `default:${name}`) ?? undefined

/** Whether the data of this PC were made for another account than the one that it is meeting. */
const isBroughtAlong = (store: DatabaseManager): boolean => store.getSyncState('downloading') === 'other-data'

type Meeting = {
  /** The default. */
  readonly usual: unknown
  /** The account's copy as this PC knew it last; undefined when the two meet for the first time. */
  readonly heard: unknown
  readonly ours: Stamped
  readonly theirs: Stamped
}

/** What becomes of a whole value that this PC has changed, when the account holds a copy that it has not heard of. */
export function meet(store: DatabaseManager, { usual, heard, ours, theirs }: Meeting): Stamped {
  const isFirst = heard === undefined
  const base = isFirst ? usual : heard
  // The account's stamp is that of its last change to any member, so at first it says nothing of a single one.
  const oursWins = isLater(ours.at, isFirst ? NOBODY_ASKED : theirs.at)
  const value =
    isFirst && isBroughtAlong(store) && !Array.isArray(theirs.value)
      ? theirs.value
      : joinCopies({ base, ours: ours.value, theirs: theirs.value }, oursWins ? 'ours' : 'theirs')

  if (isLater(theirs.at, ours.at) && isSameValue(value, theirs.value)) return theirs
  // Later than both, so that the cloud and this PC's own pages take it.
  return { value, at: justAfter(ours.at, theirs.at) }
}
