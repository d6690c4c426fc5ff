/*
 * Lets the camera look into the room from behind a wall. Each frame the camera's position is
 * compared with the wall's plane; OnWall then hides what hangs there, while WallMesh only swaps
 * its material.
 */
import { useRef, type ReactNode } from 'react'
import { useFrame } from '@react-three/fiber'
import { MeshBasicMaterial, type Camera, type Group, type Mesh } from 'three'
import { litMaterial } from '@/garden/scene/shapes/materials.ts'
import type { Shape } from '@/garden/scene/shapes/shapes.ts'
import { shared } from '@/garden/scene/shapes/shared.ts'

/** Whoever turns the view behind a wall looks through it, and through all that hangs on it, into the room. */
type WallSide = 'back' | 'left'

/**
 * The walls run along x = 0 and z = 0, so the sign of one coordinate decides. Exactly 0 counts as
 * outside.
 */
const isInside = ({ position }: Camera, side: WallSide) => (side === 'left' ? position.x : position.z) > 0

type OnWallProps = { readonly side: WallSide; readonly children: ReactNode }

export function OnWall({ side, children }: OnWallProps) {
  const group = useRef<Group>(null)
  // Set directly on the object, so turning the view needs no React render.
  useFrame(({ camera }) => {
    if (group.current) group.current.visible = isInside(camera, side)
  })
  return <group ref={group}>{children}</group>
}

/** Draws nothing, but still keeps the sun out. */
const unseenMaterial = () =>
  shared('room unseen', () => new MeshBasicMaterial({ colorWrite: false, depthWrite: false }))

type WallMeshProps = { readonly side: WallSide; readonly name: string; readonly build: () => Shape }

export function WallMesh({ side, name, build }: WallMeshProps) {
  const mesh = useRef<Mesh>(null)
  // An invisible mesh would cast no shadow, and the sun would flood the room. Hence the wall stays
  // visible with a material that writes neither colour nor depth.
  useFrame(({ camera }) => {
    if (mesh.current) mesh.current.material = isInside(camera, side) ? litMaterial() : unseenMaterial()
  })
  return (
    <mesh
      ref={mesh}
      castShadow
      receiveShadow
      dispose={null}
      geometry={shared(name, build)}
      material={litMaterial()}
    />
  )
}
