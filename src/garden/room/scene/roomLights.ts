import type { LightSet } from '@/garden/scene/SceneLights.tsx'
import type { DayPhase } from '@/today/dayCycle.ts'

type RoomLight = LightSet & {
  /** What is seen through the window. */
  readonly windowSky: string
  /** Behind the room. */
  readonly background: string
}

export const roomLights: Readonly<Record<DayPhase, RoomLight>> = {
  morning: {
    hemi: ['#fff1dc', '#e2b58c'],
    amb: 0.55,
    sun: '#ffd6a3',
    sunI: 2.2,
    windowSky: '#ffd2ad',
    background: '#fbeeda',
  },
  day: {
    hemi: ['#eef6ff', '#d9c3a8'],
    amb: 0.65,
    sun: '#ffffff',
    sunI: 2.6,
    windowSky: '#c5e4f7',
    background: '#dcecf5',
  },
  evening: {
    hemi: ['#9d8fce', '#6b4a3a'],
    amb: 0.5,
    sun: '#8f8fe0',
    sunI: 0.6,
    windowSky: '#6d5a94',
    background: '#1d1f38',
  },
}
