import type { Statement } from '@bridge/appBridge.ts'
import { dayKey } from '@/dates/dates.ts'
import { runQuery, runTogether } from '@/platform/index.ts'
import { giftSpeciesForDay } from '../model/growth.ts'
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

/** `stamp` counts only for a species that the pouch has never held. */
export const addSeeds = (species: string, count: number, stamp: string | null = null): Statement => ({
  sql: `INSERT INTO garden_seeds (species, count, updated_at) VALUES (?, ?, ?)
    ON CONFLICT (species) DO UPDATE SET count = COALESCE(count, 0) + excluded.count`,
  params: [species, count, stamp],
})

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
  async listSeeds(): Promise<SeedCounts> {
    const rows = await runQuery<{ species: string; count: number }>(
      'SELECT species, count FROM garden_seeds WHERE count > 0',
    )
    return Object.fromEntries(rows.map(({ species, count }) => [species, count]))
  },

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
