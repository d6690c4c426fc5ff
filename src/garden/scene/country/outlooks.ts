import type { SceneHour } from '../sceneHour.ts'

/** The colours of the land at an hour. */
export type Outlook = {
  readonly sky: string
  /** The sky where it meets the land, and the haze over the valley. */
  readonly horizon: string
  readonly grass: string
  /** Of the tips of the grass, and of ground that could be dug. */
  readonly pale: string
}

export const outlooks: Readonly<Record<SceneHour, Outlook>> = {
  morning: { sky: '#fdf0d9', horizon: '#ffdcb8', grass: '#8cbd6c', pale: '#d3d98a' },
  day: { sky: '#cfe6f5', horizon: '#e9f4f4', grass: '#82b05a', pale: '#cfe08a' },
  evening: { sky: '#8f9fd0', horizon: '#ffb9a0', grass: '#8fb87a', pale: '#e0cf8f' },
  night: { sky: '#10143a', horizon: '#5b3f86', grass: '#4c8a5c', pale: '#5fa08c' },
}
