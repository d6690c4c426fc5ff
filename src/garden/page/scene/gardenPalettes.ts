import type { DayPhase } from '@/today/dayCycle.ts'
import type { LightSet } from '../../scene/SceneLights.tsx'

export type GardenPalette = LightSet & {
  readonly sky: string
  /** The sky where it meets the garden. */
  readonly horizon: string
  readonly grass: string
  /** Of the lantern, from 0, out. */
  readonly lamp: number
}

export const gardenPalettes: Readonly<Record<DayPhase, GardenPalette>> = {
  morning: {
    hemi: ['#fff0d8', '#b9b184'],
    amb: 0.6,
    sun: '#ffdcae',
    sunI: 2.1,
    sky: '#fdf0d9',
    horizon: '#ffdcb8',
    grass: '#93b866',
    lamp: 0,
  },
  day: {
    hemi: ['#e4f2ff', '#a5b58a'],
    amb: 0.7,
    sun: '#ffffff',
    sunI: 2.5,
    sky: '#cfe6f5',
    horizon: '#e9f4f4',
    grass: '#84ad5b',
    lamp: 0,
  },
  evening: {
    hemi: ['#8a7ac4', '#5b4436'],
    amb: 0.55,
    sun: '#ff9c5e',
    sunI: 0.9,
    sky: '#1d2142',
    horizon: '#5c4470',
    grass: '#557a50',
    lamp: 1,
  },
}
