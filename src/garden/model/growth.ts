import { fnv1a } from '@/random/seeded.ts'
import { differenceInCalendarDays } from 'date-fns'
import { hourMs, minuteMs } from '@/dates/milliseconds.ts'
import { commonSpeciesIds, speciesById } from './species.ts'

/** A row of `garden_plants`. */
export type GardenPlant = {
  readonly id: string
  readonly species: string
  readonly x: number
  readonly z: number
  readonly planted_at: string | null
  readonly watered_at: string | null
  /** Growth up to `last_tick`, in milliseconds. */
  readonly growth_ms: number | null
  readonly last_tick: string | null
  /** When it reached full growth; picking clears it. */
  readonly bloomed_at: string | null
  /** How often its flower has been picked. */
  readonly gathered: number | null
}

export type GrowthStage = 'seed' | 'sprout' | 'leafy' | 'bud' | 'bloom'

export type PlantStatus = {
  readonly growth: number
  /** From 0, a seed, to 1, in bloom. */
  readonly fraction: number
  readonly stage: GrowthStage
  readonly bloomed: boolean
  /** Would like water; still grows. */
  readonly thirsty: boolean
  /** Has stopped growing and waits for water. */
  readonly dry: boolean
  readonly eta: Date | null
  readonly etaText: string
  readonly sinceWater: number
}

export type GardenSummary = {
  readonly thirsty: number
  /** The plant that blooms first. */
  readonly next: {
    readonly plant: GardenPlant
    readonly species: string
    readonly eta: Date
    readonly text: string
  } | null
  readonly count: number
  readonly bloomed: number
}

type Moment = Date | number
type Grown = Pick<GardenPlant, 'bloomed_at'> & { readonly growth_ms: number }

export const gardenTiming = {
  thirstyAfterMs: 5 * hourMs,
  /** A plant grows for this long after each watering. */
  growthWindowMs: 24 * hourMs,
  sunshineMs: 3 * hourMs,
  sunshineHeld: 6,
  sunshineMinutes: 10,
  /** What a plant keeps of its growth when its flower is picked. */
  regrowFraction: 0.35,
} as const

export const stageLabels: Readonly<Record<GrowthStage, string>> = {
  seed: 'Seed',
  sprout: 'Sprout',
  leafy: 'Leafy',
  bud: 'Budding',
  bloom: 'In bloom',
}

const iso = (time: number): string => new Date(time).toISOString()

function timeOf(text: string | null | undefined): number | null {
  const time = Date.parse(text ?? '')
  return Number.isNaN(time) ? null : time
}

export const speciesGrowMs = (species: string): number => (speciesById[species]?.growHours ?? 24) * hourMs

export function growthStage(fraction: number): GrowthStage {
  if (fraction >= 1) return 'bloom'
  if (fraction >= 0.65) return 'bud'
  if (fraction >= 0.35) return 'leafy'
  return fraction >= 0.1 ? 'sprout' : 'seed'
}

/**
 * Growth is the time since the last tick that lies within a day of the last watering. So a plant must be advanced
 * before `watered_at` changes: what it grew under the old watering is lost otherwise.
 */
export function advanceGrowth(
  plant: GardenPlant,
  now: Moment = Date.now(),
): Grown & { readonly last_tick: string } {
  const time = Number(now)
  const full = speciesGrowMs(plant.species)
  const from = timeOf(plant.last_tick) ?? timeOf(plant.planted_at) ?? time
  const banked = Math.max(0, plant.growth_ms ?? 0)
  const watered = timeOf(plant.watered_at)
  let growth = banked
  let bloomedAt = plant.bloomed_at ?? null
  if (!bloomedAt && watered !== null && banked < full) {
    const start = Math.max(from, watered)
    const end = Math.min(time, watered + gardenTiming.growthWindowMs)
    growth = Math.min(full, banked + Math.max(0, end - start))
    if (growth >= full) bloomedAt = iso(start + full - banked)
  } else if (!bloomedAt && banked >= full) bloomedAt = iso(time)
  return {
    growth_ms: Math.round(Math.min(growth, full)),
    last_tick: iso(Math.max(from, time)),
    bloomed_at: bloomedAt,
  }
}

/** For a plant that has been advanced to now. */
export function applySunshineGrowth(plant: GardenPlant, now: Moment = Date.now()): Grown {
  const full = speciesGrowMs(plant.species)
  const growth = Math.min(full, (plant.growth_ms ?? 0) + gardenTiming.sunshineMs)
  return { growth_ms: growth, bloomed_at: plant.bloomed_at ?? (growth >= full ? iso(Number(now)) : null) }
}

function partOfDay(hour: number): 'morning' | 'afternoon' | 'evening' | 'night' {
  if (hour < 12) return 'morning'
  if (hour < 17) return 'afternoon'
  return hour < 21 ? 'evening' : 'night'
}

export function bloomEtaText(eta: Date, now: Moment = Date.now()): string {
  const minutes = (eta.getTime() - Number(now)) / minuteMs
  if (minutes <= 1) return 'Blooming now'
  const days = differenceInCalendarDays(eta, now)
  const part = partOfDay(eta.getHours())
  if (days > 1) return `Blooms in ${days} days`
  if (days === 1) return `Blooms tomorrow ${part}`
  if (minutes < 60) return 'Blooms very soon'
  return part === 'evening' || part === 'night' ? 'Blooms tonight' : `Blooms this ${part}`
}

function etaTextOf(eta: Date | null, dry: boolean, now: Moment): string {
  if (!eta) return stageLabels.bloom
  return dry ? 'Waiting for a drink' : bloomEtaText(eta, now)
}

export function plantStatus(plant: GardenPlant, now: Moment = Date.now()): PlantStatus {
  const time = Number(now)
  const full = speciesGrowMs(plant.species)
  const { growth_ms: growth, bloomed_at } = advanceGrowth(plant, time)
  const fraction = Math.min(1, growth / full)
  const bloomed = Boolean(bloomed_at) || fraction === 1
  const watered = timeOf(plant.watered_at)
  const sinceWater = watered === null ? Infinity : time - watered
  const dry = !bloomed && sinceWater >= gardenTiming.growthWindowMs
  const eta = bloomed ? null : new Date(time + full - growth)
  return {
    growth,
    fraction,
    stage: bloomed ? 'bloom' : growthStage(fraction),
    bloomed,
    thirsty: !bloomed && sinceWater >= gardenTiming.thirstyAfterMs,
    dry,
    eta,
    etaText: etaTextOf(eta, dry, time),
    sinceWater,
  }
}

export function gardenSummary(plants: readonly GardenPlant[], now: Moment = Date.now()): GardenSummary {
  const views = plants.map((plant) => ({ plant, status: plantStatus(plant, now) }))
  let next: GardenSummary['next'] = null
  for (const { plant, status } of views) {
    if (!status.eta || status.dry || (next && next.eta <= status.eta)) continue
    next = { plant, species: plant.species, eta: status.eta, text: status.etaText }
  }
  return {
    thirsty: views.filter(({ status }) => status.thirsty).length,
    next,
    count: plants.length,
    bloomed: views.filter(({ status }) => status.bloomed).length,
  }
}

/** The free seed of a day is the same on every PC. */
export const giftSpeciesForDay = (day: string): string =>
  commonSpeciesIds[fnv1a(`garden-gift:${day}`) % commonSpeciesIds.length]!

export const isPickable = (plant: GardenPlant | null | undefined, bloomed: boolean): plant is GardenPlant =>
  Boolean(plant) && bloomed

/** Its last drink stays the last one: to grow back it wants water within a day, as ever. */
export function regrowAfterPick(plant: GardenPlant, now: Moment = Date.now()) {
  return {
    growth_ms: Math.round(speciesGrowMs(plant.species) * gardenTiming.regrowFraction),
    bloomed_at: null,
    last_tick: iso(Number(now)),
    gathered: (plant.gathered ?? 0) + 1,
  }
}
