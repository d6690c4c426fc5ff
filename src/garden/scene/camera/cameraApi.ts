import { createContext, type RefObject } from 'react'

/** What the buttons and keys of a scene can ask of its camera. */
export type CameraApi = {
  /** Turns the view round its target; radians, positive to the left. */
  readonly rotate: (angle: number) => void
  /** Multiplies the distance to the target. */
  readonly zoom: (factor: number) => void
  /** Back to the view that the scene opened with at first. */
  readonly reset: () => void
}

export type CameraApiRef = RefObject<CameraApi | null>

/** The canvas provides the reference, the rig inside it fills it. */
export const CameraApiContext = createContext<CameraApiRef>({ current: null })
