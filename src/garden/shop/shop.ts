import { gardenShopItems, seedsPerPack } from '../model/packs.ts'
import { roomShopItems } from '../room/roomCatalogue.ts'
import { rewardRules } from '@/rewards/rules/rewardRules.ts'

export type ShopItem = {
  readonly id: string
  readonly name: string
  /** In coins. */
  readonly price: number
  readonly emoji: string
  /** The place that the item is for, as shown. */
  readonly where: string
  /** Only what is available can be bought. */
  readonly available?: boolean
  /** Handed to the cozy room. */
  readonly room?: true
  /** Handed to the garden. */
  readonly garden?: true
  readonly kind?: 'seed' | 'land'
  readonly species?: string
  /** The number of a land patch. */
  readonly n?: number
  readonly desc: string
}

export const streakFreezeId = 'streak-freeze'

const forRoom = { where: 'Cozy room', available: true, room: true } as const
const forGarden = { where: 'Cozy garden', garden: true } as const
const seedsOf = (species: string) => ({ ...forGarden, available: true, kind: 'seed', species }) as const

export const shopCatalogue: readonly ShopItem[] = [
  {
    id: streakFreezeId,
    name: 'Streak freeze',
    price: rewardRules.freeze.price,
    emoji: '🧊',
    where: 'Momentum',
    available: true,
    desc: 'Covers one missed day so your show-up streak survives.',
  },
  {
    id: 'garden-sunflower',
    name: 'Sunflower seeds',
    price: 30,
    emoji: '🌻',
    ...seedsOf('sunflower'),
    desc: `A pack of ${seedsPerPack} seeds. Your first flowers.`,
  },
  {
    id: 'room-plant',
    name: 'Potted monstera',
    price: 40,
    emoji: '🪴',
    ...forRoom,
    desc: 'A plant for the corner.',
  },
  {
    id: 'stickers-cats',
    name: 'Cozy cats stickers',
    price: 60,
    emoji: '🐱',
    where: 'Diary stickers',
    desc: '12 stickers for your diary.',
  },
  {
    id: 'room-lamp',
    name: 'Reading lamp',
    price: 70,
    emoji: '💡',
    ...forRoom,
    desc: 'Warm light for evenings.',
  },
  {
    id: 'garden-lavender',
    name: 'Lavender patch',
    price: 80,
    emoji: '💜',
    ...seedsOf('lavender'),
    desc: `A pack of ${seedsPerPack} seeds. Calm purple rows.`,
  },
  {
    id: 'stickers-space',
    name: 'Night sky stickers',
    price: 90,
    emoji: '🌌',
    where: 'Diary stickers',
    desc: 'Stars, moons and planets.',
  },
  {
    id: 'room-bookshelf',
    name: 'Bookshelf',
    price: 150,
    emoji: '📚',
    ...forRoom,
    desc: 'Room for the books you finish.',
  },
  {
    id: 'room-window',
    name: 'Window seat',
    price: 260,
    emoji: '🪟',
    ...forRoom,
    desc: 'A spot to sit and think.',
  },
  {
    id: 'garden-fence',
    name: 'Wooden fence',
    price: 300,
    emoji: '🪵',
    where: 'Virtual garden',
    desc: 'Frames your field.',
  },
  {
    id: 'garden-sprinkler',
    name: 'Automatic watering',
    price: 450,
    emoji: '💦',
    where: 'Virtual garden',
    desc: 'Your plants water themselves.',
  },
  {
    id: 'room-second',
    name: 'A second room',
    price: 900,
    emoji: '🚪',
    ...forRoom,
    desc: 'Your room grows into a house.',
  },
  {
    id: 'garden-farmhouse',
    name: 'Farmhouse',
    price: 1200,
    emoji: '🏡',
    where: 'Virtual garden',
    desc: 'The heart of your garden.',
  },
]

/** Anything that coins can buy, and what will be for sale one day. The catalogue's own words win. */
export function findShopItem(id: string): ShopItem | undefined {
  const listed = shopCatalogue.find((item) => item.id === id)
  if (listed) return listed
  const furniture = roomShopItems.find((item) => item.id === id)
  if (furniture) {
    const { name, price, emoji, desc } = furniture
    return { id, name, price, emoji, ...forRoom, desc }
  }
  const planting = gardenShopItems.find((item) => item.id === id)
  return planting && { ...planting, ...forGarden }
}
