import { describe, expect, it } from 'vitest'
import { placeBeside, placeMenu, type Rect } from './placement.ts'

const room = { width: 1000, height: 700 }
const menu = { width: 244, height: 300 }
const button = (left: number, top: number): Rect => ({ left, top, right: left + 32, bottom: top + 32 })

describe('placeMenu', () => {
  it.each([
    ['under the trigger, right edges in line', { rect: button(500, 100) }, 'right', [288, 136, 'top left']],
    ['too far left for its right edge', { rect: button(20, 100) }, 'right', [20, 136, 'top left']],
    ['left edges in line', { rect: button(500, 100) }, 'left', [500, 136, 'top left']],
    ['no room to the right', { rect: button(950, 100) }, 'left', [738, 136, 'top right']],
    ['no room below, room above', { rect: button(500, 600) }, 'right', [288, 296, 'bottom left']],
    ['a point in the corner', { x: 990, y: 690 }, 'right', [746, 390, 'bottom right']],
    ['a point without coordinates', {}, 'right', [8, 8, 'top left']],
  ] as const)('%s', (_, anchor, align, [left, top, origin]) => {
    expect(placeMenu(anchor, menu, room, align)).toEqual({ left, top, origin })
  })

  it('stays below, moved up to the margin, when there is room on neither side', () => {
    const place = placeMenu({ rect: button(500, 250) }, { width: 244, height: 450 }, room)
    expect(place).toMatchObject({ top: 242, origin: 'top left' })
  })

  it('sticks to the top left margin when it is larger than the window', () => {
    const place = placeMenu({ x: 50, y: 50 }, { width: 1200, height: 900 }, room)
    expect(place).toMatchObject({ left: 8, top: 8 })
  })
})

it('puts a hint on the opposite side only when that one has room', () => {
  const hint = { width: 100, height: 30 }
  expect(placeBeside(button(500, 660), hint, room, 'bottom')).toEqual({ left: 466, top: 624, side: 'top' })
  expect(placeBeside(button(0, 100), hint, room, 'bottom')).toEqual({ left: 8, top: 138, side: 'bottom' })
})
