/*
 * Draws a list of places as one instanced mesh. The geometry is shared under the name of the
 * shape, while an effect writes the matrix and colour of each copy into the mesh before the
 * browser paints. That effect runs again when `copies` is a new array, so a list changed in place
 * goes unnoticed, and one rebuilt on each render is written anew each time.
 */
import { useLayoutEffect, useMemo, useRef } from 'react'
import { useThree } from '@react-three/fiber'
import { Color, type InstancedMesh, Object3D } from 'three'
import { earthyMaterial } from './earthyMaterial.ts'
import type { Shape } from '../shapes/shapes.ts'
import { shared } from '../shapes/shared.ts'

export type Copy = {
  readonly x: number
  readonly z: number
  readonly y?: number
  readonly turn?: number
  readonly size?: number
  readonly colour?: string
}

type CopiesProps = {
  /** Of the shape, which is made once. */
  readonly name: string
  readonly shape: () => Shape
  readonly copies: readonly Copy[]
  readonly castShadow?: boolean
}

const white = '#ffffff'

/** Any number of the same thing, drawn in one go. */
export function Copies({ name, shape, copies, castShadow = false }: CopiesProps) {
  const mesh = useRef<InstancedMesh>(null)
  const invalidate = useThree((state) => state.invalidate)
  const geometry = useMemo(() => shared(name, shape), [name, shape])
  useLayoutEffect(() => {
    // An empty list renders no mesh, so there is nothing to fill.
    if (!mesh.current) return
    // One object and one colour serve all copies, since the setters below copy the numbers out.
    const place = new Object3D()
    const colour = new Color()
    copies.forEach(({ x, z, y = 0, turn = 0, size = 1, colour: tint = white }, index) => {
      place.position.set(x, y, z)
      place.rotation.set(0, turn, 0)
      place.scale.setScalar(size)
      place.updateMatrix()
      mesh.current!.setMatrixAt(index, place.matrix)
      mesh.current!.setColorAt(index, colour.set(tint))
    })
    mesh.current.instanceMatrix.needsUpdate = true
    // The first `setColorAt` creates `instanceColor`; it exists here because the list is not
    // empty.
    mesh.current.instanceColor!.needsUpdate = true
    // Culling uses this sphere. With an old one, copies that moved could vanish at the edge of the
    // picture.
    mesh.current.computeBoundingSphere()
    invalidate()
  }, [copies, invalidate])
  if (copies.length === 0) return null
  return (
    <instancedMesh
      // A mesh has room for as many as it was made with.
      key={copies.length}
      ref={mesh}
      args={[geometry, earthyMaterial(), copies.length]}
      castShadow={castShadow}
      receiveShadow
      dispose={null}
    />
  )
}
