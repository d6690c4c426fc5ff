/*
 * Puts the whole room on the canvas: camera, yard, shell, the placed things and the ghost of the
 * one being placed. It holds no state of its own; rows, selection and ghost come in as props, and
 * pointer events go out through the callbacks. The mode decides who listens: while placing, the
 * shell reports moves and clicks, and otherwise the things report picks.
 */
import { memo, useMemo } from 'react'
import type { ThreeEvent } from '@react-three/fiber'
import { isDragGesture } from '@/garden/scene/camera/isDragGesture.ts'
import { homeCameraPosition, type Point } from '@/garden/scene/camera/cameraView.ts'
import { cornersOf } from '@/garden/scene/camera/fieldOfView.ts'
import { OrbitCameraRig } from '@/garden/scene/camera/OrbitCameraRig.tsx'
import { ShowGrowth } from '@/garden/scene/camera/ShowGrowth.tsx'
import { SeeWhole } from '@/garden/scene/camera/SeeWhole.tsx'
import { GameCanvas } from '@/garden/scene/GameCanvas.tsx'
import type { CaptureRef } from '@/garden/scene/SceneCapture.tsx'
import { outlooks } from '@/garden/scene/country/outlooks.ts'
import { isDark, type SceneHour } from '@/garden/scene/sceneHour.ts'
import { findRoomItem } from '../roomCatalogue.ts'
import { roomDepth, roomWidth, type Cell, type RoomSpot } from '../roomGeometry.ts'
import type { RoomItem } from '../roomService.ts'
import { ItemHighlight } from './ItemHighlight.tsx'
import { PlacedThing, Posed } from './PlacedThing.tsx'
import { RoomItemModel } from './RoomItemModel.tsx'
import { RoomShell } from './RoomShell.tsx'
import { RoomYard } from './RoomYard.tsx'
import { RoomStill } from './RoomStill.tsx'
import { wallHeight } from './roomWalls.ts'

/** The thing that is being placed, where it would stand now. */
type RoomGhost = RoomSpot & {
  /**
   * The row with this id is left out of the placed things, so that a thing being moved is not
   * drawn twice.
   */
  readonly rowId: string
  readonly itemId: string
  /**
   * Only picks the colour of the mark; the verdict is reached before it gets here.
   */
  readonly ok: boolean
}

type RoomSceneProps = {
  readonly captureRef: CaptureRef
  readonly rows: readonly RoomItem[]
  readonly expanded: boolean
  readonly hour: SceneHour
  readonly accent: string
  readonly mode: 'idle' | 'placing'
  readonly ghost: RoomGhost | null
  readonly selectedId: string | null
  /**
   * Gets a point on the floor plane in fractions of a cell, not a whole cell.
   */
  readonly onFloorMove: (hit: Cell) => void
  readonly onFloorClick: () => void
  /**
   * Null clears the selection, as after a click that met nothing.
   */
  readonly onPick: (rowId: string | null) => void
}

const verdictColour = { free: '#58b368', taken: '#e2574c' }

/**
 * Used by both the canvas camera and SeeWhole. The two must agree, or the distance would be fitted
 * to another field of view.
 */
const angle = 36

/** The view stays the same array while the room does, or the camera would start anew. */
const useHomeView = (width: number, distance: number) =>
  useMemo(() => {
    const target: Point = [width / 2, 0.6, 3]
    // The corners of the room's box up to the wall height: the points that SeeWhole is given along
    // with the view.
    const corners = cornersOf({ minX: 0, maxX: width, minZ: 0, maxZ: roomDepth }, wallHeight)
    return { target, home: homeCameraPosition(target, distance), corners }
  }, [width, distance])

/** Memoised: whatever is drawn again by React is drawn by the graphics chip too. */
export const RoomScene = memo(function RoomScene({
  captureRef,
  rows,
  expanded,
  hour,
  accent,
  mode,
  ghost,
  selectedId,
  onFloorMove,
  onFloorClick,
  onPick,
}: RoomSceneProps) {
  const width = roomWidth(expanded)
  // The expanded room is looked at from further off, 17 instead of 13.5.
  const { target, home, corners } = useHomeView(width, expanded ? 17 : 13.5)
  const placing = mode === 'placing'
  const isLit = isDark(hour)
  // Stays null without a ghost, and for an id the catalogue does not know; in both cases no ghost
  // is drawn.
  const ghostItem = ghost && findRoomItem(ghost.itemId)
  const pointer = {
    // Height is dropped. The walls report here too, and on the left wall x is close to 0, so a hit
    // at x 0.1 and z 3.4 makes snapToCell choose that wall at z 3.
    onPointerMove: ({ point }: ThreeEvent<PointerEvent>) => onFloorMove({ x: point.x, z: point.z }),
    onClick: (event: ThreeEvent<MouseEvent>) => {
      // The ray can cross several meshes of the shell, and without this one click would count once
      // for each of them.
      event.stopPropagation()
      // Turning the camera ends in a click as well, and that must not put the thing down.
      if (!isDragGesture(event)) onFloorClick()
    },
  }
  // A click that meets nothing clears the selection, but not while placing, when a miss beside the
  // room should change nothing.
  return (
    <GameCanvas
      camera={{ position: home, fov: angle }}
      background={outlooks[hour].horizon}
      captureRef={captureRef}
      scenery={<RoomStill hour={hour} />}
      onPointerMissed={() => !placing && onPick(null)}
    >
      <OrbitCameraRig
        persistKey="room"
        target={target}
        homePos={home}
        resetKey={!placing}
        bounds={{ minX: -1, maxX: width + 1, minZ: -1, maxZ: 7 }}
      />
      <SeeWhole homePos={home} target={target} points={corners} fov={angle} />
      <ShowGrowth size={width} />
      <RoomYard width={width} hour={hour} />
      <RoomShell width={width} hour={hour} pointer={placing ? pointer : undefined} />
      {rows.map((row) => {
        // Rows in storage have placed 0 and are skipped, as is the row the ghost stands for. Ids
        // unknown to the catalogue give null and draw nothing.
        const item = row.placed && row.id !== ghost?.rowId ? findRoomItem(row.item_id) : null
        return (
          item && (
            <PlacedThing
              key={row.id}
              row={row}
              item={item}
              glow={isLit}
              mark={row.id === selectedId ? accent : null}
              onPick={placing ? undefined : onPick}
            />
          )
        )
      })}
      {ghost && ghostItem && (
        <>
          <Posed item={ghostItem} spot={ghost} lift={ghostItem.layer === 'wall' ? 0 : 0.04}>
            <RoomItemModel itemId={ghost.itemId} glow={isLit} />
          </Posed>
          <ItemHighlight
            item={ghostItem}
            x={ghost.x}
            z={ghost.z}
            rot={ghost.rot}
            color={ghost.ok ? verdictColour.free : verdictColour.taken}
            opacity={0.5}
          />
        </>
      )}
    </GameCanvas>
  )
})
