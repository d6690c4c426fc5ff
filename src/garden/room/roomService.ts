import type { Statement } from '@bridge/appBridge.ts'
import { newId, runQuery, runTogether } from '@/platform/index.ts'
import { insertStatement, unasked, updateStatement } from '@/platform/writeRows.ts'
import { rewardMetaStatement } from '@/rewards/ledger/rewardMetaService.ts'
import type { RoomSpot } from './roomGeometry.ts'

/** A row of `room_items`: one owned thing, in the room or in storage. */
export type RoomItem = RoomSpot & {
  readonly id: string
  /** Of the catalogue, or a vase from the garden. */
  readonly item_id: string
  readonly placed: 0 | 1
  readonly created_at: string
  readonly updated_at: string | null
}

const updateItem = (id: string, fields: Partial<RoomItem>) =>
  runTogether([updateStatement('room_items', ['placed', 'x', 'z', 'rot'], id, fields)])

const ownedStatement = (itemId: string): Statement =>
  insertStatement('room_items', {
    id: newId(),
    item_id: itemId,
    placed: 0,
    created_at: new Date().toISOString(),
  })

export const roomService = {
  /** Oldest first. */
  list: (): Promise<RoomItem[]> => runQuery<RoomItem>('SELECT * FROM room_items ORDER BY created_at, rowid'),

  /** Puts the cactus into the room, once for all time. */
  async ensureStarter(): Promise<void> {
    const started = await runQuery("SELECT key FROM reward_meta WHERE key = 'room_started'")
    if (started.length > 0) return
    const now = new Date().toISOString()
    await runTogether([
      unasked({
        sql: `INSERT OR IGNORE INTO room_items (id, item_id, placed, x, z, rot, created_at)
          VALUES ('starter-cactus', 'room-cactus', 1, 1, 4, 0, ?)`,
        params: [now],
      }),
      unasked(rewardMetaStatement('room_started', now)),
    ])
  },

  /** What puts a bought thing into storage. Written together with its payment, neither can go missing. */
  ownedStatement,
  addOwned: (itemId: string): Promise<void> => runTogether([ownedStatement(itemId)]),

  place: (id: string, { x, z, rot }: RoomSpot): Promise<void> => updateItem(id, { placed: 1, x, z, rot }),

  /** Back into storage; the row remembers where it stood. */
  store: (id: string): Promise<void> => updateItem(id, { placed: 0 }),

  async owns(itemId: string): Promise<boolean> {
    const rows = await runQuery('SELECT id FROM room_items WHERE item_id = ? LIMIT 1', [itemId])
    return rows.length > 0
  },
}
