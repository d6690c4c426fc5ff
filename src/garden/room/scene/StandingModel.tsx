/*
 * Draws a model from the shared store by its name, with a soft shade on the ground if it stands on
 * the floor. Rugs cast no shadow, and only the floor layer gets the shade.
 */
import { litMaterial } from '@/garden/scene/shapes/materials.ts'
import type { Shape } from '@/garden/scene/shapes/shapes.ts'
import { shared } from '@/garden/scene/shapes/shared.ts'
import type { RoomLayer } from '../roomCatalogue.ts'
import { groundShade, shadeMaterial } from './groundShade.ts'

type StandingModelProps = {
  /** All things of one name share one model. */
  readonly name: string
  readonly build: () => Shape
  readonly layer?: RoomLayer
}

/**
 * A raycast that adds no hit: the shade cannot be clicked in place of what lies under it.
 */
const notClicked = () => null

export function StandingModel({ name, build, layer = 'floor' }: StandingModelProps) {
  const model = shared(`room ${name}`, build)
  return (
    <group dispose={null}>
      <mesh castShadow={layer !== 'rug'} receiveShadow geometry={model} material={litMaterial()} />
      {layer === 'floor' && (
        <mesh
          geometry={shared(`room shade ${name}`, () => groundShade(model))}
          material={shadeMaterial()}
          raycast={notClicked}
        />
      )}
    </group>
  )
}
