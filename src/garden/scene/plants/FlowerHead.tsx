import { useMemo } from 'react'
import { litMaterial } from '../shapes/materials.ts'
import { shared } from '../shapes/shared.ts'
import { flowerHead } from './flowerHeads.ts'
import type { PlantColours } from './plantColours.ts'

type FlowerHeadProps = {
  readonly sp: PlantColours
  /** Height of its middle. The stalks of a spike reach from there to the ground. */
  readonly h: number
  readonly o?: number
}

export function FlowerHead({ sp, h, o = 1 }: FlowerHeadProps) {
  const shape = useMemo(
    () => shared(`head ${Object.values(sp).join(' ')} ${h}`, () => flowerHead(sp, h)),
    [sp, h],
  )
  return <mesh geometry={shape} material={litMaterial(o)} dispose={null} />
}
