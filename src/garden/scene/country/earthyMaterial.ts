import { MeshLambertMaterial } from 'three'
import { shared } from '../shapes/shared.ts'

/** Without any gloss, which is what grass and soil look like, and is drawn in a fraction of the time. */
export const earthyMaterial = (): MeshLambertMaterial =>
  shared('earthy', () => new MeshLambertMaterial({ vertexColors: true }))
