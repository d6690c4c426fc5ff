/*
 * Holds what the plant shapes look up by species id. The colours are picked from gardenSpecies
 * once, when the module loads. An unknown id has no colours, while stemHeight still answers with
 * 0.6.
 */
import { gardenSpecies, type GardenSpecies } from '@/garden/model/species.ts'

/** What a flower is drawn from. */
export type PlantColours = Pick<GardenSpecies, 'id' | 'bloom' | 'stem' | 'petal' | 'center'>

export const plantColours: Readonly<Partial<Record<string, PlantColours>>> = Object.fromEntries(
  gardenSpecies.map(({ id, bloom, stem, petal, center }) => [id, { id, bloom, stem, petal, center }]),
)

const stemHeights: Readonly<Partial<Record<string, number>>> = {
  sunflower: 1.15,
  daisy: 0.5,
  tulip: 0.6,
  marigold: 0.55,
  cosmos: 0.9,
  poppy: 0.7,
  lavender: 0.65,
  hydrangea: 0.6,
}

export const stemHeight = (species: string): number => stemHeights[species] ?? 0.6

/**
 * `thirsty` takes the place of both leaf and stem colour in plantShape.
 */
export const green = {
  leaf: '#58a050',
  dark: '#468a44',
  thirsty: '#8da45a',
  soil: '#6b4a34',
} as const
