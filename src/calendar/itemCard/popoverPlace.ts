import type { Rect, Size } from '@/ui/menus/placement.ts'

const gap = 10
const margin = 12

/** To the right of the anchor, else to its left, else wherever it fits; without an anchor in the upper middle. */
export function placeItemPopover(
  anchor: Rect | null,
  box: Size,
  room: Size,
): { readonly left: number; readonly top: number } {
  const middle = { x: room.width / 2, y: room.height / 3 }
  const rect = anchor ?? { left: middle.x, right: middle.x, top: middle.y, bottom: middle.y }
  let left = rect.right + gap
  if (left + box.width > room.width - margin) left = rect.left - box.width - gap
  if (left < margin) left = Math.min(room.width - box.width - margin, Math.max(margin, rect.left))
  return {
    left: Math.max(margin, left),
    top: Math.max(margin, Math.min(rect.top, room.height - box.height - margin)),
  }
}
