import { countLabel } from '@/dates/dates.ts'
import type { GardenStatus } from '@/garden/gardenService.ts'
import { speciesById } from '@/garden/model/species.ts'

/** How the garden is doing, in one line. */
export function gardenWords(garden: GardenStatus | undefined): string {
  if (!garden?.started) return 'A starter pouch and a little plot are waiting.'
  const { thirsty, plants, next } = garden
  const parts = []
  if (thirsty > 0) parts.push(`${countLabel(thirsty, 'flower')} would love water`)
  else if (plants > 0) parts.push(`${countLabel(plants, 'plant')}, all happy`)
  if (next) {
    const name = speciesById[next.plant.species]?.name ?? ''
    parts.push(`${name} ${next.text.toLowerCase()}`.trim())
  }
  return parts.join(' · ')
}

export const roomWords = (placed: number): string =>
  placed > 0 ? `${countLabel(placed, 'thing')} placed.` : 'A little cactus is already waiting.'
