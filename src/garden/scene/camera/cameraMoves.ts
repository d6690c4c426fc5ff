/*
 * Makes the turn, zoom and reset of a camera as moves, which a caller steps through by progress.
 * The steps write straight into the vectors of the aim they were given.
 */
import { Vector3 } from 'three'

/** What a move changes. Both vectors are the camera's own. */
export type Aim = { readonly position: Vector3; readonly target: Vector3 }

/** Brings the aim to a progress between 0 and 1; called with growing progress, the last time with 1. */
export type CameraMove = { readonly duration: number; readonly step: (progress: number) => void }

export const easeOutCubic = (progress: number): number => 1 - (1 - progress) ** 3

const up = new Vector3(0, 1, 0)

export function rotateMove({ position, target }: Aim, angle: number): CameraMove {
  // The progress already applied. Each step turns only by what is new: progress 0.5 and then 1 of
  // a quarter turn make 45° twice.
  let turned = 0
  return {
    duration: 280,
    step: (progress) => {
      position
        .sub(target)
        .applyAxisAngle(up, (progress - turned) * angle)
        .add(target)
      turned = progress
    },
  }
}

export function zoomMove({ position, target }: Aim, factor: number, min: number, max: number): CameraMove {
  const from = position.distanceTo(target)
  // Held to the limits before the move begins: 24 × 1.25 is 30, which a maximum of 26 cuts to 26.
  const to = Math.min(max, Math.max(min, from * factor))
  return {
    duration: 180,
    step: (progress) =>
      void position
        .sub(target)
        .setLength(from + (to - from) * progress)
        .add(target),
  }
}

export function resetMove({ position, target }: Aim, home: Aim): CameraMove {
  // Copies, since each step overwrites the vectors that the move started from.
  const start = { position: position.clone(), target: target.clone() }
  return {
    duration: 380,
    step: (progress) => {
      position.lerpVectors(start.position, home.position, progress)
      target.lerpVectors(start.target, home.target, progress)
    },
  }
}
