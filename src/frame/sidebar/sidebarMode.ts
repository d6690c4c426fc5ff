import type { SidebarSettings } from '@/settings/settings.ts'

export type SidebarSituation = {
  readonly mode: SidebarSettings['mode']
  readonly pinned: boolean
  /** The window is too narrow for a column: the sidebar is a drawer. */
  readonly narrow: boolean
  readonly drawerOpen: boolean
  /** The pointer rests on the rail. */
  readonly hovered: boolean
  /** The pointer has fetched the hidden sidebar from the window's edge. */
  readonly revealed: boolean
  /** Something points at the rail and wants it open. */
  readonly peeked: boolean
}

type SidebarPosture = {
  readonly expanded: boolean
  readonly hidden: boolean
  /** The room it takes from the page; an expanded sidebar that takes less floats over it. */
  readonly room: 'none' | 'rail' | 'wide'
}

export function sidebarPosture(situation: SidebarSituation): SidebarPosture {
  const { mode, pinned, narrow, drawerOpen, hovered, revealed, peeked } = situation
  if (narrow) return { expanded: drawerOpen, hidden: !drawerOpen, room: 'none' }
  if (mode === 'expanded') return { expanded: true, hidden: false, room: 'wide' }
  if (mode === 'auto') {
    return { expanded: true, hidden: !(revealed || drawerOpen || pinned), room: pinned ? 'wide' : 'none' }
  }
  return {
    expanded: pinned || hovered || drawerOpen || peeked,
    hidden: false,
    room: pinned ? 'wide' : 'rail',
  }
}

/** What the toggle makes of the settings; in a narrow window it moves the drawer instead. */
export const toggledSidebar = (sidebar: SidebarSettings): SidebarSettings =>
  sidebar.mode === 'expanded'
    ? { ...sidebar, mode: 'rail', pinned: false }
    : { ...sidebar, pinned: !sidebar.pinned }
