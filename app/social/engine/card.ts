import { cleanName, formatCode, isThisWeek, lastingOf, validAvatar } from '@bridge/groveRules.ts'
import type { Snapshot } from '@bridge/grove.ts'
import type { GroveCard } from '@bridge/status.ts'
import { GROVE_PAUSED } from '../../database/backup.ts'
import * as settingsSync from '../../sync/settingsSync.ts'
import { profilePatch, toMe } from '../rules/card.ts'
import { LIMITS } from '../rules/limits.ts'
import { sanitizeSnapshot } from '../rules/snapshot.ts'
import { SocialError } from '../rules/socialError.ts'
import type { Adoption } from './adoption.ts'
import { quietly, same, type Ground } from './ground.ts'

/** `at` is when the page has handed it over, or when friends got it. */
type Dated = { readonly data: Snapshot; readonly at: number }

const pauseKey = (userId: string): string => `${GROVE_PAUSED}${userId}`

/** My own card and what it shows. */
export function createCard(ground: Ground, { adopt }: Adoption) {
  const { db, cloud, user, asked, cacheVal, cache, me } = ground

  const published = () => cacheVal<Dated | null>('snapshot_published', null)
  const waiting = () => cacheVal<Dated | null>('snapshot_pending', null)

  /** By the newest settings that this PC knows of. */
  function stillShown(data: Snapshot): Snapshot {
    const { visibility } = (settingsSync.remote(db)?.data['grove'] ?? {}) as {
      readonly visibility?: Readonly<Record<string, boolean>>
    }
    return Object.fromEntries(Object.entries(data).filter(([field]) => visibility?.[field] !== false))
  }

  const showsTooMuch = (card = published()): boolean =>
    card !== null && !same(stillShown(card.data), card.data)

  async function reloadMe(userId: string): Promise<GroveCard | null> {
    const found = await asked(userId, cloud.getMe())
    const card = found && toMe(userId, found.profile, found.code)
    if (card) cache('me', card)
    else db.grove.socialCacheDelete('me')
    return card
  }

  const isPaused = (userId: string): boolean =>
    db._get('SELECT 1 FROM app_meta WHERE key = ?', [pauseKey(userId)]) !== null

  async function showNothing(userId: string): Promise<void> {
    await asked(userId, cloud.publishSnapshot({}))
    cache('snapshot_published', { data: {}, at: ground.now() })
    db.grove.socialCacheDelete('snapshot_pending')
  }

  async function saveMe(card: unknown) {
    const userId = user()
    const patch = profilePatch(card)
    if (Object.keys(patch).length === 0) return { me: me() }
    await asked(userId, cloud.saveMe(patch))
    return { me: await reloadMe(userId) }
  }

  return {
    saveMe,
    showsTooMuch,

    async startGrove({ displayName, avatar }: { displayName?: unknown; avatar?: unknown }) {
      const userId = user()
      adopt(userId)
      const name = cleanName(displayName)
      if (!name) throw new SocialError('not_allowed', 'Please choose a name friends will see.')
      if (!validAvatar(avatar)) throw new SocialError('not_allowed', 'That picture can not be used.')
      await asked(userId, cloud.ensureMe(name, avatar ?? null))
      return { me: await reloadMe(userId) }
    },

    async rotateCode() {
      const userId = user()
      const { code = null } = await asked(userId, cloud.rotateCode())
      const card = me()
      if (!card) return { me: await reloadMe(userId) }
      const changed = { ...card, code, codeText: formatCode(code) }
      cache('me', changed)
      return { me: changed }
    },

    /** Best effort: the answer says which of the two steps have reached the cloud. */
    async pause() {
      const userId = user()
      const reached = { findable: false, snapshot: false }
      if (!ground.isOnline()) return reached
      const hasCard = me() !== null
      if (hasCard)
        await quietly(async () => {
          await saveMe({ findable: false })
          reached.findable = true
        })
      await quietly(async () => {
        await showNothing(userId)
        reached.snapshot = true
      })
      if (!reached.snapshot || reached.findable !== hasCard) return reached
      db._upsert('app_meta', ['key'], ['key', 'value'], { key: pauseKey(userId), value: ground.iso() })
      await asked(userId, ground.hearAccount())
      return reached
    },

    /**
     * Whether the person has paused Grove on another PC. This one may have sent a card a moment later; but they may also
     * have come back meanwhile, so the account is heard first.
     */
    async takesPause(userId: string): Promise<boolean> {
      if (!isPaused(userId) || !(await asked(userId, ground.hearAccount())) || !isPaused(userId)) return false
      await showNothing(userId)
      return true
    },

    /** Grove is switched on here: whoever has not heard of the pause by now never does. The others stay switched off. */
    endPause: (userId: string): void =>
      void db._run('DELETE FROM app_meta WHERE key = ?', [pauseKey(userId)]),

    /** Only keeps it; the next cycle sends it when it is due. */
    publishSnapshot({ data }: { data?: unknown }) {
      user()
      const clean = sanitizeSnapshot(data)
      if (Buffer.byteLength(JSON.stringify(clean)) > LIMITS.snapshotBytes)
        throw new SocialError('limit', 'That snapshot is too large.')
      cache('snapshot_pending', { data: clean, at: ground.now() } satisfies Dated)
      return { data: clean }
    },

    /**
     * Friends lose at once what was unticked, without waiting for a new card; answers whether they have. What was taken
     * off on another PC meanwhile must not come back, so the account is heard first.
     */
    async takeBack(userId = user()): Promise<boolean> {
      if (!showsTooMuch()) return true
      if (!(await asked(userId, ground.hearAccount()))) return false
      // Another PC may have sent a newer card than this one.
      const { snapshot, snapshotAt } = (await asked(userId, cloud.person(userId))) ?? {}
      const now = ground.now()
      const shown = sanitizeSnapshot(snapshot)
      const data = stillShown(lastingOf(shown, snapshotAt ?? now, now))
      if (!same(stillShown(shown), shown)) await asked(userId, cloud.publishSnapshot(data))
      // The page makes a new card, which need not wait its turn; one that still waits was made before.
      cache('snapshot_published', { data, at: now - ground.snapshotEveryMs } satisfies Dated)
      if (showsTooMuch(waiting())) db.grove.socialCacheDelete('snapshot_pending')
      return true
    },

    /** New fields go up at once; changed values wait their turn. The account is heard first here, too. */
    async publishDue(userId: string): Promise<boolean> {
      const pending = waiting()
      if (!pending) return false
      const last = published()
      const forget = () => db.grove.socialCacheDelete('snapshot_pending')
      // Of a new week the same data are news: friends see no week that is over.
      const isOfThisWeek = last !== null && isThisWeek(last.at, ground.now())
      if (isOfThisWeek && same(last.data, pending.data)) {
        forget()
        return false
      }
      const fields = (data: Snapshot) => Object.keys(data).toSorted()
      if (
        isOfThisWeek &&
        same(fields(last.data), fields(pending.data)) &&
        ground.now() - last.at < ground.snapshotEveryMs
      )
        return false
      const account = await asked(userId, ground.hearAccount())
      if (!account) return false
      if (pending.at < account.since || isPaused(userId)) {
        forget()
        return false
      }
      const data = stillShown(pending.data)
      await asked(userId, cloud.publishSnapshot(data))
      cache('snapshot_published', { data, at: ground.now() })
      // The page may have handed over a newer one meanwhile.
      if (same(waiting(), pending)) forget()
      return true
    },
  }
}
export type Card = ReturnType<typeof createCard>
