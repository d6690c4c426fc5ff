import { capOf, isCheckinKind } from '@bridge/groveRules.ts'
import type { PushedRow, SharedPage } from '../GroveCloud.ts'
import { refuse, type SharedRules } from './peopleCloud.ts'
import { goalLists, isoNow, type GoalRow, type World } from './world.ts'

const LIVE_ITEMS = 30
const ROWS_A_CALL = 200
const PULL_MOST = 1000
const PAYLOAD_DEPTH = 20
const FURTHEST_AHEAD_MS = 1000 * 365 * 86_400_000

/** Equal times, and times that cannot be read, are not newer. */
const isNewer = (stored: unknown, given: unknown): boolean =>
  Date.parse(String(stored)) < Date.parse(String(given))

const isSameIn = (row: PushedRow, fields: Readonly<Record<string, unknown>>): boolean =>
  Object.entries(fields).every(([column, value]) => (row[column] ?? null) === value)
const justAfter = (time: unknown): string => new Date(Date.parse(String(time)) + 1).toISOString()

/** When a change counts as made: never so late that no time could follow. */
function changeTime<Time>(sent: Time): Time | string {
  const latest = new Date(Date.now() + FURTHEST_AHEAD_MS).toISOString()
  return isNewer(latest, sent) ? latest : sent
}

const reaches = (value: unknown, depth: number): boolean =>
  depth === 0 ||
  (typeof value === 'object' && Object.values(value ?? {}).some((inner) => reaches(inner, depth - 1)))

type Stamped = { readonly synced_at: string }

export function sharedRules(world: World): SharedRules {
  const need = (allowed: boolean, code = 'not_allowed'): void => void (allowed || refuse(code))
  const isOwner = (itemId: string, userId: string): boolean => {
    const member = world.member(itemId, userId)
    return member?.status === 'active' && member.role === 'owner'
  }

  function writeRow(me: string, table: string, sent: PushedRow, synced_at: string): boolean {
    const row: PushedRow = { ...structuredClone(sent), updated_at: changeTime(sent['updated_at']) }
    const itemId = String(row['item_id'])
    if (!world.isActive(itemId, me)) return false
    switch (table) {
      case 'habit_checkins': {
        const { kind } = row
        if (!isCheckinKind(kind)) return false
        const [day, updated_at] = [String(row['day']), String(row['updated_at'])]
        const deleted_at = row['deleted_at'] ? String(row['deleted_at']) : null
        const known = world.checkins.find(
          (one) => one.item_id === itemId && one.user_id === me && one.day === day,
        )
        if (known && !isNewer(known.updated_at, updated_at)) return false
        const values = { kind, updated_at, deleted_at, synced_at }
        if (known) Object.assign(known, values)
        else world.checkins.push({ item_id: itemId, user_id: me, day, ...values })
        return true
      }
      case 'items': {
        const item = world.items.get(itemId)
        if (!item || item.deleted_at || !isNewer(item.updated_at, row['updated_at'])) return false
        const { title, data = item.data, updated_at } = row
        Object.assign(item, { title, data, updated_at, synced_at })
        return true
      }
      case 'goal_activity': {
        const rows = world.goalRows.goal_activity
        const id = String(row['id'])
        if (rows.some((one) => one.id === id)) return false
        const { payload = {}, created_at, type } = row
        rows.push({
          id,
          item_id: itemId,
          actor_id: me,
          type: String(type).slice(0, 40),
          payload: reaches(payload, PAYLOAD_DEPTH) ? {} : payload,
          created_at,
          synced_at,
        })
        return true
      }
      default: {
        const rows = world.goalRows[table as 'goal_phases' | 'goal_steps']
        const known = rows.find(({ id }) => id === row['id'])
        if (known && (known.item_id !== itemId || !isNewer(known['updated_at'], row['updated_at'])))
          return false
        const people = table === 'goal_steps' ? peopleOfStep(me, itemId, row, known) : {}
        const written = {
          ...(row as GoalRow),
          ...people,
          // Newer than what was sent, so that the sender takes it back.
          ...(!isSameIn(row, people) && { updated_at: justAfter(row['updated_at']) }),
          updated_by: me,
          deleted_at: null,
          synced_at,
        }
        if (known) Object.assign(known, written)
        else rows.push(written)
        return true
      }
    }
  }

  /** Only members have done a step, or will. The tick of somebody who has left stays theirs. */
  function peopleOfStep(
    me: string,
    itemId: string,
    { done, done_by, assignee_id }: PushedRow,
    known?: GoalRow,
  ) {
    const memberOr = <Other>(id: unknown, other: Other) =>
      typeof id === 'string' && world.isActive(itemId, id) ? id : other
    const doer = done_by && done_by === known?.['done_by'] ? done_by : memberOr(done_by, me)
    return { done_by: done === 1 ? doer : null, assignee_id: memberOr(assignee_id, null) }
  }

  return {
    sharedCreate: (me, id, kind, title, data = {}) => {
      need(world.people.has(me), 'needs_profile')
      const isSound = typeof id === 'string' && id.length >= 8 && id.length <= 64 && Boolean(title)
      need(isSound && (kind === 'goal' || kind === 'habit'))
      const owned = [...world.items.values()].filter(
        (item) => item.owner_id === me && !item.deleted_at && item.id !== id,
      )
      need(owned.length < LIVE_ITEMS, 'limit')
      const known = world.items.get(id)
      need(!known || known.owner_id === me)
      const now = isoNow()
      if (!known)
        world.items.set(id, {
          id,
          kind,
          owner_id: me,
          title,
          data,
          created_at: now,
          updated_at: now,
          deleted_at: null,
          synced_at: world.stamp(),
        })
      if (!world.member(id, me))
        world.members.push({
          item_id: id,
          user_id: me,
          role: 'owner',
          status: 'active',
          invited_by: null,
          joined_at: now,
          updated_at: now,
          synced_at: world.stamp(),
        })
      return true
    },

    sharedInvite: (me, itemId, userId) => {
      need(isOwner(itemId, me))
      need(userId !== me && !world.isBlocked(me, userId) && world.areFriends(me, userId))
      const item = world.items.get(itemId)
      const taken = world.members.filter(
        ({ item_id, status }) => item_id === itemId && (status === 'active' || status === 'invited'),
      )
      need(Boolean(item && !item.deleted_at) && taken.length < capOf(item?.kind), 'limit')
      const known = world.member(itemId, userId)
      if (!known)
        world.members.push({
          item_id: itemId,
          user_id: userId,
          role: 'member',
          status: 'invited',
          invited_by: me,
          joined_at: null,
          updated_at: isoNow(),
          synced_at: world.stamp(),
        })
      else if (known.status !== 'active' && known.status !== 'invited')
        world.touch(known, { status: 'invited', invited_by: me })
      return known?.status ?? 'invited'
    },

    sharedRespond: (me, itemId, accept) => {
      const member = world.member(itemId, me)
      if (!member || !world.isInvited(itemId, me)) return false
      world.touch(member, accept ? { status: 'active', joined_at: isoNow() } : { status: 'declined' })
      return true
    },
    sharedLeave: (me, itemId) => {
      const member = world.member(itemId, me)
      if (member?.status !== 'active') return false
      world.leaveItem(member)
      return true
    },
    sharedRemoveMember: (me, itemId, userId) => {
      need(userId !== me && isOwner(itemId, me))
      const member = world.member(itemId, userId)
      if (member?.status !== 'active' && member?.status !== 'invited') return false
      world.touch(member, { status: 'removed' })
      return true
    },
    sharedEnd: (me, itemId) => {
      const item = world.items.get(itemId)
      if (item?.owner_id !== me || item.deleted_at) return false
      world.endItem(item)
      return true
    },

    sharedPull: (me, since = {}, limit = 500, itemId = null) => {
      if (itemId && !world.isActive(itemId, me)) return {}
      const most = Math.min(Math.max(limit || 500, 1), PULL_MOST)
      const isMine = (id: string) => world.isActive(id, me)
      /** A whole item that is too long for one answer comes with its newest rows. Rows of one stamp stay together. */
      const page = <RowType extends Stamped>(
        list: keyof typeof since,
        rows: readonly RowType[],
        item: (row: RowType) => string,
      ) => {
        const cursor = itemId ? '' : (since[list] ?? '')
        const wanted = rows
          .filter((row) => row.synced_at > cursor && (!itemId || item(row) === itemId))
          .toSorted((one, other) => Date.parse(one.synced_at) - Date.parse(other.synced_at))
        const stamps = new Set(
          (itemId ? wanted.slice(-most) : wanted.slice(0, most)).map((row) => row.synced_at),
        )
        return structuredClone(wanted.filter((row) => stamps.has(row.synced_at)))
      }
      const ofItem = ({ item_id }: { readonly item_id: string }) => item_id
      const items = [...world.items.values()].filter(({ id }) => isMine(id) || world.isInvited(id, me))
      const members = world.members
        .filter(({ item_id, user_id }) => user_id === me || isMine(item_id))
        .map((member) => ({ ...member, card: world.card(me, member.user_id) }))
      return {
        items: page('items', items, ({ id }) => id),
        members: page('members', members, ofItem),
        habit_checkins: page(
          'habit_checkins',
          world.checkins.filter(({ item_id }) => isMine(item_id)),
          ofItem,
        ),
        ...Object.fromEntries(
          goalLists.map((list) => [
            list,
            page(
              list,
              world.goalRows[list].filter(({ item_id }) => isMine(item_id)),
              ofItem,
            ),
          ]),
        ),
      } satisfies SharedPage
    },

    sharedPush: (me, table, rows) => {
      need(['habit_checkins', 'items', ...goalLists].includes(table))
      need(Array.isArray(rows) && rows.length <= ROWS_A_CALL)
      const stamp = world.stamp()
      return rows.filter((row) => writeRow(me, table, row, stamp)).length
    },
    sharedDelete: (me, table, ids, sentAt) => {
      need(['goal_phases', 'goal_steps'].includes(table))
      need(Array.isArray(ids) && ids.length <= ROWS_A_CALL)
      const [at, synced_at] = [changeTime(sentAt), world.stamp()]
      const gone = world.goalRows[table].filter(
        (row) => ids.includes(row.id) && world.isActive(row.item_id, me) && isNewer(row['updated_at'], at),
      )
      for (const row of gone)
        Object.assign(row, { deleted_at: at, updated_at: at, updated_by: me, synced_at })
      return gone.length
    },
  }
}
