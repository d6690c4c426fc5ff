import type { SocialNotice } from '@bridge/grove.ts'
import type { GroveCard } from '@bridge/status.ts'
import { isRecord } from '@bridge/isRecord.ts'
import type { DatabaseManager } from '../../database/DatabaseManager.ts'
import type { SharedTable } from '../../database/tables.ts'
import type { GroveCloud } from '../GroveCloud.ts'
import { LIMITS, SNAPSHOT_EVERY_MS } from '../rules/limits.ts'
import { mapSocialError, SocialError } from '../rules/socialError.ts'
import { onlyMyRows } from './ownRows.ts'

export type EngineOptions = {
  readonly db: DatabaseManager
  readonly cloud: GroveCloud
  /** Null while nobody is signed in, and while the person has switched Grove off. */
  readonly getUser: () => { readonly userId: string } | null
  readonly isOnline?: () => boolean
  readonly now?: () => number
  readonly snapshotEveryMs?: number
  readonly hearAccount?: HearAccount
}

/**
 * Brings what the person has changed on their other PCs. Answers since when this PC has been in step with them; null when
 * that cannot be known now.
 */
export type HearAccount = () => Promise<{ readonly since: number } | null>

export const DAY = 86_400_000
/** Every cursor lies this far before the time it was taken from: a row stamped a moment later is not missed. */
export const CURSOR_BEHIND_MS = 2000

/** Compared as JSON text, so the order of the keys counts: whoever builds a value builds it in one order. */
export const same = (first: unknown, second: unknown): boolean =>
  JSON.stringify(first) === JSON.stringify(second)

/** What may fail without the action failing: the next cycle does it again. */
export async function quietly(work: () => Promise<unknown>): Promise<void> {
  try {
    await work()
  } catch (thrown) {
    const error = mapSocialError(thrown)
    if (error.code === 'not_signed_in') throw error
    // No answer of the cloud, but a mistake of ours.
    if (error.code === 'unknown') console.error('An action in Grove was left unfinished:', thrown)
  }
}

export type QueuedKind = 'leaf' | 'seen'

export type Ground = ReturnType<typeof createGround>

/** What all of Grove's operations stand on: the account, the cache and the guards. */
export function createGround({
  db,
  cloud: backend,
  getUser,
  isOnline = () => true,
  now = Date.now,
  snapshotEveryMs = SNAPSHOT_EVERY_MS,
  hearAccount = async () => ({ since: -Infinity }),
}: EngineOptions) {
  const cloud = onlyMyRows(backend, db, getUser)
  /** What the screens have not been told yet. */
  const notices: SocialNotice[] = []
  const applied = new Set<SharedTable>()

  const isStill = (userId: string): boolean => getUser()?.userId === userId

  function user(): string {
    const userId = getUser()?.userId
    if (!userId) throw new SocialError('not_signed_in')
    return userId
  }

  const cacheVal = <Value>(key: string, fallback: Value): Value => {
    const entry = db.grove.socialCacheGet(key)
    return entry ? (entry.value as Value) : fallback
  }

  /** Writes only what has changed. */
  function cache(key: string, value: unknown): boolean {
    if (same(db.grove.socialCacheGet(key)?.value, value)) return false
    db.grove.socialCacheSet(key, value)
    return true
  }

  const me = (): GroveCard | null => cacheVal<GroveCard | null>('me', null)

  return {
    db,
    cloud,
    isOnline,
    now,
    snapshotEveryMs,
    hearAccount,
    notices,
    applied,
    iso: (time = now()): string => new Date(time).toISOString(),
    user,
    isStill,
    /**
     * The answer of the cloud, unless another account is signed in by then. Nothing may be written for an account after
     * a wait that did not go through here.
     */
    asked: async <Answer>(userId: string, request: Promise<Answer>): Promise<Answer> => {
      const answer = await request
      if (!isStill(userId)) throw new SocialError('not_signed_in')
      return answer
    },
    cacheVal,
    cache,
    me,
    needId(id: unknown): string {
      if (typeof id !== 'string' || id === '' || id.length > 64)
        throw new SocialError('not_allowed', 'Choose a person first.')
      return id
    },
    needMe(): GroveCard {
      const card = me()
      if (!card) throw new SocialError('needs_profile')
      return card
    },
    needOnline(): void {
      if (!isOnline()) throw new SocialError('offline')
    },
    lastRefreshedAt: (): string | null => db.getSyncState('social_last_refreshed'),
    /** A value of `sync_state` that holds an object; anything unreadable counts as empty. */
    stateObject<Value>(key: string): Record<string, Value> {
      try {
        const value: unknown = JSON.parse(db.getSyncState(key) ?? '{}')
        return isRecord(value) ? (value as Record<string, Value>) : {}
      } catch {
        return {}
      }
    },
    enqueue(action: QueuedKind, payload: object): void {
      if (db.grove.socialQueueCount() >= LIMITS.queueMax)
        throw new SocialError('limit', 'Too many things are waiting to send. Connect and try again.')
      db.grove.socialQueuePush(action, payload)
    },
  }
}
