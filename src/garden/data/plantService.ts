import type { Statement } from '@bridge/appBridge.ts'
import { newId, runQuery, runTogether } from '@/platform/index.ts'
import { Refusal } from '@/platform/refusal.ts'
import { insertStatement, unasked } from '@/platform/writeRows.ts'
import {
  advanceGrowth,
  applySunshineGrowth,
  type GardenPlant,
  plantStatus,
  regrowAfterPick,
} from '../model/growth.ts'
import { crowdedPlants, landTiles, ownedLandBlocks } from '../model/land.ts'
import { vaseItemId, type VaseVariant, vaseVariant } from '../model/vases.ts'
import { inGardenTurn, singleFlight } from './gardenTurns.ts'
import { landService } from './landService.ts'
import { seedService } from './seedService.ts'
import { nextDrop, useDrop } from './sunshineService.ts'

export type PickResult = {
  readonly row: GardenPlant
  readonly species: string
  readonly variant: VaseVariant
  readonly vaseId: string
}

const growthFields = ['growth_ms', 'last_tick', 'bloomed_at', 'watered_at', 'gathered'] as const
type GrowthPatch = Partial<Pick<GardenPlant, (typeof growthFields)[number]>>

function updatePlant(id: string, patch: GrowthPatch): Statement {
  const fields = growthFields.filter((field) => patch[field] !== undefined)
  return {
    sql: `UPDATE garden_plants SET ${fields.map((field) => `${field} = ?`).join(', ')} WHERE id = ?`,
    params: [...fields.map((field) => patch[field]!), id],
  }
}

const listPlants = (): Promise<GardenPlant[]> =>
  runQuery<GardenPlant>('SELECT * FROM garden_plants ORDER BY planted_at ASC, id')

async function findPlant(id: string): Promise<GardenPlant | undefined> {
  const [plant] = await runQuery<GardenPlant>('SELECT * FROM garden_plants WHERE id = ?', [id])
  return plant
}

async function pickNow(plantId: string): Promise<PickResult> {
  const plant = await findPlant(plantId)
  if (!plant) throw new Refusal('Pick a flower.')
  const now = new Date()
  if (!plantStatus(plant, now).bloomed) throw new Refusal('Only a flower in bloom can be picked.')
  const after = regrowAfterPick(plant, now)
  const variant = vaseVariant(plantId, after.gathered)
  const vaseId = `pick:${plantId}:${after.gathered}`
  await runTogether([
    {
      sql: 'INSERT OR IGNORE INTO room_items (id, item_id, placed, created_at) VALUES (?, ?, 0, ?)',
      params: [vaseId, vaseItemId(plant.species, variant), now.toISOString()],
    },
    updatePlant(plantId, after),
  ])
  return { row: { ...plant, ...after }, species: plant.species, variant, vaseId }
}

/** Errors of the rules carry the sentence to show. */
export const plantService = {
  /** Oldest first. */
  listPlants,

  /** The caller has made sure that the tile is part of the garden. A new plant starts watered. */
  plant: ({ species, x, z }: Pick<GardenPlant, 'species' | 'x' | 'z'>): Promise<string> =>
    inGardenTurn(async () => {
      const neighbours = await runQuery('SELECT id FROM garden_plants WHERE x = ? AND z = ?', [x, z])
      if (neighbours.length > 0) throw new Refusal('Something is already growing there.')
      if (!(await seedService.listSeeds())[species]) throw new Refusal('You are out of those seeds.')
      const id = newId()
      const now = new Date().toISOString()
      await runTogether([
        {
          sql: 'UPDATE garden_seeds SET count = count - 1 WHERE species = ? AND count > 0',
          params: [species],
        },
        insertStatement('garden_plants', {
          id,
          species,
          x,
          z,
          planted_at: now,
          watered_at: now,
          last_tick: now,
          growth_ms: 0,
        }),
      ])
      return id
    }),

  water: (
    ids: readonly string[],
  ): Promise<{ readonly watered: number; readonly bloomed: readonly string[] }> =>
    inGardenTurn(async () => {
      const plants = (await listPlants()).filter(({ id }) => ids.includes(id))
      const now = new Date()
      const at = now.toISOString()
      const watered = plants.map((plant) => ({ plant, grown: advanceGrowth(plant, now) }))
      await runTogether(
        watered.map(({ plant, grown }) => updatePlant(plant.id, { ...grown, last_tick: at, watered_at: at })),
      )
      return {
        watered: watered.length,
        bloomed: watered
          .filter(({ plant, grown }) => grown.bloomed_at && !plant.bloomed_at)
          .map(({ plant }) => plant.id),
      }
    }),

  /** Gives every plant a tile of its own again, after two PCs have planted on the same one. */
  spreadPlants: (): Promise<void> =>
    inGardenTurn(async () => {
      const tiles = landTiles(ownedLandBlocks(await landService.listLand()))
      await runTogether(
        crowdedPlants(await listPlants(), tiles).map(({ id, x, z }) =>
          unasked({
            sql: 'UPDATE garden_plants SET x = ?, z = ? WHERE id = ?',
            params: [x, z, id],
          }),
        ),
      )
    }),

  /** The flower becomes a vase in the basket; the plant grows back. */
  pick: (plantId: string): Promise<PickResult> => singleFlight(`pick:${plantId}`, () => pickNow(plantId)),

  /** Gives the oldest drop to a plant. */
  applySunshine: (plantId: string): Promise<{ readonly bloomed: boolean }> =>
    inGardenTurn(async () => {
      const plant = await findPlant(plantId)
      if (!plant) throw new Refusal('Pick a plant.')
      if (plant.bloomed_at) throw new Refusal('That one is already in bloom.')
      const drop = await nextDrop()
      if (!drop) throw new Refusal('No sunshine to give right now.')
      const now = new Date()
      const grown = advanceGrowth(plant, now)
      const boosted = applySunshineGrowth({ ...plant, ...grown }, now)
      await runTogether([useDrop(drop), updatePlant(plantId, { ...grown, ...boosted })])
      return { bloomed: Boolean(boosted.bloomed_at) }
    }),
}
