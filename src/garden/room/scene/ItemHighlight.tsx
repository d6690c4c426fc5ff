/*
 * Draws a translucent mark in the given colour where a thing stands or hangs. Floor things and
 * rugs get a flat tile as large as their footprint, while a wall thing gets an upright plane in
 * the thing's own pose.
 */
import { DoubleSide } from 'three'
import { TileHighlight } from '@/garden/scene/TileHighlight.tsx'
import type { RoomThing } from '../roomCatalogue.ts'
import { itemFootprint, itemPose, type RoomSpot } from '../roomGeometry.ts'

type ItemHighlightProps = RoomSpot & {
  readonly item: RoomThing
  readonly color: string
  readonly opacity?: number
}

/** Marks the floor under a thing, or the wall behind it. */
export function ItemHighlight({ item, x, z, rot, color, opacity = 0.35 }: ItemHighlightProps) {
  if (item.layer !== 'wall') {
    const { width, depth } = itemFootprint(item, rot)
    return <TileHighlight x={x} z={z} w={width} d={depth} color={color} opacity={opacity} />
  }
  // The plane does not write depth, so it never hides what is drawn after it, and both its sides
  // are visible.
  const { position, rotation } = itemPose(item, x, z, rot)
  return (
    <group position={position} rotation-y={rotation}>
      <mesh position={[0, 1.65, 0]}>
        <planeGeometry args={[0.95, 0.75]} />
        <meshBasicMaterial
          color={color}
          transparent
          opacity={opacity}
          depthWrite={false}
          toneMapped={false}
          side={DoubleSide}
        />
      </mesh>
    </group>
  )
}
