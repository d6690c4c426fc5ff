/*
 * Surrounds the room with the open country and a few plants and rocks set by hand. Country gets
 * the lawn's level as a prop, while the hand-set copies are lowered to it by their group.
 */
import { useMemo } from 'react'
import { Copies, type Copy } from '@/garden/scene/country/Copies.tsx'
import { Country } from '@/garden/scene/country/Country.tsx'
import { rock } from '@/garden/scene/country/meadow.ts'
import { blossomTree, bush } from '@/garden/scene/country/trees.ts'
import type { SceneHour } from '@/garden/scene/sceneHour.ts'
import { roomDepth } from '../roomGeometry.ts'

/** The lawn lies a step below the floor. */
const level = -0.1

/** What grows round the room, in the same country as the garden. */
export function RoomYard({ width, hour }: { readonly width: number; readonly hour: SceneHour }) {
  // True outside the room and a margin of 0.3 around it. For a width of 8, x = 8.2 beside the room
  // is refused and x = 8.4 allowed.
  const isWild = useMemo(
    () =>
      ({ x, z }: Copy) =>
        x < -0.3 || x > width + 0.3 || z < -0.3 || z > roomDepth + 0.3,
    [width],
  )
  // Whatever stands on the right is measured from the width, so it moves out when the room grows.
  const yard = useMemo(
    () => ({
      trees: [{ x: width + 1.1, z: -1.6, size: 1.15 }],
      bushes: [
        { x: -0.9, z: roomDepth - 0.3, size: 0.9, turn: 2 },
        { x: width + 0.9, z: 0.4, size: 0.8 },
        { x: -1.4, z: -0.8, size: 1.3, turn: 1 },
      ],
      rocks: [
        { x: -0.7, z: roomDepth + 0.7, size: 0.7 },
        { x: width + 1, z: 1.3, size: 0.6, turn: 2 },
      ],
    }),
    [width],
  )
  return (
    <>
      <Country level={level} hour={hour} isWild={isWild} />
      <group position={[0, level, 0]}>
        <Copies name="blossom tree" shape={blossomTree} copies={yard.trees} castShadow />
        <Copies name="bush" shape={bush} copies={yard.bushes} castShadow />
        <Copies name="rock" shape={rock} copies={yard.rocks} castShadow />
      </group>
    </>
  )
}
