import { litMaterial, softShadow } from '@/garden/scene/shapes/materials.ts'
import type { Shape } from '@/garden/scene/shapes/shapes.ts'
import { shared } from '@/garden/scene/shapes/shared.ts'
import { groundShade } from './groundShade.ts'

type StandingModelProps = {
  /** All things of one name share one model. */
  readonly name: string
  readonly build: () => Shape
  /** False for what lies flat or hangs on a wall. */
  readonly shade?: boolean
}

const notClicked = () => null

export function StandingModel({ name, build, shade = true }: StandingModelProps) {
  const model = shared(`room ${name}`, build)
  return (
    <group dispose={null}>
      <mesh castShadow receiveShadow geometry={model} material={litMaterial()} />
      {shade && (
        <mesh
          geometry={shared(`room shade ${name}`, () => groundShade(model))}
          material={softShadow().material}
          raycast={notClicked}
        />
      )}
    </group>
  )
}
