import { rewardService } from '@/rewards/rewardService.ts'
import { createRowStore } from '@/store/rowStore.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { gardenService, type BasketVase } from '../gardenService.ts'
import type { GardenPlant } from '../model/growth.ts'
import type { GardenLandRow } from '../model/land.ts'

export type SeedCount = { readonly id: string; readonly count: number }
/** What focus and showing up have brought. */
export type GardenToday = {
  readonly id: 'today'
  readonly sunshine: number
  readonly available: boolean
  readonly claimed: boolean
  readonly species: string
}
export type GardenRows = {
  readonly plants: readonly GardenPlant[]
  readonly seeds: readonly SeedCount[]
  readonly land: readonly GardenLandRow[]
  readonly basket: readonly BasketVase[]
  readonly today: readonly GardenToday[]
}

async function readGarden(): Promise<GardenRows> {
  await gardenService.syncSunshine()
  const showedUp = await rewardService.hasShownUpToday()
  const [plants, seeds, land, basket, sunshine, gift] = await Promise.all([
    gardenService.listPlants(),
    gardenService.listSeeds(),
    gardenService.listLand(),
    gardenService.basket(),
    gardenService.sunshineHeld(),
    gardenService.giftState({ showedUp, now: new Date() }),
  ])
  const { available, claimed, species } = gift
  return {
    plants,
    seeds: Object.entries(seeds).map(([id, count = 0]) => ({ id, count })),
    land,
    basket,
    today: [{ id: 'today', sunshine, available, claimed, species }],
  }
}

/** The garden as its page shows it. */
export const gardenStore = createRowStore<GardenRows>({
  tables: [
    'garden_plants',
    'garden_seeds',
    'garden_land',
    'garden_gifts',
    'room_items',
    // A pack bought on another PC counts by its payment.
    'reward_ledger',
    // Whoever has shown up may claim the seed of the day, and focus brings sunshine.
    'pomodoro_sessions',
    'task_completions',
    'habit_logs',
  ],
  read: readGarden,
  empty: { plants: [], seeds: [], land: [], basket: [], today: [] },
  onFailed: () => toastSink()?.('Could not save that. Nothing was changed.', 'error'),
})

export const seedsOf = (seeds: readonly SeedCount[], species: string | null): number =>
  seeds.find(({ id }) => id === species)?.count ?? 0
