/*
 * Gives the garden's light settings for each hour of the scene.
 */
import type { SceneHour } from '../../scene/sceneHour.ts'
import type { LightSet } from '../../scene/SceneLights.tsx'

export type GardenLight = LightSet & {
  /** Of the lantern, from 0, out. */
  readonly lamp: number
  /** How high the sun, or the moon, stands over the garden. */
  readonly sunHeight: number
}

/**
 * Only evening and night have a lamp above 0, which is what brings out the lantern light and the
 * evening lights. The evening sun stands at 5.5 instead of 13, so its shadows are longer.
 */
export const gardenLights: Readonly<Record<SceneHour, GardenLight>> = {
  morning: {
    hemi: ['#fff1e0', '#b5bf96'],
    amb: 0.6,
    sun: '#ffe3bf',
    sunI: 2.1,
    lamp: 0,
    sunHeight: 13,
  },
  day: {
    hemi: ['#e4f2ff', '#a5b58a'],
    amb: 0.7,
    sun: '#ffffff',
    sunI: 2.5,
    lamp: 0,
    sunHeight: 13,
  },
  evening: {
    hemi: ['#d9c4ff', '#b09a7c'],
    amb: 0.62,
    sun: '#ffb277',
    sunI: 2.1,
    lamp: 0.6,
    sunHeight: 5.5,
  },
  night: {
    hemi: ['#8f9dff', '#6a5a68'],
    amb: 0.6,
    sun: '#c3cdff',
    sunI: 0.9,
    lamp: 1,
    sunHeight: 13,
  },
}
