/*
 * Builds the empty room: lights, floor, woodwork, two walls, the pane of sky behind the window and
 * the shade in the corners. The hour sets the light and the sky, the width sets the shapes.
 * Pointer handlers sit on the group of floor, woodwork and walls, so all of these answer, while
 * pane, bulbs and corner shade stay outside it.
 */
import { useEffect, useMemo } from 'react'
import type { ThreeEvent } from '@react-three/fiber'
import { Glows } from '@/garden/scene/country/Glows.tsx'
import { SceneLights } from '@/garden/scene/SceneLights.tsx'
import { litMaterial } from '@/garden/scene/shapes/materials.ts'
import { shared } from '@/garden/scene/shapes/shared.ts'
import { isDark, type SceneHour } from '@/garden/scene/sceneHour.ts'
import { roomDepth } from '../roomGeometry.ts'
import { floorTexture } from './floorTexture.ts'
import { cornerShade, shadeMaterial } from './groundShade.ts'
import { OnWall, WallMesh } from './OnWall.tsx'
import { roomLights } from './roomLights.ts'
import { bulbs } from './secondRoom.ts'
import { backWall, leftWall, wallHeight, woodwork } from './roomWalls.ts'

/** What the floor and the walls tell of the pointer. */
type RoomPointer = {
  readonly onPointerMove: (event: ThreeEvent<PointerEvent>) => void
  readonly onClick: (event: ThreeEvent<MouseEvent>) => void
}

type RoomShellProps = {
  readonly width: number
  readonly hour: SceneHour
  /** Without it the room lets the pointer through. */
  readonly pointer?: RoomPointer | undefined
}

/** Outside the window. */
const sun = [-6, 7, 4] as const
/**
 * Fill light from the open side of the room, for the faces turned towards the camera. It casts no
 * shadow.
 */
const viewer = [7, 5, 9] as const
/**
 * A plane is made upright, facing +z; a quarter turn back about x lays it down facing up.
 */
const flat = [-Math.PI / 2, 0, 0] as const
/**
 * A quarter turn about y makes the pane face +x, from behind the left wall into the room.
 */
const towardsRoom = [0, Math.PI / 2, 0] as const

export function RoomShell({ width, hour, pointer }: RoomShellProps) {
  const light = roomLights[hour]
  // Painting the canvas is costly, so the texture is kept until the width changes.
  const planks = useMemo(() => floorTexture(width, roomDepth), [width])
  // This texture belongs to the shell alone and is not in the shared store. Its memory on the
  // graphics chip is freed here, when the width changes or the shell goes.
  useEffect(() => () => planks.dispose(), [planks])
  // Shared geometry that depends on the width carries it in its key, or a widened room would keep
  // the old shape. The left wall has the same shape at any width and needs none.
  return (
    <>
      <directionalLight position={viewer} {...light.fill} />
      <SceneLights L={light} sunPos={sun} shadowRange={width > roomDepth ? 14 : 10} />
      <group {...pointer}>
        <mesh receiveShadow rotation={flat} position={[width / 2, 0, roomDepth / 2]}>
          <planeGeometry args={[width, roomDepth]} />
          <meshStandardMaterial map={planks} roughness={0.8} />
        </mesh>
        <mesh
          castShadow
          receiveShadow
          dispose={null}
          geometry={shared(`room woodwork ${width}`, () => woodwork(width))}
          material={litMaterial()}
        />
        <WallMesh side="back" name={`room back wall ${width}`} build={() => backWall(width)} />
        <WallMesh side="left" name="room left wall" build={leftWall} />
      </group>
      {width > roomDepth && isDark(hour) && (
        <OnWall side="back">
          <Glows name="bulbs" places={() => bulbs} colour="#ffb45e" size={0.7} />
        </OnWall>
      )}
      <mesh position={[-0.11, 1.6, 3]} rotation={towardsRoom}>
        <planeGeometry args={[2, 1.2]} />
        <meshBasicMaterial color={light.windowSky} toneMapped={false} />
      </mesh>
      <mesh
        dispose={null}
        geometry={shared(`room corners ${width}`, () => cornerShade(width, roomDepth, wallHeight))}
        material={shadeMaterial()}
      />
    </>
  )
}
