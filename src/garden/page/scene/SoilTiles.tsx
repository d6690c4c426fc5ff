/*
 * Draws the soil as one instanced mesh and tints each tile by water and pointer. The `tiles` array
 * ties it together: a tile's place in it is its instance number, used to write positions and
 * colours and to turn a pointer hit back into a tile. Positions are written when the land changes,
 * colours also when watering or the hover does.
 */
import { memo, useLayoutEffect, useMemo, useRef } from 'react'
import { type ThreeEvent, useThree } from '@react-three/fiber'
import { Color, type InstancedMesh, Object3D } from 'three'
import { useStore } from 'zustand'
import { gardenTiming } from '../../model/growth.ts'
import { type LandBlock, landTiles, tileKey } from '../../model/land.ts'
import { isDragGesture } from '../../scene/camera/isDragGesture.ts'
import { shared } from '../../scene/shapes/shared.ts'
import type { GardenPlay, Tile } from '../gardenPlay.ts'
import type { PlantView } from '../gardenWords.ts'
import { earthyMaterial } from '../../scene/country/earthyMaterial.ts'
import { noise } from '../../scene/country/noise.ts'
import { soilTile } from './ground/soil.ts'

const soil = { dry: '#8a6c53', wet: '#765844', pointed: '#c99c72' } as const

type SoilTilesProps = {
  readonly play: GardenPlay
  readonly blocks: readonly LandBlock[]
  readonly views: readonly PlantView[]
}

/** All tiles in one go: dark while their plant is freshly watered, lighter under the pointer. */
export const SoilTiles = memo(function SoilTiles({ play, blocks, views }: SoilTilesProps) {
  const mesh = useRef<InstancedMesh>(null)
  const invalidate = useThree((state) => state.invalidate)
  const hover = useStore(play.state, (state) => state.hover)
  const tiles = useMemo(
    () =>
      [...landTiles(blocks)].map((key): Tile => {
        // Undoes the "x,z" form of the tile keys.
        const [x, z] = key.split(',').map(Number)
        return { x: x!, z: z! }
      }),
    [blocks],
  )
  // Strictly less than: a plant watered exactly thirstyAfterMs ago already counts as dry.
  const wet = useMemo(
    () =>
      new Set(
        views
          .filter(({ status }) => status.sinceWater < gardenTiming.thirstyAfterMs)
          .map(({ plant }) => tileKey(plant.x, plant.z)),
      ),
    [views],
  )

  useLayoutEffect(() => {
    const place = new Object3D()
    tiles.forEach(({ x, z }, index) => {
      place.position.set(x + 0.5, 0.03, z + 0.5)
      // Turned half round now and then, so that nobody sees the same crumbs everywhere.
      place.rotation.y = noise(x * 1.7, z * 2.3) > 0.5 ? Math.PI : 0
      // This object is in no scene, so nothing else brings its matrix up to date before it is
      // copied.
      place.updateMatrix()
      mesh.current?.setMatrixAt(index, place.matrix)
    })
    if (!mesh.current) return
    mesh.current.instanceMatrix.needsUpdate = true
    // Raycasting and culling use this sphere, so it has to follow the new positions.
    mesh.current.computeBoundingSphere()
  }, [tiles])

  useLayoutEffect(() => {
    if (!mesh.current) return
    const colour = new Color()
    tiles.forEach(({ x, z }, index) => {
      const isPointed = hover?.x === x && hover.z === z
      colour.set(wet.has(tileKey(x, z)) ? soil.wet : soil.dry)
      if (isPointed) colour.lerp(new Color(soil.pointed), 0.55)
      // Slight differences between tiles: noise from 0 to 1 gives a brightness of 0.94 to 1.06.
      colour.multiplyScalar(0.94 + 0.12 * noise(x * 3.3, z * 3.3))
      mesh.current!.setColorAt(index, colour)
    })
    // The colour buffer is created by the first setColorAt, so this has to come after the loop.
    mesh.current.instanceColor!.needsUpdate = true
    // React does not see writes to the buffers, so the frame is asked for here.
    invalidate()
  }, [tiles, wet, hover, invalidate])

  // A hit without an instance looks up index -1, which gives undefined, and the handlers take that
  // as no tile.
  const tileOf = ({ instanceId }: ThreeEvent<PointerEvent | MouseEvent>) => tiles[instanceId ?? -1]
  // An instanced mesh cannot grow beyond the count it was made with, so the key builds a new one
  // when the number of tiles changes.
  return (
    <instancedMesh
      key={tiles.length}
      ref={mesh}
      args={[shared('soil', soilTile), earthyMaterial(), tiles.length]}
      receiveShadow
      dispose={null}
      onPointerMove={(event) => {
        event.stopPropagation()
        play.hover(tileOf(event) ?? null)
      }}
      onPointerOut={() => play.hover(null)}
      onClick={(event) => {
        event.stopPropagation()
        const tile = tileOf(event)
        if (tile && !isDragGesture(event)) play.clickTile(tile)
      }}
    />
  )
})
