import { useEffect, useState, type ReactNode } from 'react'
import { useThree, type ThreeEvent } from '@react-three/fiber'
import { isDragGesture } from '@/garden/scene/camera/isDragGesture.ts'
import type { RoomThing } from '../roomCatalogue.ts'
import { itemPose, type RoomSpot } from '../roomGeometry.ts'
import type { RoomItem } from '../roomService.ts'
import { ItemHighlight } from './ItemHighlight.tsx'
import { OnWall } from './OnWall.tsx'
import { RoomItemModel } from './RoomItemModel.tsx'

type PosedProps = {
  readonly item: RoomThing
  readonly spot: RoomSpot
  readonly lift?: number
  readonly children: ReactNode
}

export function Posed({ item, spot, lift = 0, children }: PosedProps) {
  const { position, rotation } = itemPose(item, spot.x, spot.z, spot.rot)
  const posed = (
    <group position={[position[0], position[1] + lift, position[2]]} rotation={[0, rotation, 0]}>
      {children}
    </group>
  )
  if (item.layer !== 'wall') return posed
  return <OnWall side={spot.rot === 1 ? 'left' : 'back'}>{posed}</OnWall>
}

type PlacedThingProps = {
  readonly row: RoomItem
  readonly item: RoomThing
  readonly glow: boolean
  /** The colour in which it is marked, when it is selected. */
  readonly mark: string | null
  /** Without it the thing lets the pointer through. */
  readonly onPick: ((rowId: string) => void) | undefined
}

/** How many things are under the pointer: they overlap, and the last one to be left takes the hand away. */
let pointedAt = 0

function showHand(canvas: HTMLElement): () => void {
  pointedAt += 1
  canvas.style.cursor = 'pointer'
  return () => {
    pointedAt -= 1
    if (pointedAt === 0) canvas.style.cursor = ''
  }
}

export function PlacedThing({ row, item, glow, mark, onPick }: PlacedThingProps) {
  const [isOver, setIsOver] = useState(false)
  // Nobody tells when the pointer leaves a thing that has stopped listening.
  if (isOver && !onPick) setIsOver(false)
  const canvas = useThree((state) => state.gl.domElement)
  useEffect(() => (isOver ? showHand(canvas) : undefined), [canvas, isOver])
  const pointer = onPick && {
    onClick: (event: ThreeEvent<MouseEvent>) => {
      event.stopPropagation()
      if (!isDragGesture(event)) onPick(row.id)
    },
    onPointerOver: () => setIsOver(true),
    onPointerOut: () => setIsOver(false),
  }
  return (
    <>
      <group {...pointer}>
        <Posed item={item} spot={row}>
          <RoomItemModel itemId={row.item_id} glow={glow} />
        </Posed>
      </group>
      {mark && <ItemHighlight item={item} x={row.x} z={row.z} rot={row.rot} color={mark} opacity={0.45} />}
    </>
  )
}
