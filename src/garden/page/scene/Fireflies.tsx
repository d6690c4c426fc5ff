import { useRef } from 'react'
import { useFrame } from '@react-three/fiber'
import type { Mesh } from 'three'
import { unlitMaterial } from '../../scene/shapes/materials.ts'
import { ball, merged, type Shape } from '../../scene/shapes/shapes.ts'
import { shared } from '../../scene/shapes/shared.ts'
import { groundMiddle } from './ground/groundSize.ts'

const fireflies = (count: number, from: number): Shape =>
  merged(
    Array.from({ length: count }, (_, index) => {
      const angle = from + index * 2.4
      const reach = 2.5 + 6 * Math.sqrt((index + 0.5) / count)
      return ball(0.028, ['#ffd56b', '#fff3b8'], {
        p: [reach * Math.cos(angle), 0.45 + 0.35 * ((index * 0.618) % 1) * 3, reach * Math.sin(angle)],
      })
    }),
  )

/** Drifts while the garden sways. */
function Swarm({ from }: { readonly from: number }) {
  const swarm = useRef<Mesh>(null)
  useFrame(({ clock }) => {
    const time = clock.elapsedTime + from * 9
    swarm.current?.position.set(
      0.3 * Math.sin(time * 0.31),
      0.16 * Math.sin(time * 0.9),
      0.3 * Math.cos(time * 0.23),
    )
  })
  return (
    <mesh
      ref={swarm}
      geometry={shared(`fireflies ${from}`, () => fireflies(14, from))}
      material={unlitMaterial()}
      dispose={null}
    />
  )
}

/** Two swarms, that pass each other. */
export const Fireflies = () => (
  <group position={[groundMiddle, 0, groundMiddle]}>
    <Swarm from={0} />
    <Swarm from={1.3} />
  </group>
)
