import type { LightSet } from '@/garden/scene/SceneLights.tsx'
import type { SceneHour } from '@/garden/scene/sceneHour.ts'

type RoomLight = LightSet & {
  /** What the sun leaves in the dark is lit a little from the side of the viewer. */
  readonly fill: { readonly color: string; readonly intensity: number }
  /** What is seen through the window. */
  readonly windowSky: string
}

export const roomLights: Readonly<Record<SceneHour, RoomLight>> = {
  morning: {
    hemi: ['#fff4e6', '#e6c4a4'],
    amb: 0.55,
    sun: '#ffe0ba',
    sunI: 2.2,
    fill: { color: '#ffe9d6', intensity: 1.3 },
    windowSky: '#ffd2ad',
  },
  day: {
    hemi: ['#eef6ff', '#d9c3a8'],
    amb: 0.65,
    sun: '#ffffff',
    sunI: 2.6,
    fill: { color: '#fff3e2', intensity: 1.35 },
    windowSky: '#c5e4f7',
  },
  evening: {
    hemi: ['#d8b4c8', '#a07a62'],
    amb: 0.55,
    sun: '#ffb280',
    sunI: 1.7,
    fill: { color: '#ffc79c', intensity: 0.8 },
    windowSky: '#ffb594',
  },
  night: {
    hemi: ['#6c6394', '#4f4650'],
    amb: 0.5,
    sun: '#a4b2ff',
    sunI: 0.6,
    fill: { color: '#cdb4d6', intensity: 0.45 },
    windowSky: '#40407a',
  },
}
