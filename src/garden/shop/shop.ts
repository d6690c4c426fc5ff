/*
 * Holds the shop's list and finds an item by its id. Small builders turn a few words into items
 * and add the fields that say where an item goes and whether it can be bought; the delivery in
 * `buyItem` branches on some of these. A lookup also searches the room's and the garden's own
 * lists, so it finds more than the catalogue shows. Being found doesn't mean being for sale.
 */
import { gardenShopItems, seedsPerPack } from '../model/packs.ts'
import { roomShopItems } from '../room/roomCatalogue.ts'
import { streakFreezeId } from '@/rewards/ledger/streakFreezes.ts'
import { rewardRules } from '@/rewards/rules/rewardRules.ts'

export type ShopItem = {
  /**
   * Has to be unique within the catalogue, as the first match wins.
   */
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

const forRoom = { where: 'Cozy room', available: true, room: true } as const
/**
 * Has no `available`, unlike the room's fields: garden items bring their own, since a land patch
 * can be known before it is for sale.
 */
const forGarden = { where: 'Cozy garden', garden: true } as const

/**
 * Four of the five are strings, so two swapped words still pass the type check.
 */
type Offer = readonly [id: string, name: string, price: number, emoji: string, desc: string]
const offer = ([id, name, price, emoji, desc]: Offer) => ({ id, name, price, emoji, desc })
/**
 * The species comes before the usual five words: 'lavender' for the item 'garden-lavender'.
 */
const seeds = (species: string, ...words: Offer): ShopItem => ({
  ...offer(words),
  ...forGarden,
  available: true,
  kind: 'seed',
  species,
})
const furniture = (...words: Offer): ShopItem => ({ ...offer(words), ...forRoom })
/** Shown, but not for sale yet. */
const later = (where: string, ...words: Offer): ShopItem => ({ ...offer(words), where })

/**
 * After the freeze, the items run from cheap to dear. `savingsTarget` doesn't rely on that and
 * sorts for itself.
 */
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
  seeds(
    'sunflower',
    'garden-sunflower',
    'Sunflower seeds',
    30,
    '🌻',
    `A pack of ${seedsPerPack} seeds. Your first flowers.`,
  ),
  furniture('room-plant', 'Potted monstera', 40, '🪴', 'A plant for the corner.'),
  later('Diary stickers', 'stickers-cats', 'Cozy cats stickers', 60, '🐱', '12 stickers for your diary.'),
  furniture('room-lamp', 'Reading lamp', 70, '💡', 'Warm light for evenings.'),
  seeds(
    'lavender',
    'garden-lavender',
    'Lavender patch',
    80,
    '💜',
    `A pack of ${seedsPerPack} seeds. Calm purple rows.`,
  ),
  later('Diary stickers', 'stickers-space', 'Night sky stickers', 90, '🌌', 'Stars, moons and planets.'),
  furniture('room-bookshelf', 'Bookshelf', 150, '📚', 'Room for the books you finish.'),
  furniture('room-window', 'Window seat', 260, '🪟', 'A spot to sit and think.'),
  later('Virtual garden', 'garden-fence', 'Wooden fence', 300, '🪵', 'Frames your field.'),
  later(
    'Virtual garden',
    'garden-sprinkler',
    'Automatic watering',
    450,
    '💦',
    'Your plants water themselves.',
  ),
  furniture('room-second', 'A second room', 900, '🚪', 'Your room grows into a house.'),
  later('Virtual garden', 'garden-farmhouse', 'Farmhouse', 1200, '🏡', 'The heart of your garden.'),
]

/** Anything that coins can buy, and what will be for sale one day. The catalogue's own words win. */
export function findShopItem(id: string): ShopItem | undefined {
  const listed = shopCatalogue.find((item) => item.id === id)
  if (listed) return listed
  const forSale = roomShopItems.find((item) => item.id === id)
  // Built anew from its five words, which also marks it as available and meant for the room.
  if (forSale) return furniture(id, forSale.name, forSale.price, forSale.emoji, forSale.desc)
  const planting = gardenShopItems.find((item) => item.id === id)
  // Spread last, so the shop's `where` and `garden` win over fields of the same name, while the
  // rest, such as `available` and `kind`, stays as the garden's list has it. Without a match the
  // result is undefined.
  return planting && { ...planting, ...forGarden }
}
