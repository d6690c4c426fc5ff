import {
  BufferAttribute,
  CircleGeometry,
  MeshBasicMaterial,
  MeshStandardMaterial,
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
    const disc = new CircleGeometry(0.28, 20).rotateX(-Math.PI / 2)
    const count = disc.getAttribute('position').count
    const colours = new Float32Array(count * 4)
    colours[3] = 1
    disc.setAttribute('color', new BufferAttribute(colours, 4))
    return disc
  }),
  material: shared(
    'soft shadow material',
    () =>
      new MeshBasicMaterial({ vertexColors: true, transparent: true, opacity: 0.14 * 2, depthWrite: false }),
  ),
})
