import { secondRoomId } from '@/rewards/reconcile/ownedOnce.ts'
import { speciesById } from '../model/species.ts'
import { parseVaseId } from '../model/vases.ts'

/** A floor thing stands on the floor, a rug lies under it, and an upgrade is no object: it makes the room bigger. */
export type RoomLayer = 'floor' | 'rug' | 'wall' | 'upgrade'

export type RoomCatalogueItem = {
  readonly id: string
  readonly name: string
  /** In coins. */
  readonly price: number
  readonly emoji: string
  /** Cells along x and z before the thing is turned. */
  readonly w: number
  readonly d: number
  readonly layer: RoomLayer
  /** Given, never sold. */
  readonly starter: boolean
  readonly desc: string
}

/** A vase of flowers that were picked in the garden. */
type RoomBouquet = RoomCatalogueItem & {
  readonly fromGarden: true
  readonly rare: boolean
  readonly species: string
}

export type RoomThing = (RoomCatalogueItem & { readonly fromGarden?: false }) | RoomBouquet

type Size = readonly [w: number, d: number]
const one: Size = [1, 1]

const thing = (
  id: string,
  name: string,
  price: number,
  emoji: string,
  [w, d]: Size,
  layer: RoomLayer,
  desc: string,
): RoomCatalogueItem => ({ id, name, price, emoji, w, d, layer, starter: price === 0, desc })

export const roomCatalogue: readonly RoomCatalogueItem[] = [
  thing('room-cactus', 'Little cactus', 0, '🌵', one, 'floor', 'A small friend to start with.'),
  thing('room-plant', 'Potted monstera', 40, '🪴', one, 'floor', 'Big leaves for a calm corner.'),
  thing('room-sidetable', 'Side table', 45, '🪵', one, 'floor', 'With a mug of tea on top.'),
  thing('room-rug', 'Round rug', 50, '🟠', [2, 2], 'rug', 'Soft and warm underfoot.'),
  thing('room-chair', 'Wooden chair', 60, '🪑', one, 'floor', 'Simple and sturdy.'),
  thing('room-lamp', 'Reading lamp', 70, '💡', one, 'floor', 'Warm light for evenings.'),
  thing('room-painting', 'Sunset painting', 90, '🖼️', one, 'wall', 'Hangs on a wall.'),
  thing('room-armchair', 'Armchair', 120, '🛋️', one, 'floor', 'The best seat in the room.'),
  thing('room-bookshelf', 'Bookshelf', 150, '📚', [2, 1], 'floor', 'Room for the books you finish.'),
  thing('room-desk', 'Desk', 180, '🖥️', [2, 1], 'floor', 'A place for deep work.'),
  thing('room-cat', 'Sleeping cat', 220, '🐈', one, 'floor', 'Curled up and content.'),
  thing('room-window', 'Window seat', 260, '🪟', [2, 1], 'floor', 'Cushions for thinking time.'),
  thing('room-bed', 'Cozy bed', 300, '🛏️', [2, 3], 'floor', 'Rest is part of the work.'),
  thing(secondRoomId, 'A second room', 900, '🚪', [0, 0], 'upgrade', 'Your room grows into a small house.'),
]

/** What coins can buy for the room. */
export const roomShopItems: readonly RoomCatalogueItem[] = roomCatalogue.filter((item) => !item.starter)

const catalogueById = new Map(roomCatalogue.map((item) => [item.id, item]))

function findBouquet(itemId: string): RoomBouquet | null {
  const vase = parseVaseId(itemId)
  if (!vase || !Object.hasOwn(speciesById, vase.species)) return null
  const { name, emoji } = speciesById[vase.species]!
  const rare = vase.variant === 'rare'
  return {
    id: itemId,
    name: rare ? `Rare ${name.toLowerCase()} bouquet` : `${name} bouquet`,
    price: 0,
    emoji,
    w: 1,
    d: 1,
    layer: 'floor',
    starter: false,
    desc: 'Picked in your garden.',
    fromGarden: true,
    rare,
    species: vase.species,
  }
}

/** Null for what this version does not know: its rows are kept, neither shown nor in the way. */
export const findRoomItem = (itemId: string): RoomThing | null =>
  catalogueById.get(itemId) ?? findBouquet(itemId)
