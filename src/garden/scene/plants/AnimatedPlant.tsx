/*
 * Draws one plant with its shadow and its marks, and moves them by writing to refs in a frame
 * callback, so that motion needs no new React render. A change of props asks for a single frame.
 * From then on the callback asks for the next one itself, but only while a pulse or a sparkle is
 * running.
 */
import { useEffect, useRef } from 'react'
import { useFrame, useThree } from '@react-three/fiber'
import type { Group, Mesh } from 'three'
import { softShadow } from '../shapes/materials.ts'
import { FallingDrops, Sparkle, WaterDrop } from './marks.tsx'
import { PlantModel } from './PlantModel.tsx'
import type { PlantLook } from './plantShape.ts'

type AnimatedPlantProps = PlantLook & {
  readonly species: string
  /** Moves in the wind. Whoever turns it on asks for the frames. */
  readonly sway: boolean
  /** When it was last looked after, in milliseconds since the epoch. */
  readonly pulseAt?: number
  /** Has just come into bloom. */
  readonly sparkle: boolean
  /** Its place in the garden, so that neighbours don't move in step. */
  readonly x?: number
  readonly z?: number
  readonly animate?: boolean
}

const PULSE_MS = 520
const SPARKLE_MS = 2600
const THIRSTY_LEAN = 0.3

export function AnimatedPlant({
  species,
  stage,
  fraction,
  thirsty,
  sway,
  pulseAt = 0,
  sparkle,
  x = 0,
  z = 0,
  animate = true,
}: AnimatedPlantProps) {
  const invalidate = useThree((state) => state.invalidate)
  const plant = useRef<Group>(null)
  const drops = useRef<Mesh>(null)
  const thirst = useRef<Mesh>(null)
  const glints = useRef<Group>(null)
  const sparkleAt = useRef(0)
  // Place (2, 1) gives 5.7 and its neighbour (3, 1) gives 7.4, which wraps to 1.12. The same
  // number also turns the model, so that neighbours don't face the same way.
  const phase = (1.7 * x + 2.3 * z) % 6.28

  useEffect(() => {
    if (sparkle) sparkleAt.current = Date.now()
  }, [sparkle])
  // Stands after the effect that stamps sparkleAt, since effects run in order: the requested frame
  // already sees the new start.
  useEffect(() => invalidate(), [invalidate, sway, pulseAt, sparkle, thirsty, animate])

  useFrame(({ clock }) => {
    // The thirst mark is left out of this check because it is mounted only for a thirsty plant.
    if (!plant.current || !drops.current || !glints.current) return
    const time = clock.elapsedTime
    const now = Date.now()

    const lean = thirsty ? THIRSTY_LEAN : 0
    const side = sway ? 0.035 * Math.sin(1.5 * time + phase) + 0.02 * Math.sin(0.7 * time + 2 * phase) : 0
    plant.current.rotation.z = lean + side
    plant.current.rotation.x = sway ? 0.02 * Math.cos(1.2 * time + phase) : 0

    // Runs from 0 to 1 over the pulse. The default pulseAt of 0 lies so far back that the result
    // is far above 1 and nothing moves.
    const pulse = (now - pulseAt) / PULSE_MS
    const isPulsing = animate && pulse >= 0 && pulse < 1
    // Stretched, it grows thinner: a plant keeps its volume.
    const tall = isPulsing ? 1 + 0.16 * Math.sin(Math.PI * pulse) : 1
    // Halfway through, the plant is 1.16 tall and about 0.93 wide in x and z, and 1.16 × 0.93 ×
    // 0.93 is about 1.
    plant.current.scale.set(1 / Math.sqrt(tall), tall, 1 / Math.sqrt(tall))
    drops.current.visible = isPulsing
    drops.current.position.y = 1 - 0.7 * pulse

    if (thirst.current) thirst.current.position.y = 0.75 + (sway ? 0.03 * Math.sin(2 * time + phase) : 0)

    // Before the first sparkle the start is 0, which makes this huge and keeps the glints hidden.
    const rise = (now - sparkleAt.current) / SPARKLE_MS
    const isSparkling = animate && sparkle && rise < 1
    glints.current.visible = isSparkling
    glints.current.position.y = 0.3 + 0.7 * rise
    glints.current.rotation.y = 5 * rise
    // Also runs while the glints are hidden and rise keeps growing. Without the floor the scale
    // would turn negative once rise passes 1.67.
    glints.current.scale.setScalar(Math.max(0.01, 1 - 0.6 * rise))

    // The frame that finds both finished still resets scale and visibility, and then lets the loop
    // rest.
    if (isPulsing || isSparkling) invalidate()
  })

  const shadow = softShadow()
  return (
    <>
      <mesh position={[0, 0.004, 0]} geometry={shadow.shape} material={shadow.material} dispose={null} />
      <group ref={plant}>
        <group rotation={[0, 0.6 + 0.5 * Math.sin(2 * phase), 0]}>
          <PlantModel species={species} stage={stage} fraction={fraction} thirsty={thirsty} />
        </group>
      </group>
      {thirsty && <WaterDrop ref={thirst} />}
      <FallingDrops ref={drops} />
      <Sparkle ref={glints} />
    </>
  )
}
