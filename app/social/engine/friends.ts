import type { GroveLists, GrovePerson, VisitedPerson } from '@bridge/grove.ts'
import { LEAF_KINDS, LEAF_WORDS, normalizeCode } from '@bridge/groveRules.ts'
import { LIMITS } from '../rules/limits.ts'
import { mapSocialError, SocialError, type SocialErrorCode } from '../rules/socialError.ts'
import type { Ground } from './ground.ts'
import { countsOf, dropFromInbox, inboxItems, type SkippedFollow } from './inbox.ts'
import { EMPTY_GROVE, personOf, shapeLists, shapePerson } from './people.ts'

const OUT_OF_REACH: readonly SocialErrorCode[] = ['offline', 'unavailable']

/** The people around me, and what we send each other. */
export function createFriends(ground: Ground) {
  const {
    db,
    cloud,
    user,
    asked,
    cacheVal,
    cache,
    needId,
    needMe,
    needOnline,
    isOnline,
    iso,
    lastRefreshedAt,
  } = ground

  /** Answers null when the cloud is out of reach, so that the caller can show what it knows. */
  async function reached<Answer>(
    userId: string,
    ask: () => Promise<Answer>,
  ): Promise<{ answer: Answer } | null> {
    if (!isOnline()) return null
    try {
      return { answer: await asked(userId, ask()) }
    } catch (thrown) {
      const error = mapSocialError(thrown)
      if (OUT_OF_REACH.includes(error.code)) return null
      throw error
    }
  }

  async function refreshGrove(userId: string): Promise<boolean> {
    return cache('grove', shapeLists(await asked(userId, cloud.grove())))
  }

  /** A change of what two people are to each other, and what it means on this PC. */
  async function relate<Answer>(
    id: unknown,
    change: (personId: string) => Promise<Answer>,
    onDone: (personId: string, answer: Answer) => void = () => {},
    { withCard = true } = {},
  ): Promise<Answer> {
    const userId = user()
    const personId = needId(id)
    if (withCard) needMe()
    needOnline()
    const answer = await asked(userId, change(personId))
    db._transaction(() => {
      onDone(personId, answer)
      db.grove.socialCacheDelete(`person:${personId}`)
    })
    await refreshGrove(userId)
    return answer
  }

  type ById = { userId?: unknown }

  return {
    refreshGrove,

    async grove({ cached }: { cached?: unknown } = {}) {
      const userId = user()
      const known = cacheVal<GroveLists | null>('grove', null)
      if (cached === true && known) return { ...known, cachedAt: lastRefreshedAt(), stale: !isOnline() }
      if (await reached(userId, () => refreshGrove(userId)))
        return { ...cacheVal('grove', EMPTY_GROVE), cachedAt: iso(), stale: false }
      return { ...(known ?? EMPTY_GROVE), cachedAt: lastRefreshedAt(), stale: true }
    },

    async person({ userId: id }: ById) {
      const userId = user()
      const key = `person:${needId(id)}`
      const found = await reached(userId, () => cloud.person(needId(id)))
      if (found) {
        if (!found.answer) {
          db.grove.socialCacheDelete(key)
          throw new SocialError('not_found', 'That person is not available to you.')
        }
        const person = shapePerson(found.answer)
        db.grove.socialCacheSet(key, person)
        return { person, cachedAt: iso(), stale: false }
      }
      const known = db.grove.socialCacheGet(key)
      if (!known) throw new SocialError('offline')
      return { person: known.value as VisitedPerson, cachedAt: known.updatedAt, stale: true }
    },

    async findByCode({ code: typed }: { code?: unknown }) {
      const userId = user()
      needMe()
      const code = normalizeCode(typed)
      if (!code) throw new SocialError('not_found')
      needOnline()
      const found = await asked(userId, cloud.findByCode(code))
      if (!found) throw new SocialError('not_found')
      const relation = ['pending', 'accepted'].includes(found.relation) ? found.relation : 'none'
      return { person: { ...personOf(found), relation } }
    },

    async growWith({ userId: id }: ById) {
      const answer = await relate(id, cloud.requestFollow, (userId, status) => {
        const skipped = cacheVal<readonly SkippedFollow[]>('inbox_skip', [])
        if (status === 'accepted') cache('inbox_skip', [...skipped, { userId, at: ground.now() }])
      })
      return { status: answer === 'accepted' ? ('accepted' as const) : ('pending' as const) }
    },
    async stopGrowingWith({ userId: id }: ById) {
      await relate(id, cloud.stopFollowing, undefined, { withCard: false })
      return {}
    },
    async respond({ userId: id, accept }: ById & { accept?: unknown }) {
      const done = await relate(
        id,
        (personId) => cloud.respondFollow(personId, accept === true),
        (personId) => dropFromInbox(ground, (item) => item.id === `request:${personId}`),
      )
      return { done, accepted: accept === true && done }
    },
    async removeFollower({ userId: id }: ById) {
      await relate(id, cloud.removeFollower, undefined, { withCard: false })
      return {}
    },
    async block({ userId: id }: ById) {
      await relate(id, cloud.block, (personId) =>
        dropFromInbox(
          ground,
          (item) =>
            ('from' in item && item.from.userId === personId) ||
            ('userId' in item && item.userId === personId),
        ),
      )
      return {}
    },
    async unblock({ userId: id }: ById) {
      await relate(id, cloud.unblock, undefined, { withCard: false })
      return {}
    },

    async sendLeaf({ to, kind, targetId, word }: Readonly<Record<string, unknown>>) {
      const userId = user()
      const isText = (value: unknown): value is string => typeof value === 'string' && value !== ''
      const isOneOf = (words: readonly string[], value: unknown): value is string =>
        words.includes(String(value))
      if (!isText(to)) throw new SocialError('not_allowed', 'Choose who to send it to.')
      if (
        !isOneOf(LEAF_KINDS, kind) ||
        !isOneOf(LEAF_WORDS, word) ||
        !isText(targetId) ||
        targetId.length > LIMITS.targetId
      )
        throw new SocialError('not_allowed', 'That leaf can not be sent.')
      needMe()
      const sent = await reached(userId, () => cloud.sendLeaf(to, kind, targetId, word))
      if (sent) return { queued: false, sent: sent.answer }
      ground.enqueue('leaf', { to, kind, targetId, word })
      return { queued: true, sent: false }
    },

    async markSeen({ leafIds = [], eventIds = [] }: { leafIds?: unknown; eventIds?: unknown }) {
      const userId = user()
      const texts = (ids: unknown): string[] =>
        Array.isArray(ids) ? ids.filter((id) => typeof id === 'string') : []
      const ids = texts(leafIds)
      const events = texts(eventIds)
      dropFromInbox(
        ground,
        (item) => events.includes(item.id) || (item.kind === 'leaf' && ids.includes(item.leafId)),
      )
      if (ids.length > 0) {
        try {
          needOnline()
          await asked(userId, cloud.markSeen(ids))
        } catch (thrown) {
          const error = mapSocialError(thrown)
          if (![...OUT_OF_REACH, 'auth'].includes(error.code)) throw error
          ground.enqueue('seen', { ids })
        }
      }
      return { counts: countsOf(inboxItems(ground)) }
    },

    /** As I know them from my lists. */
    knownPerson(personId: string): GrovePerson {
      const known = cacheVal('grove', EMPTY_GROVE).following.find(({ userId }) => userId === personId)
      return personOf({ ...known, userId: personId })
    },
  }
}
export type Friends = ReturnType<typeof createFriends>
