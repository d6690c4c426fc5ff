import { fnv1a } from '@/random/seeded.ts'
import type { PressedFlower } from '../oldAlbum.ts'

/** A picked flower is an item of the cozy room, "vase:tulip" or "vase:tulip:rare". */
export type VaseVariant = 'common' | 'rare'
export type Vase = { readonly species: string; readonly variant: VaseVariant }

/** About one pick in ten is rare, the same one on every PC. `gathered` includes this pick. */
export const vaseVariant = (plantId: string, gathered = 0): VaseVariant =>
  fnv1a(`rare:${plantId}:${gathered}`) % 10 === 0 ? 'rare' : 'common'

export const vaseItemId = (species: string, variant?: string): string =>
  `vase:${species}${variant === 'rare' ? ':rare' : ''}`

export function parseVaseId(id: unknown): Vase | null {
  if (typeof id !== 'string' || !id.startsWith('vase:')) return null
  const [, species, variant] = id.split(':')
  return species ? { species, variant: variant === 'rare' ? 'rare' : 'common' } : null
}

export const albumEntryToVase = (entry: PressedFlower) => ({
  id: entry.id,
  item_id: vaseItemId(entry.species, entry.variant),
  placed: 0,
  created_at: entry.pressedAt || '1970-01-01T00:00:00.000Z',
})

function toHsl([red, green, blue]: readonly number[]): [hue: number, saturation: number, lightness: number] {
  const [r, g, b] = [red! / 255, green! / 255, blue! / 255]
  const max = Math.max(r, g, b)
  const min = Math.min(r, g, b)
  const chroma = max - min
  const lightness = (max + min) / 2
  if (chroma === 0) return [0, 0, lightness]
  let sector = 4 + (r - g) / chroma
  if (max === r) sector = (g - b) / chroma
  else if (max === g) sector = 2 + (b - r) / chroma
  return [(sector * 60 + 360) % 360, chroma / (1 - Math.abs(2 * lightness - 1)), lightness]
}

function toHex(hue: number, saturation: number, lightness: number): string {
  const reach = saturation * Math.min(lightness, 1 - lightness)
  const channel = (offset: number) => {
    const place = (offset + hue / 30) % 12
    const value = lightness - reach * Math.max(-1, Math.min(place - 3, 9 - place, 1))
    return Math.round(value * 255)
      .toString(16)
      .padStart(2, '0')
  }
  return `#${channel(0)}${channel(8)}${channel(4)}`
}

/** The petal colour of a rare bouquet. Anything but "#rrggbb" comes back as it is. */
export function rareTint(colour: string): string {
  const channels = /^#?([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(colour)?.slice(1)
  if (!channels) return colour
  const [hue, saturation, lightness] = toHsl(channels.map((channel) => Number.parseInt(channel, 16)))
  return toHex(
    (hue - 38 + 360) % 360,
    Math.min(1, saturation * 1.12 + 0.03),
    Math.min(0.92, lightness + 0.05),
  )
}
