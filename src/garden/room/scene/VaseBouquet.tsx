/*
 * Turns a vase id into a bouquet, or into nothing when the id or its species is unknown.
 */
import { speciesById } from '@/garden/model/species.ts'
import { parseVaseId } from '@/garden/model/vases.ts'
import { StandingModel } from './StandingModel.tsx'
import { bouquet } from './models/vase.ts'

/** Flowers that nobody knows draw nothing. */
export function VaseBouquet({ vaseId }: { readonly vaseId: string }) {
  const vase = parseVaseId(vaseId)
  const species = vase && speciesById[vase.species]
  if (!species) return null
  const rare = vase.variant === 'rare'
  // The name includes the rarity, or rare and common bouquets would share one model.
  return <StandingModel name={`${species.id} ${rare}`} build={() => bouquet(species, rare)} />
}
