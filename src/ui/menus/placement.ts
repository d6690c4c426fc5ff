/** Where floating things go beside what they belong to. All in window coordinates (CSS pixels). */

export type Rect = {
  readonly left: number
  readonly right: number
  readonly top: number
  readonly bottom: number
}
export type Size = { readonly width: number; readonly height: number }
export type Point = { readonly x?: number; readonly y?: number }
export type Anchor = { readonly rect: Rect } | Point
export type Side = 'top' | 'bottom' | 'left' | 'right'

/** The least distance between a menu and the window's edges. */
export const menuMargin = 8
/** The distance between an anchor rectangle and its menu. */
export const menuGap = 4

/** The lower bound wins, so that something larger than the window sticks to its top or left margin. */
export const clampInto = (value: number, size: number, room: number, margin = menuMargin): number =>
  Math.max(margin, Math.min(value, room - size - margin))

export type MenuPlace = { readonly left: number; readonly top: number; readonly origin: string }

export function placeMenu(
  anchor: Anchor,
  menu: Size,
  room: Size,
  align: 'left' | 'right' = 'right',
): MenuPlace {
  let left: number
  let top: number
  let flippedSideways = false
  let flippedUp = false

  if ('rect' in anchor) {
    const { rect } = anchor
    left = align === 'left' ? rect.left : rect.right - menu.width
    if (left < menuMargin) left = rect.left
    if (left + menu.width > room.width - menuMargin) {
      left = rect.right - menu.width
      flippedSideways = true
    }
    top = rect.bottom + menuGap
    const above = rect.top - menuGap - menu.height
    if (top + menu.height > room.height - menuMargin && above >= menuMargin) {
      top = above
      flippedUp = true
    }
  } else {
    left = anchor.x ?? 0
    top = anchor.y ?? 0
    if (left + menu.width > room.width - menuMargin) {
      left -= menu.width
      flippedSideways = true
    }
    if (top + menu.height > room.height - menuMargin) {
      top -= menu.height
      flippedUp = true
    }
  }

  return {
    left: clampInto(left, menu.width, room.width),
    top: clampInto(top, menu.height, room.height),
    origin: `${flippedUp ? 'bottom' : 'top'} ${flippedSideways ? 'right' : 'left'}`,
  }
}

/** Centred on one side of the anchor, or on the opposite side when only that one has room. */
export function placeBeside(
  rect: Rect,
  box: Size,
  room: Size,
  side: Side,
  gap = 6,
): { readonly left: number; readonly top: number; readonly side: Side } {
  const free: Record<Side, number> = {
    top: rect.top,
    bottom: room.height - rect.bottom,
    left: rect.left,
    right: room.width - rect.right,
  }
  const opposite: Record<Side, Side> = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' }
  const needed = (side === 'top' || side === 'bottom' ? box.height : box.width) + gap + menuMargin
  const chosen = free[side] < needed && free[opposite[side]] >= needed ? opposite[side] : side

  const middleX = (rect.left + rect.right - box.width) / 2
  const middleY = (rect.top + rect.bottom - box.height) / 2
  const place = {
    top: { left: middleX, top: rect.top - gap - box.height },
    bottom: { left: middleX, top: rect.bottom + gap },
    left: { left: rect.left - gap - box.width, top: middleY },
    right: { left: rect.right + gap, top: middleY },
  }[chosen]
  return {
    left: clampInto(place.left, box.width, room.width),
    top: clampInto(place.top, box.height, room.height),
    side: chosen,
  }
}

export const windowRoom = (): Size => ({ width: window.innerWidth, height: window.innerHeight })
