import { type LandBlock, landBlockBounds } from '../../model/land.ts'
import { homeCameraPosition, type Point } from '../../scene/camera/cameraView.ts'
import { cornersOf } from '../../scene/camera/fieldOfView.ts'

/** Of the camera in a picture that is wide enough, in degrees. */
export const gardenAngle = 36

/** Looks at the middle of the garden, from further away the larger it is, and a little up to the trees behind it. */
export function gardenView(blocks: readonly LandBlock[]) {
  const { minX, maxX, minZ, maxZ } = landBlockBounds(blocks)
  const target: Point = [(minX + maxX + 1) / 2, 1.2, (minZ + maxZ + 1) / 2]
  const span = Math.max(maxX - minX, maxZ - minZ) + 1
  // With what stands round the beds.
  const corners = cornersOf({ minX: minX - 1.5, maxX: maxX + 2.5, minZ: minZ - 1.5, maxZ: maxZ + 2.5 }, 1)
  return { target, position: homeCameraPosition(target, 12 + 0.9 * span), corners }
}
