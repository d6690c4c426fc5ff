import { randomUUID } from 'node:crypto'
import { capOf, cutText, TITLE_LENGTH, type CheckinDays, type ItemKind } from '@bridge/groveRules.ts'
import { forgetMove, goalMoves, noteMove } from '../../database/goalMoves.ts'
import type { MemberRow } from '../GroveCloud.ts'
import { diffCheckins, habitShareData, localDay, sinceJoining, togetherDays } from '../rules/checkins.ts'
import { mapSocialError, SocialError } from '../rules/socialError.ts'
import { goalData } from '../sharedGoalRows.ts'
import type { Adoption } from './adoption.ts'
import type { Departures } from './departures.ts'
import type { Friends } from './friends.ts'
import { quietly, type Ground } from './ground.ts'
import { dropFromInbox } from './inbox.ts'
import type { Reconcile } from './reconcile.ts'
import type { ItemCache, MemberEntries, MemberEntry, SharedItemEntry } from './sharedItems.ts'
import type { SharedPull } from './sharedPull.ts'
import type { SharedPush } from './sharedPush.ts'

/** The whole history of a habit, for the days kept together. */
const EVERY_DAY = 36_500

type Payload = Readonly<Record<string, unknown>>
type Parts = {
  readonly items: ItemCache
  readonly push: SharedPush
  readonly pull: SharedPull
  readonly departures: Departures
  readonly reconcile: Reconcile
  readonly friends: Friends
  readonly adoption: Adoption
}

const hereOrInvited = (members: MemberEntries): number =>
  Object.values(members).filter(({ status }) => status === 'active' || status === 'invited').length

const copied = (itemId: string, goalId: string | undefined) => (goalId ? { itemId, goalId } : { itemId })

/** What the person does with the habits and goals that they share. */
export function createSharedActions(ground: Ground, parts: Parts) {
  const { items, push, pull, departures, reconcile, friends, adoption } = parts
  const { db, cloud, user, asked, needId, needMe, needOnline, iso, isOnline, lastRefreshedAt } = ground

  const roomOf = (itemId: string): number =>
    capOf(items.all()[itemId]?.kind) - hereOrInvited(items.members(itemId))

  function needItem(id: unknown): SharedItemEntry {
    const entry = items.all()[needId(id)]
    if (!entry) throw new SocialError('not_found', 'That shared item is not available to you.')
    return entry
  }

  function needHabit(id: unknown) {
    const habit = db.sharedGoals.getHabitRow(needId(id))
    if (!habit) throw new SocialError('not_found', 'That habit is not here any more.')
    return habit
  }

  /** A new item in the backend, with me as its only member. */
  async function create(
    userId: string,
    kind: ItemKind,
    title: string,
    data: Payload,
    id: string = randomUUID(),
  ): Promise<SharedItemEntry> {
    await asked(userId, cloud.sharedCreate(id, kind, cutText(title, TITLE_LENGTH), data))
    return { id, kind, title, data, ownerId: userId }
  }

  function remember(entry: SharedItemEntry): void {
    const me = needMe()
    items.setAll({ ...items.all(), [entry.id]: entry })
    const owner: MemberEntry = {
      userId: entry.ownerId,
      role: 'owner',
      status: 'active',
      joinedAt: iso(),
      name: me.displayName || 'You',
      avatar: me.avatar,
    }
    items.setMembers(entry.id, { [entry.ownerId]: owner })
  }

  /** Whether the goal has become this item already, by a try whose answer got lost or by a cycle that came between. */
  function hasBecome(itemId: string): boolean {
    if (!departures.isHere(itemId)) return false
    reconcile.moves()
    return true
  }

  return {
    async shareHabit({ habitId }: Payload) {
      const userId = user()
      needId(habitId)
      needMe()
      needOnline()
      const habit = needHabit(habitId)
      const linked = habit.shared_habit_id
      if (linked && items.all()[linked]) return { itemId: linked, existing: true as const }
      const entry = await create(userId, 'habit', habit.title || 'Habit', habitShareData(habit))
      db._transaction(() => {
        db.sharedGoals.setHabitLink(habit.id, entry.id)
        remember(entry)
      })
      return { itemId: entry.id }
    },

    async shareGoal({ goalId: id }: Payload) {
      const userId = user()
      const oldId = needId(id)
      needMe()
      needOnline()
      const goal = db.sharedGoals.getSharedRow('goals', oldId)
      if (!goal) throw new SocialError('not_found', 'That goal is not here any more.')
      if (goal['shared_id']) return { goalId: oldId, oldId, existing: true as const }
      const earlier = goalMoves(db).get(oldId)?.to
      if (earlier) await pull.pullShared(userId, earlier)
      if (earlier && hasBecome(earlier)) return { goalId: earlier, oldId }
      const goalId = randomUUID()
      // Should the answer get lost, the next cycle brings the item and moves the goal into it.
      noteMove(db, oldId, goalId)
      const entry = await create(userId, 'goal', String(goal['title'] || 'Goal'), goalData(goal), goalId)
      if (hasBecome(goalId)) return { goalId, oldId }
      try {
        db._transaction(() => {
          remember(entry)
          if (!db.sharedGoals.shareGoalLocal(oldId, { goalId }))
            throw new SocialError('not_found', 'That goal is not here any more.')
        })
      } catch (error) {
        // An item that nobody else has seen does no harm should this fail too.
        await cloud.sharedEnd(entry.id).catch(() => false)
        throw error
      }
      ground.applied.add('goals')
      return { goalId, oldId }
    },

    async invite({ itemId: id, userIds }: Payload) {
      const userId = user()
      const { id: itemId, kind } = needItem(id)
      needOnline()
      const given: readonly unknown[] = Array.isArray(userIds) ? userIds : []
      const people = [...new Set(given.filter((one) => typeof one === 'string' && one !== ''))]
        .map(String)
        .slice(0, capOf(kind))
      if (people.length === 0) throw new SocialError('not_allowed', 'Choose who to invite.')
      const results: { userId: string; status?: string; error?: string }[] = []
      for (const personId of people) {
        if (roomOf(itemId) <= 0) {
          results.push({ userId: personId, error: 'limit' })
          continue
        }
        try {
          const status = (await asked(userId, cloud.sharedInvite(itemId, personId))) || 'invited'
          results.push({ userId: personId, status })
          const known = items.members(itemId)
          const invited: MemberEntry = {
            role: 'member',
            status: status as MemberRow['status'],
            joinedAt: known[personId]?.joinedAt ?? null,
            ...friends.knownPerson(personId),
          }
          items.setMembers(itemId, { ...known, [personId]: invited })
        } catch (thrown) {
          const error = mapSocialError(thrown)
          if (['offline', 'auth', 'unavailable', 'not_signed_in'].includes(error.code)) throw error
          results.push({ userId: personId, error: error.code })
        }
      }
      await quietly(() => pull.pullShared(userId, itemId))
      return { results }
    },

    async respondInvite({ itemId: id, accept, habitId }: Payload) {
      const userId = user()
      const itemId = needId(id)
      needMe()
      needOnline()
      const accepted = accept === true
      const habit = accepted && habitId ? needHabit(habitId) : null
      const link = (to: string | null) => habit && db.sharedGoals.setHabitLink(habit.id, to)
      // Before the cloud is asked, since its answer may get lost. A cycle unlinks a habit whose join did not come about.
      link(itemId)
      if (accepted) forgetMove(db, itemId)
      const isAnswered = await asked(userId, cloud.sharedRespond(itemId, accepted))
      if (accepted) await quietly(() => pull.pullShared(userId, itemId))
      if (!isAnswered && !(accepted && items.all()[itemId])) {
        link(habit?.shared_habit_id ?? null)
        throw new SocialError('not_found', 'That invite is no longer there.')
      }
      db._transaction(() => {
        dropFromInbox(ground, (item) => item.id === `invite:${itemId}`)
        link(itemId)
      })
      return { done: true, accepted, itemId }
    },

    async leave({ itemId: id, keepCopy }: Payload) {
      const userId = user()
      const itemId = needId(id)
      needOnline()
      const entry = items.all()[itemId]
      const isGoal = entry?.kind === 'goal' || departures.isHere(itemId)
      const wantsCopy = isGoal && keepCopy === true
      if (isGoal) await quietly(() => push.pushGoals(userId))
      if (wantsCopy) await quietly(() => pull.pullShared(userId, itemId))
      departures.wishCopy(itemId, wantsCopy)
      const left = await asked(userId, cloud.sharedLeave(itemId))
      if (!entry && !isGoal && !left)
        throw new SocialError('not_found', 'That shared item is not available to you.')
      if (wantsCopy) return copied(itemId, departures.keepCopy(itemId))
      departures.dropItem(itemId)
      return { itemId }
    },

    async removeMember({ itemId: id, userId: personId }: Payload) {
      const userId = user()
      const { id: itemId } = needItem(id)
      const person = needId(personId)
      needOnline()
      await asked(userId, cloud.sharedRemoveMember(itemId, person))
      await quietly(() => pull.pullShared(userId, itemId))
      return {}
    },

    async endShare({ itemId: id, keepCopy }: Payload) {
      const userId = user()
      const { id: itemId, kind } = needItem(id)
      needOnline()
      if (kind === 'goal') await quietly(() => push.pushGoals(userId))
      if (!(await asked(userId, cloud.sharedEnd(itemId)))) {
        // Either it has ended already, or somebody else owns it by now and it goes on for all.
        await pull.pullShared(userId, itemId)
        const now = items.all()[itemId]
        if (now && !now.ended) throw new SocialError('not_allowed')
      } else if (kind === 'goal') await quietly(() => pull.pullShared(userId, itemId))
      if (kind === 'goal' && keepCopy !== false) return copied(itemId, departures.keepCopy(itemId))
      departures.dropItem(itemId)
      return { itemId }
    },

    async endedChoice({ itemId: id, keep }: Payload) {
      user()
      const { id: itemId, kind, ended } = needItem(id)
      if (kind !== 'goal' || !ended) throw new SocialError('not_allowed', 'That goal is still being shared.')
      if (keep === true) return copied(itemId, departures.keepCopy(itemId))
      departures.dropItem(itemId)
      return { itemId }
    },

    async sharedGoals() {
      const userId = user()
      const goals = Object.values(items.all()).filter(({ kind }) => kind === 'goal')
      return {
        items: goals.map(({ id, title, ownerId, ended }) => {
          const members = items.members(id)
          return {
            id,
            title,
            ownerId,
            amOwner: ownerId === userId,
            ended: ended ? { ...ended, byName: members[ended.by]?.name ?? 'Someone' } : null,
            members: Object.values(members).filter(({ status }) => status === 'active').length,
            room: Math.max(0, roomOf(id)),
            cap: capOf('goal'),
          }
        }),
        pendingShared: db.grove.sharedPending().size,
        cachedAt: lastRefreshedAt(),
        stale: !isOnline(),
      }
    },

    /** From the cache alone, so also while Grove is switched off: what is written then goes to these people later. */
    async members({ itemId: id }: Payload) {
      const userId = adoption.served()
      const { ended = null, ...item } = needItem(id)
      const joined = ({ joinedAt }: MemberEntry) => joinedAt ?? '~'
      const members = Object.values(items.members(item.id))
        .map((member) => ({ ...member, isMe: member.userId === userId }))
        .toSorted(
          (one, other) => Number(other.isMe) - Number(one.isMe) || (joined(one) < joined(other) ? -1 : 1),
        )
      return {
        item: { ...item, amOwner: item.ownerId === userId, ended },
        members,
        room: Math.max(0, roomOf(item.id)),
        cap: capOf(item.kind),
        cachedAt: lastRefreshedAt(),
        stale: !isOnline(),
      }
    },

    async checkins({ itemId: id }: Payload) {
      const userId = user()
      const { id: itemId } = needItem(id)
      const { [userId]: _mine, ...days } = items.checkins(itemId)
      const members = items.members(itemId)
      const habit = db.sharedGoals.linkedHabits().find(({ shared_habit_id }) => shared_habit_id === itemId)
      const today = localDay(ground.now())
      const mine: CheckinDays = habit
        ? diffCheckins(db.sharedGoals.habitLogsSince(habit.id, ''), {}, today, EVERY_DAY).next
        : {}
      const together = togetherDays(
        sinceJoining(mine, members[userId]?.joinedAt),
        Object.entries(days).map(([id, theirs]) => sinceJoining(theirs, members[id]?.joinedAt)),
        items.together(itemId),
      )
      items.setTogether(itemId, together)
      return { days, together, cachedAt: lastRefreshedAt(), stale: !isOnline() }
    },

    async forgetMe() {
      const userId = user()
      needOnline()
      await quietly(() => push.pushGoals(userId))
      await quietly(() => pull.pullShared(userId))
      // What I own stays mine, whoever goes on with it; and a goal that has ended would be gone for good.
      for (const { id, kind, ownerId, ended } of Object.values(items.all()))
        departures.wishCopy(id, kind === 'goal' && (ownerId === userId || ended !== undefined))
      await asked(userId, cloud.forgetMe())
      db._transaction(() => {
        reconcile.withoutCard(userId)
        adoption.clearAll()
        db.setSyncState('social_user_id', userId)
      })
      ground.applied.add('goals')
      return {}
    },
  }
}
