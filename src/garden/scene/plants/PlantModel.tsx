import { useMemo } from 'react'
import { litMaterial } from '../shapes/materials.ts'
import { shared } from '../shapes/shared.ts'
import { plantColours } from './plantColours.ts'
import { plantShape, type PlantLook } from './plantShape.ts'

type PlantModelProps = PlantLook & {
  readonly species: string
  /** Only planned, and therefore translucent. */
  readonly ghost?: boolean
}

/** Growth is followed in fiftieths, so that plants of one age share one shape. */
const steps = 50

/** A species that the garden does not know draws nothing. */
export function PlantModel({ species, stage, fraction, thirsty, ghost = false }: PlantModelProps) {
  const colours = plantColours[species]
  const step = stage === 'seed' || stage === 'sprout' ? 0 : Math.round(fraction * steps)
  const shape = useMemo(
    () =>
      colours &&
      shared(`plant ${species} ${stage} ${step} ${thirsty}`, () =>
        plantShape(colours, { stage, fraction: step / steps, thirsty }),
      ),
    [colours, species, stage, step, thirsty],
  )
  if (!shape) return null
  return <mesh geometry={shape} material={litMaterial(ghost ? 0.55 : 1)} castShadow={!ghost} dispose={null} />
}

/** Where a seed would go. */
export const GhostSprout = ({ species }: { readonly species: string }) => (
  <PlantModel species={species} stage="sprout" fraction={0.2} thirsty={false} ghost />
)
