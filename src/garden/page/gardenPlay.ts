import { createStore } from 'zustand/vanilla'
import { minuteMs } from '@/dates/milliseconds.ts'
import { rewardService } from '@/rewards/rewardService.ts'
import { refusalText } from '@/platform/refusal.ts'
import { playCue } from '@/sound/cues.ts'
import { toastSink, type ToastType } from '@/ui/toasts/toastSink.ts'
import { buyItem } from '../shop/buyItem.ts'
import { gardenService } from '../gardenService.ts'
import { advanceGrowth, type GardenPlant, plantStatus } from '../model/growth.ts'
import { checkPlantSite, type LandSite, landTiles, ownedLandBlocks, tileKey } from '../model/land.ts'
import type { LandPatch, SeedPack } from '../model/packs.ts'
import { type Step, stepFrom } from '../model/steps.ts'
import { gardenStore, type GardenRows, seedsOf } from './gardenStore.ts'
import { type GardenTool, speciesName, speciesWord } from './gardenWords.ts'

export type GardenTab = 'seeds' | 'shop' | 'almanac' | 'basket'
export type Tile = { readonly x: number; readonly z: number }

export type GardenPlayState = {
  readonly tool: GardenTool
  readonly tab: GardenTab
  /** The species to plant. */
  readonly seed: string | null
  /** Where land is about to be bought. */
  readonly site: LandSite | null
  /** The tile under the pointer. */
  readonly hover: Tile | null
  /** When a plant was last looked after, by its id. */
  readonly pulses: Readonly<Partial<Record<string, number>>>
  /** Plants that have just come into bloom. */
  readonly sparkles: ReadonlySet<string>
  readonly picking: ReadonlySet<string>
  /** A purchase or a planting is under way. */
  readonly busy: boolean
}

const doubleClickMs = 500
const wateringMs = 1500

const say = (message: string, type: ToastType = 'info') => void toastSink()?.(message, type)
const plantAt = ({ x, z }: Tile) => gardenStore.rows().plants.find((plant) => plant.x === x && plant.z === z)

const withWater =
  (ids: ReadonlySet<string>, now: Date) =>
  (rows: GardenRows): GardenRows => {
    const at = now.toISOString()
    const water = (plant: GardenPlant) => ({
      ...plant,
      ...advanceGrowth(plant, now),
      last_tick: at,
      watered_at: at,
    })
    return { ...rows, plants: rows.plants.map((plant) => (ids.has(plant.id) ? water(plant) : plant)) }
  }

/** What the user does in the garden during one visit. */
export function createGardenPlay() {
  const state = createStore<GardenPlayState>(() => ({
    tool: 'water',
    tab: 'seeds',
    seed: null,
    site: null,
    hover: null,
    pulses: {},
    sparkles: new Set(),
    picking: new Set(),
    busy: false,
  }))
  const set = state.setState
  const lastClicks = new Map<string, number>()

  /** A second click on the same thing within this time means nothing. */
  function isRepeated(what: string, within: number): boolean {
    const now = Date.now()
    if (now - (lastClicks.get(what) ?? -Infinity) < within) return true
    lastClicks.set(what, now)
    return false
  }

  const pulse = (...ids: readonly string[]) =>
    set(({ pulses }) => ({ pulses: { ...pulses, ...Object.fromEntries(ids.map((id) => [id, Date.now()])) } }))
  const sparkle = (...ids: readonly string[]) =>
    set(({ sparkles }) => ({ sparkles: new Set([...sparkles, ...ids]) }))

  async function whileBusy(otherwise: string, work: () => Promise<void>): Promise<void> {
    if (state.getState().busy) return
    set({ busy: true })
    try {
      await work()
    } catch (error) {
      say(refusalText(error, otherwise))
    } finally {
      set({ busy: false })
    }
  }

  function water(plants: readonly GardenPlant[]): void {
    const now = new Date()
    const wanted = plants.filter(({ id }) => !isRepeated(`water ${id}`, wateringMs))
    if (wanted.length === 0) return
    pulse(...wanted.map(({ id }) => id))
    // What has opened since the page last looked at the clock opens under the watering can.
    const growing = wanted.filter((plant) => !plantStatus(plant, now.getTime() - minuteMs).bloomed)
    const opened = growing.filter((plant) => plantStatus(plant, now).bloomed)
    if (growing.length === 0) return
    const ids = growing.map(({ id }) => id)
    void gardenStore.change(withWater(new Set(ids), now), () => gardenService.water(ids))
    if (opened.length === 0) return
    sparkle(...opened.map(({ id }) => id))
    for (const { species } of opened) say(`Your ${speciesWord(species)} bloomed!`, 'success')
  }

  function waterAll(): void {
    const growing = gardenStore.rows().plants.filter((plant) => !plantStatus(plant).bloomed)
    if (growing.length === 0) say('Everything is in bloom and happy.')
    else water(growing)
  }

  async function plant(tile: Tile): Promise<void> {
    if (isRepeated(`plant ${tile.x},${tile.z}`, wateringMs)) return
    const { seed } = state.getState()
    const { plants, land, seeds } = gardenStore.rows()
    if (!seed || seedsOf(seeds, seed) === 0) {
      set({ tab: 'seeds' })
      return say('Pick a seed from your pouch first.')
    }
    const place = checkPlantSite({ ...tile, plants, tiles: landTiles(ownedLandBlocks(land)) })
    if (!place.ok) return say(place.reason)
    await whileBusy('Could not plant that.', async () => {
      const id = await gardenService.plant({ species: seed, ...tile })
      await gardenStore.reload()
      pulse(id)
      say(`${speciesName(seed)} planted. It is already having a drink.`, 'success')
      if (seedsOf(gardenStore.rows().seeds, seed) === 0) set({ seed: null, tool: 'water' })
    })
  }

  async function pick(flower: GardenPlant): Promise<void> {
    const { id, species } = flower
    if (isRepeated(`pick ${id}`, doubleClickMs) || state.getState().picking.has(id)) return
    if (!plantStatus(flower).bloomed) return say('Only a flower in bloom can be picked.')
    set(({ picking }) => ({ picking: new Set([...picking, id]) }))
    try {
      await gardenService.pick(id)
      pulse(id)
      playCue('goalStep')
      say(`Picked a ${speciesWord(species)}. It's in your basket; the plant will bloom again.`, 'success')
    } catch (error) {
      say(refusalText(error, 'Could not pick that.'))
    } finally {
      set(({ picking }) => ({ picking: new Set([...picking].filter((other) => other !== id)) }))
    }
  }

  async function shine(growing: GardenPlant): Promise<void> {
    const { id, species } = growing
    if (isRepeated(`shine ${id}`, doubleClickMs)) return
    if (!gardenStore.rows().today[0]?.sunshine)
      return say('No sunshine right now. A focus session of 10+ minutes brings one.')
    if (plantStatus(growing).bloomed) return say('That one is already in bloom.')
    try {
      const { bloomed } = await gardenService.applySunshine(id)
      pulse(id)
      if (bloomed) sparkle(id)
      say(
        bloomed ? `Sunshine did it: your ${speciesWord(species)} bloomed!` : 'A little closer to blooming.',
        'success',
      )
    } catch (error) {
      say(refusalText(error, 'Could not do that.'))
    }
  }

  return {
    state,
    sparkle,
    waterAll,
    /** From the list, where the same button picks one flower after the other. */
    async pickNext(flower: GardenPlant): Promise<void> {
      if (!isRepeated(`pick ${flower.species}`, doubleClickMs)) await pick(flower)
    },

    hover(tile: Tile | null) {
      const { hover } = state.getState()
      if (tile?.x !== hover?.x || tile?.z !== hover?.z) set({ hover: tile })
    },
    /** Points at the next tile, or at the first one. */
    step(step: Step) {
      const { hover } = state.getState()
      const tiles = landTiles(ownedLandBlocks(gardenStore.rows().land))
      const next = hover ? stepFrom(hover, step) : { x: 0, z: 0 }
      if (tiles.has(tileKey(next.x, next.z))) set({ hover: next })
    },
    showTab: (tab: GardenTab) => set({ tab }),
    chooseTool: (tool: GardenTool) => set({ tool, site: null }),
    chooseSeed: (seed: string) => set({ seed, tool: 'plant', site: null }),
    /** The tool button: with no seed in hand it takes the first of the pouch. */
    choosePlanting: (firstSeed: string | undefined) =>
      set(({ seed }) => ({ tool: 'plant', site: null, seed: seed ?? firstSeed ?? null })),
    chooseSite: (site: LandSite | null) => set(site ? { site, tab: 'shop' } : { site }),

    clickTile(tile: Tile): void {
      const { tool } = state.getState()
      if (tool === 'plant') return void plant(tile)
      const standing = plantAt(tile)
      if (!standing) return
      if (tool === 'water') water([standing])
      else void (tool === 'sun' ? shine(standing) : pick(standing))
    },

    async claimSeed(): Promise<void> {
      await whileBusy('Could not do that.', async () => {
        const showedUp = await rewardService.hasShownUpToday()
        const gift = await gardenService.claimDailyGift({ showedUp, now: new Date() })
        if (gift) say(`A ${speciesWord(gift.species)} seed, for showing up today.`, 'success')
      })
    },
    buySeeds: ({ id, name }: SeedPack) =>
      whileBusy('Could not buy that.', async () => {
        await buyItem(id)
        say(`3 ${name.toLowerCase()} are in your pouch.`, 'success')
      }),
    buyLand: ({ id }: LandPatch, site: LandSite) =>
      whileBusy('Could not buy that.', async () => {
        await buyItem(id, { site: { bx: site.bx, bz: site.bz } })
        set({ site: null })
        say('Your garden grew. New soil is ready for planting.', 'success')
      }),
  }
}

export type GardenPlay = ReturnType<typeof createGardenPlay>
