import { useRef } from 'react'
import { useFrame } from '@react-three/fiber'
import type { Group } from 'three'
import { unlitMaterial } from '../../scene/shapes/materials.ts'
import { ball, merged, type Shape } from '../../scene/shapes/shapes.ts'
import { shared } from '../../scene/shapes/shared.ts'
import { groundMiddle } from './ground/groundSize.ts'

const swarm = (count: number, from: number): Shape =>
  merged(
    Array.from({ length: count }, (_, index) => {
      const angle = from + index * 2.4
      const reach = 2.5 + 6 * Math.sqrt((index + 0.5) / count)
      return ball(0.028, ['#ffd56b', '#fff3b8'], {
        p: [reach * Math.cos(angle), 0.45 + 0.35 * ((index * 0.618) % 1) * 3, reach * Math.sin(angle)],
      })
    }),
  )

/** Two swarms that drift past each other while the garden sways. */
export function Fireflies() {
  const near = useRef<Group>(null)
  const far = useRef<Group>(null)
  useFrame(({ clock }) => {
    const time = clock.elapsedTime
    near.current?.position.set(
      0.3 * Math.sin(time * 0.31),
      0.16 * Math.sin(time * 0.9),
      0.3 * Math.cos(time * 0.23),
    )
    far.current?.position.set(
      0.3 * Math.cos(time * 0.27),
      0.16 * Math.cos(time * 0.8),
      0.3 * Math.sin(time * 0.35),
    )
  })
  return (
    <group position={[groundMiddle, 0, groundMiddle]}>
      {[near, far].map((ref, index) => (
        <group key={index} ref={ref}>
          <mesh
            geometry={shared(`fireflies ${index}`, () => swarm(14, index * 1.3))}
            material={unlitMaterial()}
            dispose={null}
          />
        </group>
      ))}
    </group>
  )
}
