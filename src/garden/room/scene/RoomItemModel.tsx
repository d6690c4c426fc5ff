/*
 * Turns an item id into its model. Ids with an entry in the furniture table get a solid body and,
 * where they have one, a shining part whose brightness follows the evening; other ids are passed
 * on as vases. Geometry and materials come from the shared store, so dispose is null and one thing
 * leaving does not free what another still uses.
 */
import { DoubleSide, MeshStandardMaterial } from 'three'
import { merged } from '@/garden/scene/shapes/shapes.ts'
import { shared } from '@/garden/scene/shapes/shared.ts'
import { findRoomItem } from '../roomCatalogue.ts'
import { furniture, type Shining } from './furniture.ts'
import { StandingModel } from './StandingModel.tsx'
import { VaseBouquet } from './VaseBouquet.tsx'

type RoomItemModelProps = {
  readonly itemId: string
  /** In the evening lamps are lit. */
  readonly glow: boolean
}

/**
 * Emissive strengths: a lamp goes from 0.25 to 0.9 in the evening, a screen from 0.45 to 0.8. Only
 * a lamp also gets a point light.
 */
const lights = {
  lamp: { colour: '#ffcf87', strength: 0.25, inTheEvening: 0.9 },
  screen: { colour: '#9ccdf0', strength: 0.45, inTheEvening: 0.8 },
} as const

/**
 * The key holds both kind and glow, so lit and unlit things never share a material.
 */
const shiningMaterial = (as: Shining['as'], glow: boolean) =>
  shared(`room ${as} ${glow}`, () => {
    const { colour, strength, inTheEvening } = lights[as]
    return new MeshStandardMaterial({
      vertexColors: true,
      roughness: 0.85,
      emissive: colour,
      emissiveIntensity: glow ? inTheEvening : strength,
      side: DoubleSide,
    })
  })

/** Stands on the origin with its front towards +z. What nobody knows draws nothing. */
export function RoomItemModel({ itemId, glow }: RoomItemModelProps) {
  const look = furniture[itemId]
  if (!look) return <VaseBouquet vaseId={itemId} />
  // An id in the furniture table must be in the catalogue too, since its layer is read below
  // without a check.
  const { solid, shining } = look
  return (
    <>
      <StandingModel name={itemId} build={() => merged(solid())} layer={findRoomItem(itemId)!.layer} />
      {shining && (
        <mesh
          geometry={shared(`room shining ${itemId}`, () => merged(shining.shapes()))}
          material={shiningMaterial(shining.as, glow)}
          dispose={null}
        />
      )}
      {shining?.as === 'lamp' && glow && (
        <pointLight position={[0, 1.2, 0]} color="#ffb765" intensity={6} distance={4.5} decay={2} />
      )}
    </>
  )
}
