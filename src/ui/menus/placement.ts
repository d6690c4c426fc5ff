/** Where floating things go beside what they belong to. All in window coordinates (CSS pixels). */

export type Rect = {
  readonly left: number
  readonly right: number
  readonly top: number
  readonly bottom: number
}
export type Size = { readonly width: number; readonly height: number }
export type Side = 'top' | 'bottom' | 'left' | 'right'

export type PlaceRule = {
  /** The first one with room is taken. */
  readonly sides: readonly Side[]
  /** Which edges are in line with the anchor: left or upper, right or lower, or none but the middles. */
  readonly align: 'start' | 'end' | 'center'
  /** Puts the other edges in line where these would leave the window. */
  readonly flips?: boolean
  readonly gap: number
  /** The least distance to the window's edges. */
  readonly margin: number
  /** Without room on any side: that side all the same, over the anchor, or in the middle of what is around it. */
  readonly otherwise: Side | 'over' | 'center'
}

export type Place = {
  readonly left: number
  readonly top: number
  readonly side: Side | 'over' | 'center'
  /** The corner next to the anchor, as a `transform-origin`. */
  readonly origin: string
}

/** The lower bound wins, so that something larger than the window sticks to its top or left margin. */
const clampInto = (value: number, size: number, room: number, margin: number): number =>
  Math.max(margin, Math.min(value, room - size - margin))

const opposite = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' } as const

export function placeBeside(
  anchor: Rect,
  box: Size,
  room: Size,
  rule: PlaceRule,
  around: Rect = { left: 0, top: 0, right: room.width, bottom: room.height },
): Place {
  const { gap, margin, align } = rule
  const { width, height } = box
  const at = {
    top: anchor.top - gap - height,
    bottom: anchor.bottom + gap,
    left: anchor.left - gap - width,
    right: anchor.right + gap,
  }
  const isLow = height <= room.height - 2 * margin
  const fits = {
    top: at.top >= margin,
    bottom: at.bottom + height <= room.height - margin,
    left: isLow && at.left >= margin,
    right: isLow && at.right + width <= room.width - margin,
  }

  const along = (start: number, end: number, size: number, length: number) => {
    const first = { start, end: end - size, center: (start + end - size) / 2 }[align]
    if (!rule.flips) return { value: first, flipped: false }
    const value = first < margin && align === 'end' ? start : first
    const flipped = value + size > length - margin
    return { value: flipped ? end - size : value, flipped }
  }
  const across = along(anchor.left, anchor.right, width, room.width)
  const down = along(anchor.top, anchor.bottom, height, room.height)

  const inside = (left: number, top: number, side: Place['side']): Place => ({
    left: clampInto(left, width, room.width, margin),
    top: clampInto(top, height, room.height, margin),
    side,
    origin: `${side === 'top' ? 'bottom' : 'top'} ${across.flipped || side === 'left' ? 'right' : 'left'}`,
  })

  const side = rule.sides.find((name) => fits[name]) ?? rule.otherwise
  if (side === 'over') return inside(anchor.left, anchor.top, side)
  if (side === 'center')
    return inside((around.left + around.right - width) / 2, (around.top + around.bottom - height) / 2, side)
  return side === 'top' || side === 'bottom'
    ? inside(across.value, at[side], side)
    : inside(at[side], down.value, side)
}

/** Under its trigger, or above it. */
export const menuRule = (align: 'start' | 'end'): PlaceRule => ({
  sides: ['bottom', 'top'],
  align,
  flips: true,
  gap: 4,
  margin: 8,
  otherwise: 'bottom',
})

/** At the pointer. */
export const pointRule: PlaceRule = { ...menuRule('start'), gap: 0, otherwise: 'top' }

/** To the right of an item, else to its left, else wherever it fits. */
export const cardRule: PlaceRule = {
  sides: ['right', 'left'],
  align: 'start',
  gap: 10,
  margin: 12,
  otherwise: 'over',
}

/** Below, above or beside a field; where nothing fits, in the middle of the dialog in which it stands. */
export const fieldRule: PlaceRule = {
  sides: ['bottom', 'top', 'right', 'left'],
  align: 'start',
  gap: 6,
  margin: 8,
  otherwise: 'center',
}

/** Centred on one side, or on the opposite side when only that one has room. */
export const hintRule = (side: Side): PlaceRule => ({
  sides: [side, opposite[side]],
  align: 'center',
  gap: 6,
  margin: 8,
  otherwise: side,
})

export const pointAt = (x = 0, y = 0): Rect => ({ left: x, right: x, top: y, bottom: y })
export const windowRoom = (): Size => ({ width: window.innerWidth, height: window.innerHeight })
