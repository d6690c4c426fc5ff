import { gardenSpecies } from './species.ts'

type GardenWare = {
  readonly id: string
  readonly name: string
  readonly price: number
  readonly emoji: string
  readonly available: boolean
  readonly desc: string
}
export type SeedPack = GardenWare & { readonly kind: 'seed'; readonly species: string }
/** Patches are bought in the order of `n`. */
export type LandPatch = GardenWare & { readonly n: number }
export type GardenShopItem = SeedPack | (LandPatch & { readonly kind: 'land' })

export const seedsPerPack = 3

export function bloomSpanText(growHours: number): string {
  if (growHours >= 48) return `${Math.round(growHours / 24)} days`
  return growHours > 24 ? 'a day and a half' : 'a day'
}

export const seedPacks: readonly SeedPack[] = gardenSpecies.map((species) => ({
  id: `garden-${species.id}`,
  kind: 'seed',
  species: species.id,
  name: `${species.name} seeds`,
  price: species.price,
  emoji: species.emoji,
  available: true,
  desc: `${seedsPerPack} seeds. Blooms in about ${bloomSpanText(species.growHours)}.`,
}))

const later = 'Coming in a later update.'

export const gardenLand: readonly LandPatch[] = [
  { price: 150, available: true, desc: 'Four by four more tiles of soil. You choose the side.' },
  { price: 250, available: true, desc: 'Another patch. Your garden keeps growing.' },
  { price: 400, available: false, desc: later },
  { price: 600, available: false, desc: later },
  { price: 850, available: false, desc: later },
].map((patch, index) => ({
  n: index + 1,
  id: `garden-land-${index + 1}`,
  name: `Garden patch ${index + 1}`,
  emoji: '🟫',
  ...patch,
}))

export const landPatchById: Readonly<Partial<Record<string, LandPatch>>> = Object.fromEntries(
  gardenLand.map((patch) => [patch.id, patch]),
)

/** What the shop sells for the garden. */
export const gardenShopItems: readonly GardenShopItem[] = [
  ...seedPacks,
  ...gardenLand.map((patch) => ({ ...patch, kind: 'land' as const })),
]
