/*
 * Hands out the materials and the soft shadow from a shared store, so that meshes of the same look
 * use one object. A change made to one of them shows on every mesh that uses it.
 */
import {
  BufferAttribute,
  MeshBasicMaterial,
  MeshStandardMaterial,
  RingGeometry,
  type BufferGeometry,
} from 'three'
import { shared } from './shared.ts'

/** Matt, in the colours of the shapes themselves. */
export const litMaterial = (opacity = 1): MeshStandardMaterial =>
  shared(
    `lit ${opacity}`,
    () =>
      new MeshStandardMaterial({ vertexColors: true, roughness: 0.85, transparent: opacity < 1, opacity }),
  )

/** In its plain colours whatever the light. */
export const unlitMaterial = (): MeshBasicMaterial =>
  shared('unlit', () => new MeshBasicMaterial({ vertexColors: true, toneMapped: false }))

/** A dark round patch that fades out towards its rim. */
export const softShadow = (): { readonly shape: BufferGeometry; readonly material: MeshBasicMaterial } => ({
  shape: shared('soft shadow', () => {
    // Two bands give corners at radius 0, 0.14 and 0.28. The first two fall under the limit of 0.2
    // and are opaque, the rim is clear, and the fade fills the outer band.
    const disc = new RingGeometry(0, 0.28, 20, 2).rotateX(-Math.PI / 2)
    const corners = disc.getAttribute('position')
    // Four values a corner, of which only the fourth, alpha, is written. Red, green and blue stay
    // 0, which is black.
    const colours = new Float32Array(corners.count * 4)
    for (let corner = 0; corner < corners.count; corner++)
      colours[corner * 4 + 3] = Math.hypot(corners.getX(corner), corners.getZ(corner)) < 0.2 ? 1 : 0
    disc.setAttribute('color', new BufferAttribute(colours, 4))
    return disc
  }),
  material: shared(
    'soft shadow material',
    () => new MeshBasicMaterial({ vertexColors: true, transparent: true, opacity: 0.14, depthWrite: false }),
  ),
})
