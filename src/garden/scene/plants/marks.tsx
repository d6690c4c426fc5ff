/*
 * Draws the small signs round a plant: a hovering water drop, falling drops and glints. Motion is
 * left to the caller, which gets the mesh or group through the ref; the falling drops and the
 * glints stay hidden until it shows them. Geometry and material are shared between plants, and
 * `dispose={null}` keeps one unmounting plant from freeing them for the rest.
 */
import type { Ref } from 'react'
import { ConeGeometry, OctahedronGeometry, type BufferGeometry, type Group, type Mesh } from 'three'
import { mergeVertices } from 'three/examples/jsm/utils/BufferGeometryUtils.js'
import { unlitMaterial } from '../shapes/materials.ts'
import { ball, merged, placed, tinted, type Triple } from '../shapes/shapes.ts'
import { shared } from '../shapes/shared.ts'

const water = ['#57a9e8', '#a5d8fa'] as const

/**
 * The cone spans y from 0.3 to 2 before scaling. Its foot of radius 0.94 sits just inside the
 * ball, which is about 0.95 wide there, so it can stay open without a visible gap.
 */
const drop = (size: number, p: Triple): BufferGeometry =>
  placed(
    merged([
      ball(1, water, {}, 8),
      tinted(new ConeGeometry(0.94, 1.7, 8, 1, true), water[1]).translate(0, 1.15, 0),
    ]),
    { p, scale: size },
  )

/** Hovers over a plant that would like a drink. */
export const WaterDrop = ({ ref }: { readonly ref?: Ref<Mesh> }) => (
  <mesh
    ref={ref}
    geometry={shared('water drop', () => drop(0.05, [0, 0, 0]))}
    material={unlitMaterial()}
    dispose={null}
  />
)

/** Four drops from the watering can. */
export const FallingDrops = ({ ref }: { readonly ref: Ref<Mesh> }) => (
  <mesh
    ref={ref}
    visible={false}
    geometry={shared('falling drops', () =>
      merged([
        drop(0.028, [0.13, 0.05, 0.04]),
        drop(0.028, [-0.11, 0, 0.1]),
        drop(0.028, [0.03, 0.11, -0.12]),
        drop(0.028, [-0.05, -0.08, -0.03]),
      ]),
    )}
    material={unlitMaterial()}
    dispose={null}
  />
)

/** Six golden glints that rise round a flower that has just opened. */
export const Sparkle = ({ ref }: { readonly ref: Ref<Group> }) => (
  <group ref={ref} visible={false}>
    <mesh
      geometry={shared('sparkle', () =>
        merged(
          Array.from({ length: 6 }, (_, index) => {
            const angle = (index / 6) * Math.PI * 2
            // Three builds an octahedron without an index; mergeVertices gives it one.
            const glint = new OctahedronGeometry(0.035).deleteAttribute('uv')
            // Heights run 0, 0.12, 0.24 and then repeat, so that glints opposite each other are
            // level.
            return placed(tinted(mergeVertices(glint), ['#f2b632', '#ffe28a']), {
              p: [0.3 * Math.cos(angle), 0.12 * (index % 3), 0.3 * Math.sin(angle)],
              scale: [1, 1.5, 1],
            })
          }),
        ),
      )}
      material={unlitMaterial()}
      dispose={null}
    />
  </group>
)
