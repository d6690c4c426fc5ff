import type { StickerPlacement } from '../diaryEntry.ts'

const sizes = { emoji: 64, art: 96, photo: 110 } as const
const handleRoom = 16
const symbols = '0123456789abcdefghijklmnopqrstuvwxyz'
const within = (least: number, value: number, most: number) => Math.min(most, Math.max(least, value))

const placementId = (): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(8)), (byte) => symbols[byte % symbols.length]).join('')

/** Near the upper right corner, a little askew. */
export const newPlacement = (kind: StickerPlacement['kind'], value: string): StickerPlacement => ({
  id: placementId(),
  kind,
  value,
  x: 82 + Math.random() * 8,
  y: 80 + Math.random() * 80,
  size: sizes[kind],
  rot: Math.round(Math.random() * 24 - 12),
})

/** How far down the stickers reach, however they are turned, with their handles. */
export const depthOf = (placements: readonly StickerPlacement[]): number =>
  Math.max(0, ...placements.map(({ y, size }) => Math.ceil(y + size * Math.SQRT1_2) + handleRoom))

export type DragMode = 'move' | 'resize' | 'turn'
type Point = { readonly x: number; readonly y: number }
export type StickerDrag = {
  readonly mode: DragMode
  readonly from: Point
  /** The placement when the drag began. */
  readonly start: StickerPlacement
  readonly layer: { readonly left: number; readonly top: number; readonly width: number }
}

/** The placement while the pointer is at a point of the window. */
export function dragged({ mode, from, start, layer }: StickerDrag, to: Point): StickerPlacement {
  const [dx, dy] = [to.x - from.x, to.y - from.y]
  if (mode === 'move')
    return { ...start, x: within(2, start.x + (dx / layer.width) * 100, 98), y: Math.max(0, start.y + dy) }
  if (mode === 'resize') return { ...start, size: within(32, start.size + Math.max(dx, dy), 320) }
  const center = { x: layer.left + (start.x / 100) * layer.width, y: layer.top + start.y }
  const angle = (Math.atan2(to.y - center.y, to.x - center.x) * 180) / Math.PI
  return { ...start, rot: Math.round(angle + 90) }
}
