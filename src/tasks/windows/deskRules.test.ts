/*
 * Checks the desk rules as plain functions: a desk is built by opening windows, one or more rules
 * are applied, and the returned desk is compared. No browser or store is needed.
 */
import { expect, test } from 'vitest'
import * as rules from './deskRules.ts'
import type { Desk } from './deskRules.ts'

const room = { width: 1000, height: 700, top: 56 }
const category = (name: string) => ({ name, icon: 'lucide:Folder' })
const emptyDesk: Desk = {
  windows: [],
  minimized: [],
  positions: {},
  sizes: {},
  origin: null,
  opened: null,
  isBlurred: false,
}
/**
 * Opens the names from left to right, so the last one ends up in front.
 */
const open = (...names: string[]): Desk =>
  names.reduce((desk, name) => rules.openCategory(desk, category(name)), emptyDesk)
/**
 * Sorts a copy, as `windows` itself stays in opening order.
 */
const front = (desk: Desk) => desk.windows.toSorted((a, b) => b.zIndex - a.zIndex)[0]?.name

test('windows open in a cascade, each on top, and a press raises one', () => {
  const desk = open('Work', 'Home', 'Study')
  expect(desk.positions).toEqual({
    Work: { x: 150, y: 80 },
    Home: { x: 180, y: 110 },
    Study: { x: 210, y: 140 },
  })
  expect(front(desk)).toBe('Study')
  const raised = rules.bringToFront(desk, 'Work')
  expect(front(raised)).toBe('Work')
  // `toBe` asks for the very same object, not an equal one.
  expect(rules.bringToFront(raised, 'Work')).toBe(raised)
})

test('a closed window comes back where it was; the focus window at its own place', () => {
  let desk = rules.openFocus(open('Work'))
  desk = rules.moveWindow(desk, 'Work', { x: 300, y: 200 }, room)
  desk = rules.moveWindow(desk, "Today's Focus", { x: 300, y: 200 }, room)
  desk = rules.close(rules.close(desk, 'Work'), "Today's Focus")
  desk = rules.openFocus(rules.openCategory(desk, category('Work')))
  // The category keeps the place it was moved to, while the focus window drops its own and starts
  // at 100, 100.
  expect(desk.positions).toEqual({ Work: { x: 300, y: 200 }, "Today's Focus": { x: 100, y: 100 } })
})

test('a minimised window comes back on top, where it stood, whichever way it is asked for', () => {
  let desk = rules.moveWindow(rules.openFocus(open('Work')), "Today's Focus", { x: 300, y: 200 }, room)
  // Minimised twice on purpose: the dock must list the name once.
  desk = rules.minimize(rules.minimize(desk, "Today's Focus"), "Today's Focus")
  expect(desk.minimized).toEqual(["Today's Focus"])
  desk = rules.openFocus(desk)
  expect(desk).toMatchObject({ minimized: [], positions: { "Today's Focus": { x: 300, y: 200 } } })
  expect(front(desk)).toBe("Today's Focus")
})

// With the default width of 700, x runs from 120 - 700 = -580 to 1000 - 120 = 880, and y from 56
// to 700 - 48 = 652.
test.each([
  ['far right', { x: 5000, y: 100 }, { x: 880, y: 100 }],
  ['far left', { x: -5000, y: 100 }, { x: -580, y: 100 }],
  ['above the page', { x: 10, y: -40 }, { x: 10, y: 56 }],
  ['below the window', { x: 10, y: 5000 }, { x: 10, y: 652 }],
])('a window pulled %s stays in reach', (_where, to, expected) => {
  expect(rules.moveWindow(open('Work'), 'Work', to, room).positions.Work).toEqual(expected)
})

test('closing the last window takes the blur away', () => {
  const desk = { ...open('Work', 'Home'), isBlurred: true }
  expect(rules.close(desk, 'Work').isBlurred).toBe(true)
  // Minimising also takes a window off the desk, so it ends the blur just as closing does.
  expect(rules.minimize(rules.close(desk, 'Work'), 'Home').isBlurred).toBe(false)
})
