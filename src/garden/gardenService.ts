import { runQuery } from '@/platform/index.ts'

/** A row of `garden_plants`. */
export type GardenPlant = {
  readonly id: string
  readonly species: string
  readonly planted_at: string | null
  readonly watered_at: string | null
  readonly bloomed_at: string | null
}
export type GardenStatus = { readonly thirsty: number; readonly giftReady: boolean }

export const gardenService = {
  listPlants: (): Promise<GardenPlant[]> => runQuery<GardenPlant>('SELECT * FROM garden_plants'),
  /** Nothing can be planted yet, so nothing is thirsty and no gift waits. */
  status: async (_showedUp: boolean): Promise<GardenStatus> => ({ thirsty: 0, giftReady: false }),
  /** Whether a focus session brought a drop of sunshine. */
  async sunshineForSession(sessionId: string): Promise<boolean> {
    const rows = await runQuery('SELECT key FROM garden_gifts WHERE key = ?', [`sun:${sessionId}`])
    return rows.length > 0
  },
}

export const gardenSummary = (plants: readonly GardenPlant[], _now: Date): { readonly bloomed: number } => ({
  bloomed: plants.filter((plant) => plant.bloomed_at).length,
})
