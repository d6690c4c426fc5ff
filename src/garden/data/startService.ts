import type { Statement } from '@bridge/appBridge.ts'
import { runQuery, runTogether } from '@/platform/index.ts'
import { unasked } from '@/platform/writeRows.ts'
import { rewardMetaStatement } from '@/rewards/ledger/rewardMetaService.ts'
import { speciesGrowMs } from '../model/growth.ts'
import { addSeeds, starterSeeds } from './seedService.ts'
import { singleFlight } from './gardenTurns.ts'
import { gardenStart } from './sunshineService.ts'

const starterPlant = (now: string): Statement => ({
  sql: `INSERT OR IGNORE INTO garden_plants
      (id, species, x, z, planted_at, watered_at, last_tick, growth_ms)
    SELECT 'starter-sunflower', 'sunflower', 1, 1, ?, ?, ?, ?
      WHERE NOT EXISTS (SELECT 1 FROM garden_plants WHERE x = 1 AND z = 1)`,
  params: [now, now, now, speciesGrowMs('sunflower') * 0.2],
})

export const startService = {
  /** True when the garden has begun just now. One that lacks its first plant or its date gets them. */
  ensureStarter: (): Promise<boolean> =>
    singleFlight('starter', async () => {
      const now = new Date().toISOString()
      const begun = await runQuery("SELECT key FROM garden_gifts WHERE key = 'starter'")
      const pouch: readonly Statement[] = [
        {
          sql: `INSERT INTO garden_gifts (key, kind, payload, created_at) VALUES ('starter', 'starter', 'pouch', ?)`,
          params: [now],
        },
        ...Object.entries(starterSeeds).map(([species, count]) => addSeeds(species, count)),
      ]
      const missing = [
        ...(begun.length === 0 ? pouch : []),
        ...((await hasStarterPlant()) ? [] : [starterPlant(now)]),
        ...((await gardenStart()) ? [] : [rewardMetaStatement('garden_started', now)]),
      ]
      await runTogether(missing.map(unasked))
      return begun.length === 0
    }),
}

async function hasStarterPlant(): Promise<boolean> {
  const rows = await runQuery("SELECT id FROM garden_plants WHERE id = 'starter-sunflower'")
  return rows.length > 0
}
