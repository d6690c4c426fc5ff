import type { Statement } from '@bridge/appBridge.ts'
import { dayKey } from '@/dates/dates.ts'
import { runQuery, runTogether } from '@/platform/index.ts'
import { giftSpeciesForDay } from '../model/growth.ts'
import { seedPacks, seedsPerPack } from '../model/packs.ts'
import { singleFlight } from './gardenTurns.ts'

/** Seeds in the pouch by species. */
export type SeedCounts = Readonly<Partial<Record<string, number>>>

export type GiftState = {
  readonly claimed: boolean
  readonly available: boolean
  readonly species: string
  readonly day: string
}
/** Whether today is an active day, and when "today" is. */
export type ShownUp = { readonly showedUp: boolean; readonly now: Date }

export const starterSeeds: Readonly<Record<string, number>> = { sunflower: 3, daisy: 2 }

export const addSeeds = (species: string, count: number): Statement => ({
  sql: `INSERT INTO garden_seeds (species, count) VALUES (?, ?)
    ON CONFLICT (species) DO UPDATE SET count = COALESCE(count, 0) + excluded.count`,
  params: [species, count],
})

/**
 * Two PCs both change the count of a species, and only one number stays. But every seed that was given, bought or sown
 * is on record, so the pouch never holds fewer than the records say.
 */
async function listSeeds(): Promise<SeedCounts> {
  const rows = await runQuery<{ species: string; count: number }>(
    `SELECT species, max(total(stored), total(recorded)) AS count FROM (
       SELECT species, count AS stored, 0 AS recorded FROM garden_seeds
       UNION ALL SELECT pouch.key, 0, pouch.value FROM garden_gifts, json_each(?) AS pouch WHERE payload = 'pouch'
       UNION ALL SELECT payload, 0, 1 FROM garden_gifts WHERE kind = 'gift'
       UNION ALL SELECT pack.key, 0, ? FROM reward_ledger, json_each(?) AS pack
         WHERE source = 'spend' AND instr(source_id, pack.value || ':') = 1
       UNION ALL SELECT species, 0, -1 FROM garden_plants WHERE id <> 'starter-sunflower')
     GROUP BY species`,
    [
      JSON.stringify(starterSeeds),
      seedsPerPack,
      JSON.stringify(Object.fromEntries(seedPacks.map(({ species, id }) => [species, id]))),
    ],
  )
  return Object.fromEntries(
    rows.filter(({ count }) => count > 0).map(({ species, count }) => [species, count]),
  )
}

async function giftState({ showedUp, now }: ShownUp): Promise<GiftState> {
  const day = dayKey(now)
  const [row] = await runQuery<{ payload: string | null }>('SELECT payload FROM garden_gifts WHERE key = ?', [
    `gift:${day}`,
  ])
  return {
    claimed: Boolean(row),
    available: showedUp && !row,
    species: row?.payload || giftSpeciesForDay(day),
    day,
  }
}

export const seedService = {
  listSeeds,
  giftState,

  /** Null when it has been claimed already, or the user has not shown up yet. */
  claimDailyGift: (when: ShownUp): Promise<{ readonly species: string } | null> =>
    singleFlight('gift', async () => {
      const { available, species, day } = await giftState(when)
      if (!available) return null
      await runTogether([
        {
          sql: "INSERT INTO garden_gifts (key, kind, payload, created_at) VALUES (?, 'gift', ?, ?)",
          params: [`gift:${day}`, species, when.now.toISOString()],
        },
        addSeeds(species, 1),
      ])
      return { species }
    }),
}
