import { describe, expect, it } from 'vitest'
import {
  cardRule,
  fieldRule,
  hintRule,
  menuRule,
  placeBeside,
  pointAt,
  pointRule,
  type Rect,
} from './placement.ts'

const room = { width: 1000, height: 700 }
const menu = { width: 244, height: 300 }
const button = (left: number, top: number): Rect => ({ left, top, right: left + 32, bottom: top + 32 })

describe('a menu stands', () => {
  it.each([
    ['under the trigger, right edges in line', button(500, 100), 'end', [288, 136, 'top left']],
    ['too far left for its right edge', button(20, 100), 'end', [20, 136, 'top left']],
    ['left edges in line', button(500, 100), 'start', [500, 136, 'top left']],
    ['no room to the right', button(950, 100), 'start', [738, 136, 'top right']],
    ['no room below, room above', button(500, 600), 'end', [288, 296, 'bottom left']],
  ] as const)('%s', (_, anchor, align, [left, top, origin]) => {
    expect(placeBeside(anchor, menu, room, menuRule(align))).toMatchObject({ left, top, origin })
  })

  it.each([
    ['a point in the corner', pointAt(990, 690), [746, 390, 'bottom right']],
    ['a point without coordinates', pointAt(), [8, 8, 'top left']],
  ] as const)('%s', (_, anchor, [left, top, origin]) => {
    expect(placeBeside(anchor, menu, room, pointRule)).toMatchObject({ left, top, origin })
  })

  it('below, moved up to the margin, when there is room on neither side', () => {
    const place = placeBeside(button(500, 250), { width: 244, height: 450 }, room, menuRule('end'))
    expect(place).toMatchObject({ top: 242, origin: 'top left' })
  })

  it('at the top left margin when it is larger than the window', () => {
    const place = placeBeside(pointAt(50, 50), { width: 1200, height: 900 }, room, pointRule)
    expect(place).toMatchObject({ left: 8, top: 8 })
  })
})

it('puts a hint on the opposite side only when that one has room', () => {
  const hint = { width: 100, height: 30 }
  const beside = (rect: Rect) => placeBeside(rect, hint, room, hintRule('bottom'))
  expect(beside(button(500, 660))).toMatchObject({ left: 466, top: 624, side: 'top' })
  expect(beside(button(0, 100))).toMatchObject({ left: 8, top: 138, side: 'bottom' })
})

describe('a picker stands', () => {
  const box = { width: 300, height: 400 }
  const trigger = (left: number, top: number) => ({ left, top, right: left + 120, bottom: top + 36 })

  it.each([
    ['below', trigger(200, 100), room, { left: 200, top: 142 }],
    ['below, kept inside', trigger(860, 100), room, { left: 692, top: 142 }],
    ['above', trigger(200, 500), room, { left: 200, top: 94 }],
    ['to the right', trigger(200, 330), room, { left: 326, top: 292 }],
    ['to the left', trigger(800, 330), room, { left: 494, top: 292 }],
    ['in the middle', trigger(200, 100), { width: 500, height: 410 }, { left: 100, top: 8, side: 'center' }],
  ])('%s', (_name, rect, space, expected) => {
    expect(placeBeside(rect, box, space, fieldRule)).toMatchObject(expected)
  })

  it('in the middle of the dialog around the trigger', () => {
    const dialog = { left: 300, top: 40, right: 900, bottom: 400 }
    const place = placeBeside(trigger(400, 150), box, { width: 1000, height: 410 }, fieldRule, dialog)
    expect(place.left).toBe(450)
  })
})

describe('the card of an item stands', () => {
  const anchor = (left: number, top: number, width = 100) => ({
    left,
    right: left + width,
    top,
    bottom: top + 40,
  })

  it.each([
    ['right of its item', anchor(200, 100), { left: 310, top: 100 }],
    ['left of an item at the right edge', anchor(800, 100), { left: 490, top: 100 }],
    ['lifted at the lower edge', anchor(200, 650), { left: 310, top: 488 }],
    ['below the upper edge', anchor(200, -30), { left: 310, top: 12 }],
    ['over an item as wide as the window', anchor(40, 100, 940), { left: 40, top: 100 }],
    ['beside a point', pointAt(500, 700 / 3), { left: 510, top: 700 / 3 }],
    ['inside the left edge', anchor(-50, 100, 1000), { left: 12, top: 100 }],
  ])('%s', (_, rect, place) => {
    expect(placeBeside(rect, { width: 300, height: 200 }, room, cardRule)).toMatchObject(place)
  })
})
