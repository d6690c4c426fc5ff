import { landBlockReach, landBlockSize } from '../../model/land.ts'
import type { GroundBounds } from '../camera/cameraView.ts'

/** Room for every patch that can ever be bought, and two tiles of grass round them. */
const size = (2 * landBlockReach + 1) * landBlockSize + 4

export const clearingMiddle = landBlockSize / 2
const [min, max] = [clearingMiddle - size / 2, clearingMiddle + size / 2]

/** The level meadow on its hill, where the garden and the room lie. */
export const clearing: GroundBounds = { minX: min, maxX: max, minZ: min, maxZ: max }
