import type { LightSet } from '@/garden/scene/SceneLights.tsx'
import type { DayPhase } from '@/dates/dayPhase.ts'

type RoomLight = LightSet & {
  /** What the sun leaves in the dark is lit a little from the side of the viewer. */
  readonly fill: { readonly color: string; readonly intensity: number }
  /** What is seen through the window. */
  readonly windowSky: string
  /** Behind the room. */
  readonly background: string
}

export const roomLights: Readonly<Record<DayPhase, RoomLight>> = {
  morning: {
    hemi: ['#fff4e6', '#e6c4a4'],
    amb: 0.55,
    sun: '#ffe0ba',
    sunI: 2.2,
    fill: { color: '#ffe9d6', intensity: 1.3 },
    windowSky: '#ffd2ad',
    background: '#fbeeda',
  },
  day: {
    hemi: ['#eef6ff', '#d9c3a8'],
    amb: 0.65,
    sun: '#ffffff',
    sunI: 2.6,
    fill: { color: '#fff3e2', intensity: 1.35 },
    windowSky: '#c5e4f7',
    background: '#dcecf5',
  },
  evening: {
    hemi: ['#6c6394', '#5c4236'],
    amb: 0.5,
    sun: '#a4b2ff',
    sunI: 0.6,
    fill: { color: '#ffb67e', intensity: 0.4 },
    windowSky: '#6d5a94',
    background: '#23233f',
  },
}
