/*
 * Puts sky, haze, land and plants together in the colours of one hour. The fog ends in the horizon
 * colour, so far land melts into the foot of the sky. `level` lifts the ground and the plants
 * together but leaves the sky where it is. The places of the plants do not depend on the hour;
 * what changes with it are the sky, the haze, the ground and the tint of the tufts.
 */
import { memo, useLayoutEffect, useMemo } from 'react'
import { useThree } from '@react-three/fiber'
import type { SceneHour } from '../sceneHour.ts'
import { shared } from '../shapes/shared.ts'
import { Copies, type Copy } from './Copies.tsx'
import { ground } from './ground.ts'
import { tuft, wildflower } from './meadow.ts'
import { outlooks } from './outlooks.ts'
import { Sky } from './Sky.tsx'
import { leafTree, spruce } from './trees.ts'
import { greened, tufts, wildflowers } from './wildGrowth.ts'
import { woods } from './woods.ts'

type CountryProps = {
  /** Height of the lawn. */
  readonly level?: number
  readonly hour: SceneHour
  /** Where on the clearing grass and flowers may grow. Keep the function between redraws. */
  readonly isWild: (place: Copy) => boolean
}

/** The land in which the garden and the room lie, as far as one sees. */
export const Country = memo(function Country({ level = 0, hour, isWild }: CountryProps) {
  const invalidate = useThree((state) => state.invalidate)
  const outlook = outlooks[hour]
  // Asks for a frame when the hour changes, in case the canvas draws only on request.
  useLayoutEffect(() => invalidate(), [outlook, invalidate])
  const { spruces, leafTrees } = useMemo(() => woods(), [])
  // The tint is part of each copy, so a new hour makes a new list and `Copies` writes the tufts
  // again.
  const grass = useMemo(() => greened(tufts.filter(isWild), outlook), [isWild, outlook])
  // Does not depend on the hour, so the flowers keep their list. A new `isWild` on each render
  // would repeat both filters.
  const flowers = useMemo(() => wildflowers.filter(isWild), [isWild])
  return (
    <>
      <Sky sky={outlook.sky} horizon={outlook.horizon} />
      <fog attach="fog" args={[outlook.horizon, 24, 74]} />
      <group position={[0, level, 0]}>
        <mesh geometry={shared('ground', ground)} receiveShadow dispose={null}>
          <meshLambertMaterial vertexColors color={outlook.grass} />
        </mesh>
        <Copies name="spruce" shape={spruce} copies={spruces} />
        <Copies name="leaf tree" shape={leafTree} copies={leafTrees} />
        <Copies name="tuft" shape={tuft} copies={grass} />
        <Copies name="wildflower" shape={wildflower} copies={flowers} />
      </group>
    </>
  )
})
