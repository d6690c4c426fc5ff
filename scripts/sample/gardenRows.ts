import { speciesById } from '../../src/garden/model/species.ts'
import type { SampleRow, SampleRows } from './fillStore.ts'

/** Seen from the bench: the tall ones at the back. A dot is free soil; small letters are still growing. */
const bed = ['SCS.CLLL', 'DTTCPHhP', 'DMtTpMHD', '.MmDDTMd'] as const
const secondBed = ['TTTT', 'MDMD', 'PpLl', 'DdHs'] as const
const letters: Readonly<Record<string, string>> = {
  S: 'sunflower',
  D: 'daisy',
  T: 'tulip',
  M: 'marigold',
  C: 'cosmos',
  P: 'poppy',
  L: 'lavender',
  H: 'hydrangea',
}

type Clock = (days: number, time: string) => string

function plantRow(letter: string, x: number, z: number, at: Clock): SampleRow {
  const species = letters[letter.toUpperCase()]!
  const isOpen = letter === letter.toUpperCase()
  const full = speciesById[species]!.growHours * 3_600_000
  // One has been forgotten since yesterday.
  const watered = letter === 'p' ? at(-1, '07:00') : at(0, '07:30')
  return {
    id: `plant-${x}-${z}`,
    species,
    x,
    z,
    planted_at: at(-20 + x, '08:00'),
    watered_at: watered,
    last_tick: watered,
    growth_ms: isOpen ? full : Math.round(full * (0.2 + 0.13 * (x % 5))),
    bloomed_at: isOpen ? at(-2, '08:00') : null,
    gathered: 0,
  }
}

const planted = (rows: readonly string[], fromZ: number, at: Clock): SampleRow[] =>
  rows.flatMap((row, z) =>
    [...row].flatMap((letter, x) => (letter === '.' ? [] : [plantRow(letter, x, z + fromZ, at)])),
  )

/** A garden in its second month, with one more patch of land; a large one has two, and hardly any room left. */
export const sampleGarden = (at: Clock, isLarge = false): SampleRows => ({
  garden_plants: [...planted(bed, 0, at), ...(isLarge ? planted(secondBed, 4, at) : [])],
  garden_seeds: [
    { species: 'tulip', count: 2 },
    { species: 'lavender', count: 1 },
  ],
  garden_land: [
    { patch_id: 'p1@1,0', bought_at: at(-12, '18:00') },
    ...(isLarge ? [{ patch_id: 'p2@0,1', bought_at: at(-5, '18:00') }] : []),
  ],
  garden_gifts: [{ key: 'starter', kind: 'starter', payload: 'pouch', created_at: at(-40, '09:00') }],
})
