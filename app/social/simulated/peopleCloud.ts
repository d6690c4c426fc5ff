import { cleanName, LEAF_KINDS, LEAF_WORDS, normalizeCode, validAvatar } from '@bridge/groveRules.ts'
import type { CloudPerson, FoundPerson, GroveCloud, PersonCard } from '../GroveCloud.ts'
import { LIMITS } from '../rules/limits.ts'
import type { ProfileRow } from '../rules/card.ts'
import { SocialError } from '../rules/socialError.ts'
import { isoNow, type Person, type World } from './world.ts'

const INBOX_DAYS_MS = 30 * 86_400_000

type SharedOperation = Extract<keyof GroveCloud, `shared${string}`>
type Entered<Cloud> = {
  [Name in keyof Cloud]: Cloud[Name] extends (...args: infer Args) => Promise<infer Answer>
    ? (me: string, ...args: Args) => Answer
    : never
}
/** Operations that know who calls, before they are made asynchronous. */
export type PeopleRules = Entered<Omit<GroveCloud, SharedOperation>>
export type SharedRules = Entered<Pick<GroveCloud, SharedOperation>>

export const refuse = (code: string): never => {
  throw new SocialError(code)
}

const rowOf = ({ id, code: _code, ...columns }: Person): ProfileRow => ({ user_id: id, ...columns })

export function peopleRules(world: World): PeopleRules {
  const needCard = (me: string): Person => world.people.get(me) ?? refuse('needs_profile')
  const need = (allowed: boolean, code: string): void => void (allowed || refuse(code))
  const card = (me: string, userId: string): PersonCard => world.card(me, userId) ?? { userId }
  const hasBlocked = (me: string, userId: string): boolean =>
    world.blocks.some(({ blocker, blocked }) => blocker === me && blocked === userId)
  const visible = (me: string) => (userId: string) => !world.isBlocked(me, userId)

  return {
    getMe: (me) => {
      const person = world.people.get(me)
      return person ? { profile: rowOf(person), code: person.code } : null
    },
    ensureMe: (me, name, avatar) => {
      const known = world.people.get(me)
      if (known) return { code: known.code }
      need(validAvatar(avatar), 'unknown')
      const code = world.newCode()
      world.people.set(me, {
        id: me,
        display_name: cleanName(name) || 'Friend',
        avatar: avatar ?? null,
        about: null,
        approve_followers: true,
        findable: true,
        leaves_from: 'grove',
        created_at: isoNow(),
        code,
      })
      return { code }
    },
    saveMe: (me, patch) => {
      const known = needCard(me)
      need(validAvatar(patch.avatar), 'unknown')
      const person = Object.assign(known, patch)
      if ('display_name' in patch || 'avatar' in patch)
        for (const member of world.members)
          if (member.user_id === me && member.status === 'active') world.touch(member, {})
      return rowOf(person)
    },
    rotateCode: (me) => {
      const person = needCard(me)
      need(world.allows(me, 'rotate'), 'rate_limited')
      person.code = world.newCode()
      return { code: person.code }
    },
    findByCode: (me, typed) => {
      const code = normalizeCode(typed)
      if (!code) return null
      need(world.allows(me, 'find'), 'rate_limited')
      const found = [...world.people.values()].find((one) => one.findable && one.code === code)
      if (!found || found.id === me || world.isBlocked(me, found.id)) return null
      const { about: _about, ...shown } = card(me, found.id)
      return { ...shown, relation: world.follow(me, found.id)?.status ?? 'none' } satisfies FoundPerson
    },
    requestFollow: (me, userId) => {
      needCard(me)
      need(Boolean(userId) && userId !== me, 'not_allowed')
      const person = world.people.get(userId) ?? refuse('not_found')
      if (world.isBlocked(me, userId)) return 'pending'
      need(world.allows(me, 'follow'), 'rate_limited')
      const known = world.follow(me, userId)
      if (known) return known.status
      const status = person.approve_followers ? 'pending' : 'accepted'
      const now = isoNow()
      world.follows.push({
        follower: me,
        followee: userId,
        status,
        created_at: now,
        accepted_at: status === 'accepted' ? now : null,
      })
      return status
    },
    respondFollow: (me, userId, accept) => {
      const request = world.follow(userId, me)
      if (request?.status !== 'pending') return false
      if (accept) Object.assign(request, { status: 'accepted', accepted_at: isoNow() })
      else world.follows = world.follows.filter((one) => one !== request)
      return true
    },
    stopFollowing: (me, userId) => {
      world.follows = world.follows.filter((one) => one !== world.follow(me, userId))
    },
    removeFollower: (me, userId) => {
      world.follows = world.follows.filter((one) => one !== world.follow(userId, me))
    },
    block: (me, userId) => {
      if (!userId || userId === me) return false
      if (!hasBlocked(me, userId)) {
        const mine = world.people.get(me)
        const face = mine && { name: mine.display_name, avatar: mine.avatar }
        world.blocks.push({ blocker: me, blocked: userId, face })
      }
      const between = (one: string, other: string) =>
        (one === me && other === userId) || (one === userId && other === me)
      world.follows = world.follows.filter(({ follower, followee }) => !between(follower, followee))
      world.leaves = world.leaves.filter(({ from, to }) => !between(from, to))
      return true
    },
    unblock: (me, userId) => {
      world.blocks = world.blocks.filter(({ blocker, blocked }) => blocker !== me || blocked !== userId)
    },
    sendLeaf: (me, to, kind, targetId, word) => {
      // Who is blocked gets the answer of a stranger.
      if (!to || to === me || hasBlocked(me, to)) return false
      const isLeaf =
        LEAF_KINDS.some((one) => one === kind) &&
        LEAF_WORDS.some((one) => one === word) &&
        String(targetId ?? '').length <= LIMITS.targetId
      need(isLeaf && (world.isAccepted(me, to) || world.isAccepted(to, me)), 'not_allowed')
      if (world.people.get(to)?.leaves_from !== 'grove') return false
      need(world.allows(me, 'leaf'), 'rate_limited')
      const isRepeated = world.leaves.some(
        (leaf) => leaf.from === me && leaf.to === to && leaf.kind === kind && leaf.target_id === targetId,
      )
      if (isRepeated) return false
      world.leaves.push({
        id: world.nextLeafId(),
        from: me,
        to,
        kind,
        target_id: targetId,
        word,
        created_at: isoNow(),
        seen_at: null,
      })
      return true
    },
    grove: (me) => {
      const sees = visible(me)
      const followers = world.follows.filter(({ follower, followee }) => followee === me && sees(follower))
      return {
        following: world.follows
          .filter(({ follower, followee }) => follower === me && sees(followee))
          .map(({ followee, status }) => ({
            ...card(me, followee),
            status,
            ...world.snapshotFor(me, followee),
          })),
        followers: followers
          .filter(({ status }) => status === 'accepted')
          .map(({ follower, accepted_at }) => ({ ...card(me, follower), since: accepted_at })),
        requests: followers
          .filter(({ status }) => status === 'pending')
          .map(({ follower, created_at }) => ({ ...card(me, follower), at: created_at })),
        blocked: world.blocks.filter(({ blocker }) => blocker === me).map(({ blocked }) => card(me, blocked)),
      }
    },
    person: (me, userId) => {
      const shown = world.card(me, userId)
      const isNear = Boolean(world.follow(me, userId) ?? world.follow(userId, me))
      if (!shown || (me !== userId && (world.isBlocked(me, userId) || !isNear))) return null
      return {
        ...shown,
        iFollow: world.follow(me, userId)?.status ?? null,
        followsMe: world.isAccepted(userId, me),
        ...world.snapshotFor(me, userId),
        shared: [...world.items.values()]
          .filter(({ id, deleted_at }) => !deleted_at && world.isActive(id, me) && world.isActive(id, userId))
          .map(({ id, kind, title }) => ({ id, kind, title })),
      } satisfies CloudPerson
    },
    inbox: (me, since) => {
      const cutOff = since ? Date.parse(since) : Date.now() - INBOX_DAYS_MS
      const isNew = (at: string | null): boolean => at !== null && Date.parse(at) > cutOff
      const sees = visible(me)
      return {
        now: isoNow(),
        requests: world.follows
          .filter(
            ({ followee, follower, status }) => followee === me && status === 'pending' && sees(follower),
          )
          .map(({ follower, created_at }) => ({ ...card(me, follower), at: created_at })),
        accepted: world.follows
          .filter(
            ({ follower, status, accepted_at }) =>
              follower === me && status === 'accepted' && isNew(accepted_at),
          )
          .map(({ followee, accepted_at }) => ({ ...card(me, followee), at: accepted_at })),
        invites: world.members.flatMap(({ user_id, item_id, invited_by, updated_at }) => {
          const item = world.items.get(item_id)
          if (user_id !== me || !world.isInvited(item_id, me) || !item || item.deleted_at) return []
          const from = invited_by ? world.card(me, invited_by) : null
          return [
            { itemId: item.id, kind: item.kind, title: item.title, data: item.data, from, at: updated_at },
          ]
        }),
        joined: world.members
          .filter(({ item_id, user_id, status, joined_at }) => {
            const mine = world.member(item_id, me)
            const isMine = mine?.role === 'owner' && mine.status === 'active'
            return user_id !== me && status === 'active' && isNew(joined_at) && isMine && sees(user_id)
          })
          .map(({ item_id, user_id, joined_at }) => ({
            ...card(me, user_id),
            itemId: item_id,
            at: joined_at,
          })),
        leaves: world.leaves
          .filter(({ to, from, seen_at }) => to === me && !seen_at && sees(from))
          .map(({ id, from, kind, target_id, word, created_at }) => ({
            id,
            from: world.card(me, from),
            kind,
            targetId: target_id,
            word,
            at: created_at,
          })),
      }
    },
    markSeen: (me, ids = []) => {
      for (const leaf of world.leaves) if (leaf.to === me && ids.includes(leaf.id)) leaf.seen_at = isoNow()
    },
    publishSnapshot: (me, data) => {
      needCard(me)
      world.publish(me, data)
    },
    forgetMe: (me) => {
      for (const member of world.members)
        if (member.user_id === me && member.status === 'active') world.leaveItem(member)
      world.members = world.members.filter(({ user_id, status }) => user_id !== me || status === 'left')
      world.checkins = world.checkins.filter(({ user_id }) => user_id !== me)
      world.follows = world.follows.filter(({ follower, followee }) => ![follower, followee].includes(me))
      world.blocks = world.blocks.filter(({ blocker }) => blocker !== me)
      world.leaves = world.leaves.filter(({ from, to }) => ![from, to].includes(me))
      world.snapshots.delete(me)
      world.people.delete(me)
      return true
    },
  }
}
