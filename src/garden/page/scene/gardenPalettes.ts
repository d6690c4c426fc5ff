import type { DayPhase } from '@/dates/dayPhase.ts'
import type { LightSet } from '../../scene/SceneLights.tsx'

export type GardenPalette = LightSet & {
  readonly sky: string
  /** The sky where it meets the garden. */
  readonly horizon: string
  readonly grass: string
  /** Of ground that could be bought, and of the tips of the grass. */
  readonly plot: string
  /** Of the lantern, from 0, out. */
  readonly lamp: number
}

export const gardenPalettes: Readonly<Record<DayPhase, GardenPalette>> = {
  morning: {
    hemi: ['#fff1e0', '#b5bf96'],
    amb: 0.6,
    sun: '#ffe3bf',
    sunI: 2.1,
    sky: '#fdf0d9',
    horizon: '#ffdcb8',
    grass: '#8cbd6c',
    plot: '#d3d98a',
    lamp: 0,
  },
  day: {
    hemi: ['#e4f2ff', '#a5b58a'],
    amb: 0.7,
    sun: '#ffffff',
    sunI: 2.5,
    sky: '#cfe6f5',
    horizon: '#e9f4f4',
    grass: '#82b05a',
    plot: '#cfe08a',
    lamp: 0,
  },
  evening: {
    hemi: ['#8f8dff', '#8a5a48'],
    amb: 0.55,
    sun: '#ff9f6e',
    sunI: 0.9,
    sky: '#10143a',
    horizon: '#5b3f86',
    grass: '#4c8a5c',
    plot: '#5fa08c',
    lamp: 1,
  },
}
