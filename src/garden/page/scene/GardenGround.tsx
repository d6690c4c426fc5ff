import { memo, useLayoutEffect, useMemo } from 'react'
import { useThree } from '@react-three/fiber'
import { Color } from 'three'
import { type LandBlock, landBlockBounds } from '../../model/land.ts'
import type { Shape } from '../../scene/shapes/shapes.ts'
import { shared } from '../../scene/shapes/shared.ts'
import { EveningLights } from './EveningLights.tsx'
import { Glows } from './Glows.tsx'
import type { GardenPalette } from './gardenPalettes.ts'
import { Copies, type Copy } from './ground/Copies.tsx'
import { fence } from './ground/fence.ts'
import { earth, meadow, meadowLight, rock, steppingStone, tuft, wildflower } from './ground/meadow.ts'
import { bench, lanternGlass, lanternPost, pots, wateringCan } from './ground/props.ts'
import { earthyMaterial } from './ground/earthyMaterial.ts'
import { gardenCameraBounds } from './ground/groundSize.ts'
import { rocks, trees, wildMeadow } from './ground/scattered.ts'
import { bedFrame } from './ground/soil.ts'
import { blossomTree, bush, tree } from './ground/trees.ts'

type ThingProps = {
  readonly name: string
  readonly shape: () => Shape
  readonly x?: number
  readonly z?: number
  readonly turn?: number
  readonly castShadow?: boolean
}

function Thing({ name, shape, x = 0, z = 0, turn = 0, castShadow = true }: ThingProps) {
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

function Meadow({ grass }: { readonly grass: string }) {
  const geometry = useMemo(() => shared('meadow', meadow), [])
  const invalidate = useThree((state) => state.invalidate)
  useLayoutEffect(() => invalidate(), [grass, invalidate])
  return (
    <mesh geometry={geometry} receiveShadow dispose={null}>
      <meshLambertMaterial vertexColors color={grass} />
    </mesh>
  )
}

/** Each tuft as light as the meadow below it, or a little lighter. */
function greened(copies: readonly Copy[], { grass, plot }: GardenPalette): readonly Copy[] {
  const green = new Color(grass)
  const sunny = new Color(plot)
  return copies.map((copy, index) => {
    const light = meadowLight(copy.x, copy.z) * (1.06 + 0.08 * (index % 4))
    const colour = green
      .clone()
      .lerp(sunny, 0.05 * (index % 4))
      .multiplyScalar(light)
    return { ...copy, colour: `#${colour.getHexString()}` }
  })
}

type GardenGroundProps = {
  readonly blocks: readonly LandBlock[]
  readonly palette: GardenPalette
}

/** Everything that is there before a seed is planted. Things keep to the corners, where no new land can be bought. */
export const GardenGround = memo(function GardenGround({ blocks, palette }: GardenGroundProps) {
  const { grass, lamp } = palette
  const wild = useMemo(() => wildMeadow(blocks), [blocks])
  const tufts = useMemo(() => greened(wild.tufts, palette), [wild, palette])
  const frame = useMemo(() => () => bedFrame(blocks), [blocks])
  const { minX, maxX, minZ, maxZ } = landBlockBounds(blocks)
  const [left, right, back, front] = [minX - 0.75, maxX + 1.75, minZ - 0.75, maxZ + 1.75]
  return (
    <>
      <Thing name="earth" shape={earth} castShadow={false} />
      <Meadow grass={grass} />
      <Thing name={`bed ${blocks.map(({ bx, bz }) => `${bx},${bz}`).join(' ')}`} shape={frame} />
      <Thing name="fence" shape={fence} />
      <Copies name="tree" shape={tree} copies={trees} castShadow />
      <Copies name="rock" shape={rock} copies={rocks} castShadow />
      <Copies name="stepping stone" shape={steppingStone} copies={wild.stones} />
      <Copies name="tuft" shape={tuft} copies={tufts} />
      <Copies name="wildflower" shape={wildflower} copies={wild.flowers} />

      <Thing
        name="blossom tree"
        shape={blossomTree}
        x={Math.max(left - 1.5, gardenCameraBounds.minX + 1.8)}
        z={Math.max(back - 1.5, gardenCameraBounds.minZ + 1.8)}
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
      {lamp > 0 && <EveningLights />}
    </>
  )
})
