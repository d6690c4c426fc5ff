/*
 * Holds the rules of the window desk as pure functions: each takes a desk and returns the next
 * one, leaving the old untouched. A name is either among the open windows or in the dock, and
 * restoring moves it back. Positions and sizes are stored apart from the windows and outlive them,
 * which lets a closed category window return to its place. Rules that find nothing to do may
 * return the same object, so callers can tell by reference that nothing changed.
 */
import { defaultCategoryIcon, focusWindowName, type TaskCategory } from '../categories/categories.ts'

export type Point = { readonly x: number; readonly y: number }
export type WindowSize = { readonly width: number; readonly height: number }

/** An open window. Its name identifies it everywhere: in the dock, in positions, sizes and view settings. */
export type TaskWindowState = TaskCategory & {
  readonly type?: 'focus'
  /**
   * Only the order of the numbers counts; gaps appear as windows are raised or closed.
   */
  readonly zIndex: number
  readonly isMaximized?: boolean
}

export type Desk = {
  /** In opening order. */
  readonly windows: readonly TaskWindowState[]
  /**
   * The most recently minimised name comes last.
   */
  readonly minimized: readonly string[]
  /**
   * Also holds names of closed and minimised windows, so an entry here does not mean that the
   * window is open.
   */
  readonly positions: Readonly<Record<string, Point>>
  readonly sizes: Readonly<Record<string, WindowSize>>
  /** The dock chip out of which a window grows back. */
  readonly origin: (Point & { readonly name: string }) | null
  /** Opened last by the user; none of those that came back with the page. */
  readonly opened: string | null
  /**
   * Falls back to false when the last open window goes.
   */
  readonly isBlurred: boolean
}

/** The application window, and how far down its page begins. */
export type Room = WindowSize & { readonly top: number }

export const defaultPosition: Point = { x: 150, y: 80 }
export const defaultSize: WindowSize = { width: 700, height: 500 }
export const smallestSize: WindowSize = { width: 520, height: 400 }
const focusPosition: Point = { x: 100, y: 100 }
const cascadeStep = 30
/** What always stays inside the application window, so that every window can be reached. */
const reachable = { width: 120, head: 48 }

export const focusWindow: TaskCategory & { readonly type: 'focus' } = {
  name: focusWindowName,
  icon: 'lucide:Target',
  type: 'focus',
}

const without = (names: readonly string[], name: string) => names.filter((entry) => entry !== name)
const isOpen = (desk: Desk, name: string) => desk.windows.some((entry) => entry.name === name)
/**
 * The 0 covers a desk without windows, whose first window gets 1. Numbers 1 and 3 give 4.
 */
const topNumber = (desk: Desk) => Math.max(0, ...desk.windows.map((entry) => entry.zIndex)) + 1

/** The window already in front keeps its number, or a day of clicking would count up for nothing. */
export function bringToFront(desk: Desk, name: string): Desk {
  const target = desk.windows.find((entry) => entry.name === name)
  if (!target) return desk
  // Equal numbers do not count as being in front, so a tie still raises the target.
  if (desk.windows.every((entry) => entry === target || entry.zIndex < target.zIndex)) return desk
  const zIndex = topNumber(desk)
  return {
    ...desk,
    windows: desk.windows.map((entry) => (entry === target ? { ...entry, zIndex } : entry)),
  }
}

type Opened = TaskCategory & { readonly type?: 'focus' }

/**
 * Does not look for an open window of that name; callers check first, since a second entry would
 * break the lookup by name.
 */
const append = (desk: Desk, window: Opened): Desk => ({
  ...desk,
  opened: window.name,
  windows: [...desk.windows, { ...window, zIndex: topNumber(desk) }],
})

/**
 * Takes the name out of the dock and leaves position and size as they were. If the window is open
 * after all, it is raised instead of added twice.
 */
function restore(desk: Desk, window: Opened): Desk {
  const taken = { ...desk, minimized: without(desk.minimized, window.name) }
  return isOpen(taken, window.name) ? bringToFront(taken, window.name) : append(taken, window)
}

export function openCategory(desk: Desk, category: TaskCategory): Desk {
  const { name, icon = defaultCategoryIcon, hue } = category
  // Copies only the fields a window needs, and leaves `hue` out altogether rather than storing it
  // as `undefined`.
  const window = hue === undefined ? { name, icon } : { name, icon, hue }
  if (desk.minimized.includes(name)) return restore(desk, window)
  if (isOpen(desk, name)) return bringToFront(desk, name)
  // Counts the open windows: with two open, the third starts at 150 + 60 = 210 and 80 + 60 = 140.
  // A remembered position takes precedence over this.
  const offset = cascadeStep * desk.windows.length
  const cascade = { x: defaultPosition.x + offset, y: defaultPosition.y + offset }
  return append(
    {
      ...desk,
      positions: { ...desk.positions, [name]: desk.positions[name] ?? cascade },
      sizes: { ...desk.sizes, [name]: desk.sizes[name] ?? defaultSize },
    },
    window,
  )
}

export function openFocus(desk: Desk): Desk {
  const { name } = focusWindow
  if (desk.minimized.includes(name)) return restore(desk, focusWindow)
  if (isOpen(desk, name)) return bringToFront(desk, name)
  // Overwrites any earlier position, so only a minimised focus window returns to where it stood. A
  // size is not set; without a stored one, `sizeOf` gives the default.
  return append({ ...desk, positions: { ...desk.positions, [name]: focusPosition } }, focusWindow)
}

/**
 * Leaves position and size in place for the next opening. `origin` is cleared, so no window grows
 * out of a dock chip that belongs to an earlier restore.
 */
export function close(desk: Desk, name: string): Desk {
  const windows = desk.windows.filter((entry) => entry.name !== name)
  return { ...desk, windows, origin: null, isBlurred: desk.isBlurred && windows.length > 0 }
}

/**
 * The name is removed before it is added at the end, so minimising twice leaves one entry.
 */
export const minimize = (desk: Desk, name: string): Desk => ({
  ...close(desk, name),
  minimized: [...without(desk.minimized, name), name],
})

export const closeMinimized = (desk: Desk, name: string): Desk => ({
  ...desk,
  minimized: without(desk.minimized, name),
})

/**
 * Position and size stay stored, so the window can go back to them afterwards.
 */
export const toggleMaximize = (desk: Desk, name: string): Desk => ({
  ...desk,
  windows: desk.windows.map((entry) =>
    entry.name === name ? { ...entry, isMaximized: !entry.isMaximized } : entry,
  ),
})

/**
 * The left limit depends on the window's width, because at least 120 pixels must remain visible on
 * the right. Upper limits are applied last and win if the two cross: with a room 90 high and a top
 * of 56, y becomes 42.
 */
function clampPosition({ x, y }: Point, { width }: WindowSize, room: Room): Point {
  return {
    x: Math.min(Math.max(x, reachable.width - width), room.width - reachable.width),
    y: Math.min(Math.max(y, room.top), room.height - reachable.head),
  }
}

const sizeOf = (desk: Desk, name: string): WindowSize => desk.sizes[name] ?? defaultSize

export const moveWindow = (desk: Desk, name: string, position: Point, room: Room): Desk => ({
  ...desk,
  positions: { ...desk.positions, [name]: clampPosition(position, sizeOf(desk, name), room) },
})

/**
 * Stores the size as given and clamps the position again, since a narrower window reaches less
 * far: at x = -580 a width of 700 leaves 120 pixels in view, but at 520 the window has to move to
 * -400.
 */
export function resizeWindow(desk: Desk, name: string, size: WindowSize, room: Room): Desk {
  const resized = { ...desk, sizes: { ...desk.sizes, [name]: size } }
  const position = desk.positions[name]
  return position ? moveWindow(resized, name, position, room) : resized
}

/** After the application window has changed its size. The same desk when every window was in reach. */
export function clampAll(desk: Desk, room: Room): Desk {
  // Goes through all stored positions, closed windows included, so that these also reopen within
  // reach.
  let changed = false
  const positions = Object.fromEntries(
    Object.entries(desk.positions).map(([name, position]) => {
      const clamped = clampPosition(position, sizeOf(desk, name), room)
      if (clamped.x === position.x && clamped.y === position.y) return [name, position]
      changed = true
      return [name, clamped]
    }),
  )
  // Returning the same object spares a state change on every resize that moves nothing.
  return changed ? { ...desk, positions } : desk
}
