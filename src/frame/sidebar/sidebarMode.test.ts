import { expect, test } from 'vitest'
import { sidebarPosture, toggledSidebar, type SidebarSituation } from './sidebarMode.ts'

const resting: SidebarSituation = {
  mode: 'rail',
  pinned: false,
  narrow: false,
  drawerOpen: false,
  hovered: false,
  revealed: false,
  peeked: false,
}

test.each<[string, Partial<SidebarSituation>, string]>([
  ['rail', {}, 'slim, rail'],
  ['rail under the pointer', { hovered: true }, 'open, rail'],
  ['rail that something points at', { peeked: true }, 'open, rail'],
  ['pinned rail', { pinned: true }, 'open, wide'],
  ['expanded', { mode: 'expanded' }, 'open, wide'],
  ['auto', { mode: 'auto' }, 'hidden, none'],
  ['auto, fetched from the edge', { mode: 'auto', revealed: true }, 'open, none'],
  ['auto, pinned', { mode: 'auto', pinned: true }, 'open, wide'],
  ['narrow window', { mode: 'expanded', pinned: true, narrow: true }, 'hidden, none'],
  ['narrow window with the drawer open', { narrow: true, drawerOpen: true }, 'open, none'],
])('%s', (_name, situation, expected) => {
  const { expanded, hidden, room } = sidebarPosture({ ...resting, ...situation })
  expect(`${hidden ? 'hidden' : expanded ? 'open' : 'slim'}, ${room}`).toBe(expected)
})

test('the toggle turns an expanded sidebar into a rail and pins or unpins any other', () => {
  const sidebar = { mode: 'expanded', pinned: true, showCounts: true, showExtensions: true } as const
  expect(toggledSidebar(sidebar)).toEqual({ ...sidebar, mode: 'rail', pinned: false })
  expect(toggledSidebar({ ...sidebar, mode: 'auto' }).pinned).toBe(false)
  expect(toggledSidebar({ ...sidebar, mode: 'rail', pinned: false }).pinned).toBe(true)
})
