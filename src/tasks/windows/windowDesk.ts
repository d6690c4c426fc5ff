import { createStore, type StoreApi } from 'zustand/vanilla'
import { isRecord, parseJson, removeStored } from '@/platform/pageStorage.ts'
import { flag } from '@/store/parsers.ts'
import { storedValue } from '@/store/storedValue.ts'
import type { TaskCategory } from '../categories/categories.ts'
import * as rules from './deskRules.ts'
import type { Desk, Point, Room, TaskWindowState, WindowSize } from './deskRules.ts'

export type WindowDesk = {
  readonly state: Pick<StoreApi<Desk>, 'getState' | 'getInitialState' | 'subscribe'>
  readonly openCategoryWindow: (category: TaskCategory) => void
  readonly openFocusWindow: () => void
  /** From the dock: the window grows back out of this point. */
  readonly restoreFrom: (category: TaskCategory, origin: Point) => void
  readonly closeWindow: (name: string) => void
  readonly minimizeWindow: (name: string) => void
  readonly closeMinimized: (name: string) => void
  readonly toggleMaximize: (name: string) => void
  readonly bringToFront: (name: string) => void
  readonly moveWindow: (name: string, position: Point) => void
  readonly resizeWindow: (name: string, size: WindowSize) => void
  readonly toggleBlur: () => void
  /** The top edge of the page below which windows stay. */
  readonly setTop: (top: number) => void
  /** Pulls every window back into reach. */
  readonly clampAll: () => void
}

/** The layout lasts as long as the application window, so a new start begins with a clear desk. */
const sessionKeys = {
  windows: 'desktop_open_windows',
  minimized: 'desktop_minimized_windows',
  positions: 'desktop_window_positions',
  sizes: 'desktop_window_sizes',
} as const
const blurred = storedValue({ key: 'isContentBlurred', fallback: false, parse: flag })

function readSession(key: string): unknown {
  try {
    return parseJson(sessionStorage.getItem(key))
  } catch {
    return undefined
  }
}

function writeSession(key: string, value: unknown): void {
  try {
    sessionStorage.setItem(key, JSON.stringify(value))
  } catch {
    // The desk then starts clear the next time.
  }
}

const isWindow = (value: unknown): value is TaskWindowState =>
  isRecord(value) && typeof value.name === 'string' && typeof value.zIndex === 'number'

function readMap<T>(key: string, fields: readonly (keyof T & string)[]): Record<string, T> {
  const stored = readSession(key)
  if (!isRecord(stored)) return {}
  const isValid = (value: unknown) =>
    isRecord(value) && fields.every((field) => Number.isFinite(value[field]))
  return Object.fromEntries(Object.entries(stored).filter(([, value]) => isValid(value))) as Record<string, T>
}

function readDesk(): Desk {
  const windows = readSession(sessionKeys.windows)
  const minimized = readSession(sessionKeys.minimized)
  const open = Array.isArray(windows) ? windows.filter(isWindow) : []
  return {
    windows: open,
    minimized: Array.isArray(minimized)
      ? minimized.filter((name): name is string => typeof name === 'string')
      : [],
    positions: readMap<Point>(sessionKeys.positions, ['x', 'y']),
    sizes: readMap<WindowSize>(sessionKeys.sizes, ['width', 'height']),
    origin: null,
    opened: null,
    isBlurred: open.length > 0 && blurred.get(),
  }
}

/** Moving a window redraws the desk alone: the page behind it reads only what it shows. */
export function createWindowDesk(): WindowDesk {
  const state = createStore(readDesk)
  let top = 0
  // Older versions kept positions here.
  removeStored(sessionKeys.positions)

  const room = (): Room => ({ width: window.innerWidth, height: window.innerHeight, top })

  function change(rule: (desk: Desk) => Desk): void {
    const desk = state.getState()
    const next = rule(desk)
    if (next === desk) return
    for (const [part, key] of Object.entries(sessionKeys) as [keyof typeof sessionKeys, string][]) {
      if (next[part] !== desk[part]) writeSession(key, next[part])
    }
    blurred.set(next.isBlurred)
    state.setState(next, true)
  }

  return {
    state,
    openCategoryWindow: (category) => change((desk) => rules.openCategory(desk, category)),
    openFocusWindow: () => change(rules.openFocus),
    restoreFrom: (category, { x, y }) =>
      change((desk) => {
        const from = { ...desk, origin: { name: category.name, x, y } }
        return category.name === rules.focusWindow.name
          ? rules.openFocus(from)
          : rules.openCategory(from, category)
      }),
    closeWindow: (name) => change((desk) => rules.close(desk, name)),
    minimizeWindow: (name) => change((desk) => rules.minimize(desk, name)),
    closeMinimized: (name) => change((desk) => rules.closeMinimized(desk, name)),
    toggleMaximize: (name) => change((desk) => rules.toggleMaximize(desk, name)),
    bringToFront: (name) => change((desk) => rules.bringToFront(desk, name)),
    moveWindow: (name, position) => change((desk) => rules.moveWindow(desk, name, position, room())),
    resizeWindow: (name, size) => change((desk) => rules.resizeWindow(desk, name, size, room())),
    toggleBlur: () => change((desk) => ({ ...desk, isBlurred: !desk.isBlurred })),
    setTop(next) {
      top = Math.max(0, next)
    },
    clampAll: () => change((desk) => rules.clampAll(desk, room())),
  }
}
