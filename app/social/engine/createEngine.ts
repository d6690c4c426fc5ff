import type { GroveCard } from '@bridge/status.ts'
import type { GroveCounts } from '@bridge/grove.ts'
import { toMe } from '../rules/card.ts'
import { parkSharedGoals } from '../../database/parkedGoals.ts'
import { createAdoption } from './adoption.ts'
import { createCard } from './card.ts'
import { createDepartures } from './departures.ts'
import { createFriends } from './friends.ts'
import { createGround, CURSOR_BEHIND_MS, same, type EngineOptions } from './ground.ts'
import { countsOf, dropFromInbox, inboxFrom, inboxItems, timeOfAnswer, type SkippedFollow } from './inbox.ts'
import { unlessHeld } from './ownRows.ts'
import { EMPTY_GROVE } from './people.ts'
import { flushQueue } from './queue.ts'
import { createReconcile } from './reconcile.ts'
import { createSharedActions } from './sharedActions.ts'
import { createItemCache } from './sharedItems.ts'
import { createSharedPull, type ChangedPart } from './sharedPull.ts'
import { createSharedPush } from './sharedPush.ts'

/** What the screens read again. */
export type GrovePart = ChangedPart | 'me' | 'queue' | 'inbox' | 'grove'

export type CycleResult = {
  readonly state: 'ready' | 'needsProfile' | 'paused'
  readonly me: GroveCard | null
  readonly counts: GroveCounts
  readonly changed: readonly GrovePart[]
}

/** What a later card must not begin with, should this one have been deleted on another PC. */
const ofMyCard = ['me', 'grove', 'inbox', 'inbox_events', 'snapshot_pending', 'snapshot_published'] as const

/**
 * Grove between the local store and the backend. It never pays coins, never writes a partner's check-in into the habit
 * logs, and reads nothing of the person's data but habits, their logs and goals.
 */
export function createEngine(options: EngineOptions) {
  const ground = createGround(options)
  const { db, cloud, user, asked, cache, cacheVal, me, iso } = ground
  const items = createItemCache(ground)
  const adoption = createAdoption(ground)
  const card = createCard(ground, adoption)
  const friends = createFriends(ground)
  const push = createSharedPush(ground, items)
  const departures = createDepartures(ground, items)
  const pull = createSharedPull(ground, items, departures)
  const reconcile = createReconcile(ground, { items, pull, departures })
  const { publishDue, takesPause, ...cardActions } = card
  const { refreshGrove, knownPerson: _knownPerson, ...friendActions } = friends

  async function syncShared(userId: string): Promise<readonly ChangedPart[]> {
    const published = await unlessHeld(push.publishCheckins(userId))
    const pulled = await pull.pullShared(userId)
    const settled = await reconcile.withCloud(userId)
    // Last: what was written here into a goal that has ended, or that I have left elsewhere, belongs into its copy.
    await unlessHeld(push.pushGoals(userId))
    return [...(published ? (['checkins'] as const) : []), ...pulled, ...settled]
  }

  function withoutCard(userId: string): CycleResult {
    const changed: GrovePart[] = [...reconcile.withoutCard(userId)]
    if (me()) changed.push('me')
    if (inboxItems(ground).length > 0) changed.push('inbox')
    db._transaction(() => {
      for (const key of ofMyCard) db.grove.socialCacheDelete(key)
      db.setSyncState('social_last_refreshed', iso())
    })
    return { state: 'needsProfile', me: null, counts: countsOf([]), changed }
  }

  async function refreshInbox(userId: string, startedAt: number): Promise<void> {
    const answer = (await asked(userId, cloud.inbox(db.getSyncState('social_inbox_since')))) ?? {}
    const remembered = {
      events: cacheVal('inbox_events', []),
      skipped: cacheVal<readonly SkippedFollow[]>('inbox_skip', []),
    }
    const {
      items: bell,
      events,
      skipped,
    } = inboxFrom(answer, remembered, startedAt, (itemId) => items.all()[itemId]?.title)
    db._transaction(() => {
      db.setSyncState('social_inbox_since', iso(timeOfAnswer(answer, startedAt) - CURSOR_BEHIND_MS))
      cache('inbox_events', events)
      cache('inbox_skip', skipped)
      cache('inbox', bell)
    })
  }

  /** "You're growing with Ada now" is no news once Ada has gone. */
  function forgetWhoLeft(): void {
    const { following } = cacheVal('grove', EMPTY_GROVE)
    const isHere = new Set(following.map(({ userId }) => userId))
    dropFromInbox(ground, (item) => item.kind === 'accepted' && !isHere.has(item.userId))
  }

  return {
    ...cardActions,
    ...friendActions,
    ...createSharedActions(ground, { items, push, pull, departures, reconcile, friends, adoption }),
    ...adoption,
    me,
    inboxItems: () => inboxItems(ground),
    counts: () => countsOf(inboxItems(ground)),
    lastRefreshedAt: ground.lastRefreshedAt,
    queueCount: () => db.grove.socialQueueCount(),
    pendingShared: () => db.grove.sharedPending().size,
    publishDue: () => publishDue(user()),

    /** Brings this PC in step with the backend. */
    async cycle(): Promise<CycleResult> {
      const userId = user()
      adoption.adopt(userId)
      if (await takesPause(userId)) {
        db.setSyncState('social_last_refreshed', iso())
        return { state: 'paused', me: me(), counts: countsOf([]), changed: [] }
      }
      const startedAt = ground.now()
      const changed = new Set<GrovePart>()
      const bell = inboxItems(ground)

      const found = await asked(userId, cloud.getMe())
      const mine = found && toMe(userId, found.profile, found.code)
      if (!mine) return withoutCard(userId)
      if (cache('me', mine)) changed.add('me')

      const waiting = db.grove.socialQueueCount()
      await flushQueue(ground, userId)
      if (db.grove.socialQueueCount() !== waiting) changed.add('queue')
      await unlessHeld(publishDue(userId))
      await unlessHeld(card.takeBack(userId))
      for (const part of await syncShared(userId)) changed.add(part)
      await refreshInbox(userId, startedAt)
      if (await refreshGrove(userId)) changed.add('grove')
      forgetWhoLeft()
      if (!same(inboxItems(ground), bell)) changed.add('inbox')

      db.setSyncState('social_last_refreshed', iso())
      return { state: 'ready', me: me(), counts: countsOf(inboxItems(ground)), changed: [...changed] }
    },

    /** The last push before a sign-out. It never fails: false when something stays unsent. */
    async flushShared(): Promise<boolean> {
      try {
        if (!ground.isOnline() || db.grove.sharedOutboxCount() === 0) return false
        return await push.pushGoals(user())
      } catch {
        return false
      }
    },

    /** When the session ends: the shared goals wait for the same account. */
    parkShared(): void {
      const served = db.getSyncState('social_user_id')
      if (served) parkSharedGoals(db, served)
    },

    /** Hands over what the screens have not been told yet, once. */
    takeEvents() {
      const events = { notices: [...ground.notices], applied: [...ground.applied] }
      ground.notices.length = 0
      ground.applied.clear()
      return events
    },
  }
}
export type GroveEngine = ReturnType<typeof createEngine>
