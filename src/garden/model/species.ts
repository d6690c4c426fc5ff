export type SpeciesTier = 'starter' | 'common' | 'uncommon' | 'rare'
/** The shape of the flower head. */
export type BloomShape = 'disc' | 'daisy' | 'cup' | 'ball' | 'spike' | 'cluster'

export type GardenSpecies = {
  readonly id: string
  readonly name: string
  readonly tier: SpeciesTier
  readonly emoji: string
  /** Watered time from seed to bloom. */
  readonly growHours: number
  /** Coins for a pack of seeds. */
  readonly price: number
  readonly bloom: BloomShape
  readonly petal: string
  readonly center: string
  readonly stem: string
  /** Told in the almanac once the species has bloomed. */
  readonly fact: string
}

export const tierLabels: Readonly<Record<SpeciesTier, string>> = {
  starter: 'Starter',
  common: 'Common',
  uncommon: 'Uncommon',
  rare: 'Rare',
}

export const gardenSpecies: readonly GardenSpecies[] = [
  {
    id: 'sunflower',
    name: 'Sunflower',
    tier: 'starter',
    emoji: '🌻',
    growHours: 24,
    price: 30,
    bloom: 'disc',
    petal: '#f4c430',
    center: '#6b4423',
    stem: '#5f9a4a',
    fact: 'Young sunflowers turn with the sun, from east to west, and swing back overnight.',
  },
  {
    id: 'daisy',
    name: 'Daisy',
    tier: 'starter',
    emoji: '🌼',
    growHours: 24,
    price: 25,
    bloom: 'daisy',
    petal: '#fffaf0',
    center: '#f2c230',
    stem: '#6aa655',
    fact: 'Its name means "day\'s eye": a daisy opens with the morning light.',
  },
  {
    id: 'tulip',
    name: 'Tulip',
    tier: 'common',
    emoji: '🌷',
    growHours: 36,
    price: 25,
    bloom: 'cup',
    petal: '#e8647c',
    center: '#c24560',
    stem: '#5f9a4a',
    fact: 'Tulips keep growing a little after they are cut, even in a vase.',
  },
  {
    id: 'marigold',
    name: 'Marigold',
    tier: 'common',
    emoji: '🏵️',
    growHours: 30,
    price: 20,
    bloom: 'ball',
    petal: '#f08a24',
    center: '#d96a10',
    stem: '#5d964c',
    fact: 'Gardeners plant marigolds beside their vegetables to keep pests away.',
  },
  {
    id: 'cosmos',
    name: 'Cosmos',
    tier: 'common',
    emoji: '🌸',
    growHours: 40,
    price: 30,
    bloom: 'daisy',
    petal: '#f08fb8',
    center: '#f2c230',
    stem: '#6aa655',
    fact: 'Cosmos is Greek for order and beauty, and it grows almost anywhere.',
  },
  {
    id: 'poppy',
    name: 'Poppy',
    tier: 'common',
    emoji: '🌺',
    growHours: 48,
    price: 35,
    bloom: 'cup',
    petal: '#e2432f',
    center: '#2d2a2e',
    stem: '#6c9d58',
    fact: 'Poppy seeds can sleep in the soil for years until light wakes them.',
  },
  {
    id: 'lavender',
    name: 'Lavender',
    tier: 'uncommon',
    emoji: '💜',
    growHours: 60,
    price: 80,
    bloom: 'spike',
    petal: '#9b7bd0',
    center: '#7e5cb8',
    stem: '#7a9f6a',
    fact: 'The scent of lavender has helped people wind down for centuries.',
  },
  {
    id: 'hydrangea',
    name: 'Hydrangea',
    tier: 'uncommon',
    emoji: '🪻',
    growHours: 72,
    price: 90,
    bloom: 'cluster',
    petal: '#6f9be0',
    center: '#4f7cc8',
    stem: '#4f8a55',
    fact: 'Many hydrangeas bloom blue in acid soil and pink where there is lime.',
  },
]

export const speciesById: Readonly<Partial<Record<string, GardenSpecies>>> = Object.fromEntries(
  gardenSpecies.map((species) => [species.id, species]),
)

export const commonSpeciesIds: readonly string[] = gardenSpecies
  .filter(({ tier }) => tier === 'common')
  .map(({ id }) => id)
