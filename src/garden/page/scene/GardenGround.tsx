/*
 * Builds the part of the garden that does not depend on plants, from the land blocks, the hour and
 * the strength of the lamp. The blocks decide the bed, the lawn and where the props stand, so the
 * props move outwards as land is added. Single things get their geometry from `shared` by name,
 * and their meshes pass a null dispose so that unmounting one does not free what others may use. A
 * lamp above 0 adds the lantern's light and glow and the evening lights.
 */
import { memo, useMemo } from 'react'
import { type LandBlock, landBlockBounds } from '../../model/land.ts'
import type { Shape } from '../../scene/shapes/shapes.ts'
import { shared } from '../../scene/shapes/shared.ts'
import { EveningLights } from './EveningLights.tsx'
import { Glows } from '../../scene/country/Glows.tsx'
import type { SceneHour } from '../../scene/sceneHour.ts'
import { Copies } from '../../scene/country/Copies.tsx'
import { fence } from './ground/fence.ts'
import { rock, steppingStone } from '../../scene/country/meadow.ts'
import { bench, lanternGlass, lanternPost, pots, wateringCan } from './ground/props.ts'
import { earthyMaterial } from '../../scene/country/earthyMaterial.ts'
import { clearing } from '../../scene/country/clearing.ts'
import { Country } from '../../scene/country/Country.tsx'
import { lawn, rocks, trees } from './ground/scattered.ts'
import { bedFrame } from './ground/soil.ts'
import { blossomTree, bush, spruce } from '../../scene/country/trees.ts'

/**
 * The name stands for the shape in `shared`, so a shape that depends on data needs that data in
 * its name, as the bed has its block coordinates.
 */
type ThingProps = {
  readonly name: string
  readonly shape: () => Shape
  readonly x?: number
  readonly z?: number
  readonly turn?: number
  readonly castShadow?: boolean
}

function Thing({ name, shape, x = 0, z = 0, turn = 0, castShadow = true }: ThingProps) {
  // Pass a function that stays the same between renders: an inline arrow would run this again each
  // time.
  const geometry = useMemo(() => shared(name, shape), [name, shape])
  return (
    <mesh
      position={[x, 0, z]}
      rotation={[0, turn, 0]}
      geometry={geometry}
      material={earthyMaterial()}
      castShadow={castShadow}
      receiveShadow
      dispose={null}
    />
  )
}

type GardenGroundProps = {
  readonly blocks: readonly LandBlock[]
  /** From 0, out. */
  readonly lamp: number
  /**
   * Sets the look of the country. Stars also need it to be 'night', and the lamp to be lit.
   */
  readonly hour: SceneHour
}

/** Everything that is there before a seed is planted. Things keep to the corners, where no new land can be bought. */
export const GardenGround = memo(function GardenGround({ blocks, lamp, hour }: GardenGroundProps) {
  const { stones, isWild } = useMemo(() => lawn(blocks), [blocks])
  // The memo holds a function, not a shape, because Thing compares the function itself to decide
  // whether to fetch its geometry again.
  const frame = useMemo(() => () => bedFrame(blocks), [blocks])
  const { minX, maxX, minZ, maxZ } = landBlockBounds(blocks)
  // Guide lines around the land for placing props. With minX at 0, left is -0.75 and the blossom
  // tree wants x = -2.25, but it is held at least 1.8 inside the clearing's low edges.
  const [left, right, back, front] = [minX - 0.75, maxX + 1.75, minZ - 0.75, maxZ + 1.75]
  return (
    <>
      <Country hour={hour} isWild={isWild} />
      <Thing name={`bed ${blocks.map(({ bx, bz }) => `${bx},${bz}`).join(' ')}`} shape={frame} />
      <Thing name="fence" shape={fence} />
      <Copies name="spruce" shape={spruce} copies={trees} castShadow />
      <Copies name="rock" shape={rock} copies={rocks} castShadow />
      <Copies name="stepping stone" shape={steppingStone} copies={stones} />

      <Thing
        name="blossom tree"
        shape={blossomTree}
        x={Math.max(left - 1.5, clearing.minX + 1.8)}
        z={Math.max(back - 1.5, clearing.minZ + 1.8)}
      />
      <Thing name="bench" shape={bench} x={left - 0.2} z={back - 0.2} turn={Math.PI / 4} />
      <Thing name="bush" shape={bush} x={right + 0.2} z={back - 0.2} />
      <Thing name="watering can" shape={wateringCan} x={right} z={front - 0.3} turn={-2.36} />
      <Thing name="pots" shape={pots} x={left - 0.1} z={front + 0.5} turn={0.6} />
      <group position={[left, 0, front - 0.35]} rotation={[0, 0.5, 0]}>
        <Thing name="lantern" shape={lanternPost} />
        <mesh geometry={shared('lantern glass', lanternGlass)} dispose={null}>
          <meshStandardMaterial
            color="#ffe9c2"
            emissive="#ffb65c"
            emissiveIntensity={lamp * 2.6}
            roughness={0.3}
          />
        </mesh>
        {lamp > 0 && (
          <>
            <pointLight
              position={[0.34, 0.85, 0]}
              color="#ff8f45"
              intensity={lamp * 9}
              distance={11}
              decay={1.5}
            />
            <Glows name="lantern" places={() => [[0.34, 0.81, 0]]} colour="#ffa34f" size={4} />
          </>
        )}
      </group>
      {lamp > 0 && <EveningLights hasStars={hour === 'night'} />}
    </>
  )
})
