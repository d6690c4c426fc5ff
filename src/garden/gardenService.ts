import { runQuery, runTogether } from '@/platform/index.ts'
import { unasked } from '@/platform/writeRows.ts'
import { getRewardMeta, setRewardMeta } from '@/rewards/ledger/rewardMetaService.ts'
import { singleFlight } from './data/gardenTurns.ts'
import { landService } from './data/landService.ts'
import { plantService } from './data/plantService.ts'
import { seedService, type ShownUp } from './data/seedService.ts'
import { startService } from './data/startService.ts'
import { gardenStart, sunshineService } from './data/sunshineService.ts'
import { gardenSummary, type GardenSummary } from './model/growth.ts'
import { speciesById } from './model/species.ts'
import { albumEntryToVase } from './model/vases.ts'
import { oldAlbum } from './oldAlbum.ts'

export type { PickResult } from './data/plantService.ts'
export type { GiftState, SeedCounts } from './data/seedService.ts'

/** A picked flower, as the row of `room_items` that it is. */
export type BasketVase = {
  readonly id: string
  readonly item_id: string
  readonly placed: number
  readonly created_at: string
}

export type GardenStatus = Pick<GardenSummary, 'thirsty' | 'next'> & {
  readonly started: boolean
  readonly plants: number
  /** Drops of sunshine to give. */
  readonly sun: number
  readonly giftReady: boolean
  /** Bought patches. */
  readonly land: number
  readonly waiting: boolean
}

async function addAlbumVases(): Promise<number> {
  const flowers = oldAlbum
    .get()
    .filter(
      ({ id, species }) => typeof id === 'string' && typeof species === 'string' && speciesById[species],
    )
  if (flowers.length === 0) return 0
  const rows = await runQuery<{ id: string }>('SELECT id FROM room_items')
  const known = new Set(rows.map(({ id }) => id))
  const vases = flowers.filter(({ id }) => !known.has(id)).map(albumEntryToVase)
  await runTogether(
    vases.map(({ id, item_id, placed, created_at }) =>
      unasked({
        sql: 'INSERT OR IGNORE INTO room_items (id, item_id, placed, created_at) VALUES (?, ?, ?, ?)',
        params: [id, item_id, placed, created_at],
      }),
    ),
  )
  return vases.length
}

/** The data of the garden. */
export const gardenService = {
  ...startService,
  ...plantService,
  ...seedService,
  ...sunshineService,
  ...landService,

  getLastVisit: (): Promise<string | null> => getRewardMeta<string | null>('garden_last_visit', null),
  setLastVisit: (time = new Date().toISOString()): Promise<void> => setRewardMeta('garden_last_visit', time),

  /** Picked flowers that stand nowhere in the room yet, oldest first. */
  basket: (): Promise<BasketVase[]> =>
    runQuery<BasketVase>(
      "SELECT * FROM room_items WHERE item_id LIKE 'vase:%' AND placed = 0 ORDER BY created_at ASC",
    ),

  /** Brings the pressed flowers of older versions into the basket, each once. */
  migrateAlbum: (): Promise<number> => singleFlight('migrate-album', addAlbumVases),

  async status({ showedUp = false, now = new Date() }: Partial<ShownUp> = {}): Promise<GardenStatus> {
    const started = Boolean(await gardenStart())
    if (started) await sunshineService.syncSunshine()
    const [plants, land, sun, gift] = await Promise.all([
      plantService.listPlants(),
      landService.listLand(),
      started ? sunshineService.sunshineHeld() : 0,
      started ? seedService.giftState({ showedUp, now }) : null,
    ])
    const { thirsty, next, count } = gardenSummary(plants, now)
    const giftReady = gift?.available ?? false
    return {
      started,
      plants: count,
      thirsty,
      next,
      sun,
      giftReady,
      land: land.length,
      waiting: thirsty > 0 || sun > 0 || giftReady,
    }
  },
}
