import { landBlockReach, landBlockSize } from '../../../model/land.ts'
import type { GroundBounds } from '../../../scene/camera/cameraView.ts'

/** Room for every patch that can ever be bought, and two tiles of grass round them. */
export const gardenGroundSize = (2 * landBlockReach + 1) * landBlockSize + 4

export const groundMiddle = landBlockSize / 2
const [min, max] = [groundMiddle - gardenGroundSize / 2, groundMiddle + gardenGroundSize / 2]

/** Of the grass, and of the point that the camera looks at. */
export const gardenCameraBounds: GroundBounds = { minX: min, maxX: max, minZ: min, maxZ: max }
