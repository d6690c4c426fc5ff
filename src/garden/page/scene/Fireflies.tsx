/*
 * Scatters two swarms of glowing points around the middle of the clearing and moves each swarm as
 * one object, straight through its ref, so drifting causes no React render.
 */
import { useRef } from 'react'
import { useFrame } from '@react-three/fiber'
import type { Points } from 'three'
import type { Triple } from '../../scene/shapes/shapes.ts'
import { Glows } from '../../scene/country/Glows.tsx'
import { clearingMiddle } from '../../scene/country/clearing.ts'

const fireflies = (count: number, from: number): Triple[] =>
  Array.from({ length: count }, (_, index) => {
    // A step of 2.4 radians is close to the golden angle, which keeps neighbours from lining up in
    // spokes.
    const angle = from + index * 2.4
    // The root stops the outer ring from thinning out: 18 points reach from 3.5 to about 8.4.
    const reach = 2.5 + 6 * Math.sqrt((index + 0.5) / count)
    return [reach * Math.cos(angle), 0.45 + 1.05 * ((index * 0.618) % 1), reach * Math.sin(angle)]
  })

/** Drifts while the garden sways. */
function Swarm({ from }: { readonly from: number }) {
  const swarm = useRef<Points>(null)
  useFrame(({ clock }) => {
    // The second swarm runs 11.7 seconds ahead, so the two never move in step.
    const time = clock.elapsedTime + from * 9
    swarm.current?.position.set(
      0.3 * Math.sin(time * 0.31),
      0.16 * Math.sin(time * 0.9),
      0.3 * Math.cos(time * 0.23),
    )
  })
  return (
    <Glows
      ref={swarm}
      name={`fireflies ${from}`}
      places={() => fireflies(18, from)}
      colour="#ffe27a"
      size={0.55}
    />
  )
}

/** Two swarms, that pass each other. */
export const Fireflies = () => (
  <group position={[clearingMiddle, 0, clearingMiddle]}>
    <Swarm from={0} />
    <Swarm from={1.3} />
  </group>
)
