import { createHash } from 'node:crypto'
import type { StoreEngine } from './StoreEngine.ts'

/**
 * A goal gets new ids when it is shared, and again when it becomes a copy. Each such move is noted in `app_meta`, which
 * travels to the person's other PCs: whatever still turns up under the old ids finds its way to the new ones.
 */

const PREFIX = 'goal_move:'

type GoalMove = { readonly to: string; readonly at: string }

/** By the id that the goal had before. */
export type GoalMoves = ReadonlyMap<string, GoalMove>

export const goalMoves = (store: StoreEngine): GoalMoves =>
  new Map(
    store
      ._all<{ key: string; value: string | null }>('SELECT key, value FROM app_meta WHERE key GLOB ?', [
        `${PREFIX}*`,
      ])
      .map(({ key, value }) => {
        const [to = '', at = ''] = (value ?? '').split(' ')
        return [key.slice(PREFIX.length), { to, at }]
      }),
  )

/** `at` is a moment after the stamp of the goal's new rows. */
export function noteMove(store: StoreEngine, from: string, to: string, at = nextMoment(store)): void {
  store._upsert('app_meta', ['key'], ['key', 'value'], { key: PREFIX + from, value: `${to} ${at}` })
}

const nextMoment = (store: StoreEngine): string => new Date(Date.parse(store._isoNow()) + 1).toISOString()

export function forgetMove(store: StoreEngine, from: string): void {
  store._run('DELETE FROM app_meta WHERE key = ?', [PREFIX + from])
}

/** The ids that a goal had after `from`, up to the first that `isEnd`; null when it comes to none. */
export function wayFrom(moves: GoalMoves, from: string, isEnd: (id: string) => boolean): string[] | null {
  const way: string[] = []
  for (let id = moves.get(from)?.to; id && id !== from && !way.includes(id); id = moves.get(id)?.to) {
    way.push(id)
    if (isEnd(id)) return way
  }
  return null
}

/** Looks like any other id, and is the same on every PC that makes it of the same two. */
export const derivedId = (within: string, id: string): string =>
  createHash('sha256')
    .update(`${within} ${id}`)
    .digest('hex')
    .replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*/, '$1-$2-8$3-8$4-$5')

/** The id of a goal's milestone, step or logbook line at the end of a way. */
export const movedId = (way: readonly string[], rowId: unknown): string =>
  way.reduce((id, goalId) => derivedId(goalId, id), String(rowId))
