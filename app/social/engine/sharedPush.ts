import type { CheckinDays } from '@bridge/groveRules.ts'
import type { PendingChange } from '../../database/outbox.ts'
import { isSharedTable, SHARED_TABLES, type SharedTable } from '../../database/tables.ts'
import { CLOUD_TABLE, isoOf, toCloud } from '../sharedGoalRows.ts'
import type { PushedRow } from '../GroveCloud.ts'
import { CHECKIN_WINDOW_DAYS, dayMinus, diffCheckins, localDay } from '../rules/checkins.ts'
import { isTransient, mapSocialError } from '../rules/socialError.ts'
import { same, type Ground } from './ground.ts'
import type { ItemCache } from './sharedItems.ts'

const ROWS_A_CALL = 200

const slices = <Entry>(entries: readonly Entry[]): readonly (readonly Entry[])[] =>
  Array.from({ length: Math.ceil(entries.length / ROWS_A_CALL) }, (_, index) =>
    entries.slice(index * ROWS_A_CALL, (index + 1) * ROWS_A_CALL),
  )

type Changed = { readonly ids: readonly number[]; readonly row: PushedRow }
type Deleted = { readonly ids: readonly number[]; readonly rowId: string }

type Outgoing = {
  readonly upserts: Readonly<Record<SharedTable, Changed[]>>
  /** By table, then by the time of the delete. */
  readonly deletes: Readonly<Record<'goal_phases' | 'goal_steps', Map<string, Deleted[]>>>
  /** Outbox entries with nothing to say to the other members. */
  readonly idle: number[]
}

/** My side of what is shared, on its way to the backend. */
export function createSharedPush(ground: Ground, items: ItemCache) {
  const { db, cloud, asked, iso } = ground

  /** The row as it is now decides, not what was done to it. */
  function sortOut(userId: string): Outgoing {
    const known = items.all()
    const out: Outgoing = {
      upserts: { goals: [], goal_phases: [], goal_steps: [], goal_activity: [] },
      deletes: { goal_phases: new Map(), goal_steps: new Map() },
      idle: [],
    }
    const place = ({ tbl, pk, ids, at }: PendingChange): void => {
      const rowId = String(pk['id'])
      const row = isSharedTable(tbl) ? db.sharedGoals.getSharedRow(tbl, rowId) : null
      const itemId = row?.['shared_id']
      if (row && itemId) {
        const item = known[String(itemId)]
        // Waits for a cycle to know the goal, or for the person to say what becomes of an ended one.
        if (item?.kind !== 'goal' || item.ended) return
        const sent = toCloud(tbl, row, userId)
        if (sent) out.upserts[tbl as SharedTable].push({ ids, row: sent })
        else out.idle.push(...ids)
      } else if (!row && (tbl === 'goal_phases' || tbl === 'goal_steps')) {
        const time = isoOf(at, iso())
        const group = out.deletes[tbl].get(time) ?? []
        out.deletes[tbl].set(time, [...group, { ids, rowId }])
      } else out.idle.push(...ids)
    }
    for (const change of db.grove.sharedPending().values()) place(change)
    return out
  }

  /** The backend keeps the newer check-in of a day, so a clock that was put back must not make mine the older one. */
  function checkinStamp(): string {
    const last = Date.parse(db.getSyncState('social_checkin_stamp') ?? '') || 0
    const stamp = iso(Math.max(ground.now(), last + 1))
    db.setSyncState('social_checkin_stamp', stamp)
    return stamp
  }

  const clear = (sent: readonly { readonly ids: readonly number[] }[]) =>
    db.grove.clearSharedOutbox(sent.flatMap(({ ids }) => ids))

  /** Answers false for a refusal for good: the rest goes on without it. */
  async function accepted(userId: string, request: Promise<unknown>): Promise<boolean> {
    try {
      await asked(userId, request)
      return true
    } catch (thrown) {
      const error = mapSocialError(thrown)
      if (isTransient(error) || error.code === 'not_signed_in') throw error
      return false
    }
  }

  return {
    async publishCheckins(userId: string): Promise<boolean> {
      const known = items.all()
      const today = localDay(ground.now())
      const since = dayMinus(today, CHECKIN_WINDOW_DAYS - 1)
      const published = ground.stateObject<CheckinDays>('social_pushed_checkins')
      const record = { ...published }
      const covered = new Set<string>()
      for (const { id, shared_habit_id: itemId } of db.sharedGoals.linkedHabits()) {
        if (!known[itemId] || covered.has(itemId)) continue
        covered.add(itemId)
        const logs = db.sharedGoals.habitLogsSince(id, since)
        const { rows, next } = diffCheckins(logs, published[itemId] ?? {}, today)
        const updated_at = rows.length > 0 ? checkinStamp() : null
        const changes = rows.map(({ day, kind, deleted }) => ({
          item_id: itemId,
          day,
          kind,
          updated_at,
          deleted_at: deleted ? updated_at : null,
        }))
        for (const slice of slices(changes)) await asked(userId, cloud.sharedPush('habit_checkins', slice))
        record[itemId] = next
      }
      // An item without any check-in has nothing to remember.
      const isNew = Object.keys(record).some((item) => !same(record[item], published[item] ?? {}))
      if (isNew) db.setSyncState('social_pushed_checkins', JSON.stringify(record))
      return isNew
    },

    async pushGoals(userId: string): Promise<boolean> {
      const { upserts, deletes, idle } = sortOut(userId)
      let hasSent = false
      for (const table of SHARED_TABLES)
        for (const slice of slices(upserts[table])) {
          const rows = slice.map(({ row }) => row)
          hasSent = (await accepted(userId, cloud.sharedPush(CLOUD_TABLE[table], rows))) || hasSent
          clear(slice)
        }
      for (const table of ['goal_phases', 'goal_steps'] as const)
        for (const [at, group] of deletes[table]) {
          for (const slice of slices(group)) {
            const ids = slice.map(({ rowId }) => rowId)
            if (!(await accepted(userId, cloud.sharedDelete(table, ids, at)))) break
          }
          clear(group)
          hasSent = true
        }
      if (idle.length > 0) db.grove.clearSharedOutbox(idle)
      return hasSent
    },
  }
}
export type SharedPush = ReturnType<typeof createSharedPush>
