import type { Statement } from '@bridge/appBridge.ts'
import { runQuery, runTogether } from '@/platform/index.ts'
import { speciesGrowMs } from '../model/growth.ts'
import { addSeeds } from './seedService.ts'
import { singleFlight } from './gardenTurns.ts'
import { gardenStart } from './sunshineService.ts'

/**
 * What every garden begins with counts as older than anything: a PC that joins an account later must not lay its fresh
 * sprout and pouch over the grown ones.
 */
const beforeAll = '1970-01-01T00:00:00.000Z'

const starterPlant = (now: string): Statement => ({
  sql: `INSERT OR IGNORE INTO garden_plants
      (id, species, x, z, planted_at, watered_at, last_tick, growth_ms, updated_at)
    SELECT 'starter-sunflower', 'sunflower', 1, 1, ?, ?, ?, ?, ?
      WHERE NOT EXISTS (SELECT 1 FROM garden_plants WHERE x = 1 AND z = 1)`,
  params: [now, now, now, speciesGrowMs('sunflower') * 0.2, beforeAll],
})

const startedNow = (now: string): Statement => ({
  sql: "INSERT OR REPLACE INTO reward_meta (key, value, updated_at) VALUES ('garden_started', ?, ?)",
  params: [JSON.stringify(now), beforeAll],
})

export const startService = {
  /** True when the garden has begun just now. One that lacks its first plant or its date gets them. */
  ensureStarter: (): Promise<boolean> =>
    singleFlight('starter', async () => {
      const now = new Date().toISOString()
      const begun = await runQuery("SELECT key FROM garden_gifts WHERE key = 'starter'")
      const pouch: readonly Statement[] = [
        {
          sql: `INSERT INTO garden_gifts (key, kind, payload, created_at, updated_at)
            VALUES ('starter', 'starter', 'pouch', ?, ?)`,
          params: [now, beforeAll],
        },
        addSeeds('sunflower', 3, beforeAll),
        addSeeds('daisy', 2, beforeAll),
      ]
      const missing = [
        ...(begun.length === 0 ? pouch : []),
        ...((await hasStarterPlant()) ? [] : [starterPlant(now)]),
        ...((await gardenStart()) ? [] : [startedNow(now)]),
      ]
      await runTogether(missing)
      return begun.length === 0
    }),
}

async function hasStarterPlant(): Promise<boolean> {
  const rows = await runQuery("SELECT id FROM garden_plants WHERE id = 'starter-sunflower'")
  return rows.length > 0
}
