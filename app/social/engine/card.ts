import { cleanName, formatCode, isThisWeek, validAvatar } from '@bridge/groveRules.ts'
import type { Snapshot } from '@bridge/grove.ts'
import type { GroveCard } from '@bridge/status.ts'
import { profilePatch, toMe } from '../rules/card.ts'
import { LIMITS } from '../rules/limits.ts'
import { sanitizeSnapshot } from '../rules/snapshot.ts'
import { SocialError } from '../rules/socialError.ts'
import type { Adoption } from './adoption.ts'
import { same, type Ground } from './ground.ts'

/** `at` is when the page has handed it over. */
type Pending = { readonly data: Snapshot; readonly at: number }

/** Null while the person has paused Grove. */
function stillShown(data: Snapshot, { grove }: Readonly<Record<string, unknown>>): Snapshot | null {
  const { enabled, visibility } = (grove ?? {}) as {
    readonly enabled?: boolean
    readonly visibility?: Readonly<Record<string, boolean>>
  }
  if (enabled === false) return null
  return Object.fromEntries(Object.entries(data).filter(([field]) => visibility?.[field] !== false))
}

/** My own card and what it shows. */
export function createCard(ground: Ground, { adopt }: Adoption) {
  const { db, cloud, user, asked, cacheVal, cache, me } = ground

  async function reloadMe(userId: string): Promise<GroveCard | null> {
    const found = await asked(userId, cloud.getMe())
    const card = found && toMe(userId, found.profile, found.code)
    if (card) cache('me', card)
    else db.grove.socialCacheDelete('me')
    return card
  }

  return {
    async startGrove({ displayName, avatar }: { displayName?: unknown; avatar?: unknown }) {
      const userId = user()
      adopt(userId)
      const name = cleanName(displayName)
      if (!name) throw new SocialError('not_allowed', 'Please choose a name friends will see.')
      if (!validAvatar(avatar)) throw new SocialError('not_allowed', 'That picture can not be used.')
      await asked(userId, cloud.ensureMe(name, avatar ?? null))
      return { me: await reloadMe(userId) }
    },

    async saveMe(card: unknown) {
      const userId = user()
      const patch = profilePatch(card)
      if (Object.keys(patch).length === 0) return { me: me() }
      await asked(userId, cloud.saveMe(patch))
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

    /** Only keeps it; the next cycle sends it when it is due. */
    publishSnapshot({ data }: { data?: unknown }) {
      user()
      const clean = sanitizeSnapshot(data)
      if (Buffer.byteLength(JSON.stringify(clean)) > LIMITS.snapshotBytes)
        throw new SocialError('limit', 'That snapshot is too large.')
      cache('snapshot_pending', { data: clean, at: ground.now() } satisfies Pending)
      return { data: clean }
    },

    /**
     * A field that was taken off leaves the cloud at once; changed values wait their turn. What was taken off on another
     * PC meanwhile must not come back, so the account is heard first.
     */
    async publishDue(userId: string): Promise<boolean> {
      const pending = cacheVal<Pending | null>('snapshot_pending', null)
      if (!pending) return false
      const published = cacheVal<{ readonly data: Snapshot; readonly at: number } | null>(
        'snapshot_published',
        null,
      )
      const forget = () => db.grove.socialCacheDelete('snapshot_pending')
      // Of a new week the same data are news: friends see no week that is over.
      const isOfThisWeek = published !== null && isThisWeek(published.at, ground.now())
      if (isOfThisWeek && same(published.data, pending.data)) {
        forget()
        return false
      }
      const fields = (data: Snapshot) => Object.keys(data).toSorted()
      if (
        isOfThisWeek &&
        same(fields(published.data), fields(pending.data)) &&
        ground.now() - published.at < ground.snapshotEveryMs
      )
        return false
      const account = await asked(userId, ground.hearAccount())
      if (!account) return false
      const data = pending.at >= account.since ? stillShown(pending.data, account.settings) : null
      if (!data) {
        forget()
        return false
      }
      await asked(userId, cloud.publishSnapshot(data))
      cache('snapshot_published', { data, at: ground.now() })
      // The page may have handed over a newer one meanwhile.
      if (same(cacheVal('snapshot_pending', null), pending)) forget()
      return true
    },
  }
}
export type Card = ReturnType<typeof createCard>
