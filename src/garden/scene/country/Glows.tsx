/*
 * Draws many small lights as one set of points, each showing the same round halo texture. Texture,
 * materials and geometries go through `shared`, so they are kept under a key, and `dispose={null}`
 * stops a component that goes away from freeing what others still use. Give each set of places its
 * own name, as the key of the geometry holds nothing else.
 */
import type { Ref } from 'react'
import { AdditiveBlending, BufferGeometry, CanvasTexture, type Points, PointsMaterial, Vector3 } from 'three'
import { shared } from '../shapes/shared.ts'
import type { Triple } from '../shapes/shapes.ts'

const side = 64

/** White in the middle, and fading like light in the evening air. */
function halo(): CanvasTexture {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = side
  const pen = canvas.getContext('2d')!
  const light = pen.createRadialGradient(side / 2, side / 2, 0, side / 2, side / 2, side / 2)
  light.addColorStop(0, 'rgb(255 255 255 / 100%)')
  light.addColorStop(0.1, 'rgb(255 255 255 / 85%)')
  light.addColorStop(0.22, 'rgb(255 255 255 / 38%)')
  light.addColorStop(0.5, 'rgb(255 255 255 / 12%)')
  light.addColorStop(1, 'rgb(255 255 255 / 0%)')
  pen.fillStyle = light
  // The corners of the square lie outside the circle of the gradient and take its last, fully
  // clear stop, so no edge shows.
  pen.fillRect(0, 0, side, side)
  return new CanvasTexture(canvas)
}

/**
 * Colour and size are both in the key, so glows that agree in both use one material, and changing
 * it would change them all. Halos add their light where they overlap and write no depth, so none
 * cuts a square out of another.
 */
const glowMaterial = (colour: string, size: number): PointsMaterial =>
  shared(
    `glow ${colour} ${size}`,
    () =>
      new PointsMaterial({
        map: shared('halo', halo),
        color: colour,
        size,
        transparent: true,
        blending: AdditiveBlending,
        depthWrite: false,
        toneMapped: false,
        fog: false,
      }),
  )

type GlowsProps = {
  readonly name: string
  readonly places: () => readonly Triple[]
  readonly colour: string
  /** Of each with its halo. */
  readonly size: number
  readonly ref?: Ref<Points>
}

/** Small lights, drawn in one go. They are seen, but light nothing. */
export const Glows = ({ name, places, colour, size, ref }: GlowsProps) => (
  <points
    ref={ref}
    geometry={shared(`glows ${name}`, () =>
      new BufferGeometry().setFromPoints(places().map((place) => new Vector3(...place))),
    )}
    material={glowMaterial(colour, size)}
    dispose={null}
  />
)
