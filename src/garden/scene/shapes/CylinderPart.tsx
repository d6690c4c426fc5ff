/*
 * Draws a cylinder, or a cone when the two radii differ, from geometry shared by parts of the same
 * size, colour and segment count. Place, rotation and opacity stay out of the key, because they
 * belong to the mesh and its material.
 */
import { useMemo } from 'react'
import { litMaterial } from './materials.ts'
import { pole, type Triple } from './shapes.ts'
import { shared } from './shared.ts'

type CylinderPartProps = {
  readonly p?: Triple
  /** Radius at the top and, when it differs, at the bottom. */
  readonly rt: number
  readonly rb?: number
  readonly h: number
  readonly c: string
  readonly o?: number
  readonly seg?: number
  readonly rot?: Triple
}

export function CylinderPart({ p, rt, rb = rt, h, c, o = 1, seg = 6, rot }: CylinderPartProps) {
  const shape = useMemo(
    () => shared(`cylinder ${rt} ${rb} ${h} ${c} ${seg}`, () => pole(rt, rb, h, c, {}, seg)),
    [rt, rb, h, c, seg],
  )
  return (
    <mesh
      position={p ?? origin}
      rotation={rot ?? origin}
      geometry={shape}
      material={litMaterial(o)}
      dispose={null}
    />
  )
}

/**
 * Can stand below its use, since it is read only when a part renders, after the module has loaded.
 */
const origin: Triple = [0, 0, 0]
