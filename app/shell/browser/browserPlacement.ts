import type { CDPSession } from 'puppeteer-core'
import type { Bounds, WindowOptions } from '../Shell.ts'
import type { Placement, PlacementEvents } from './Placement.ts'

/** The browser tells nobody that its window was minimised or moved. */
const LOOK_EVERY_MS = 500

/**
 * What the browser itself can do with its windows, for desktops without X11: a hidden window is a minimised one, every
 * window has a frame, and none stays on top.
 */
export async function createBrowserPlacement(
  session: CDPSession,
  { x = 40, y = 40, width, height }: WindowOptions,
  events: PlacementEvents,
): Promise<Placement> {
  const { windowId } = await session.send('Browser.getWindowForTarget')
  const read = async () => (await session.send('Browser.getWindowBounds', { windowId })).bounds
  const write = async (bounds: Awaited<ReturnType<typeof read>>) => {
    await session.send('Browser.setWindowBounds', { windowId, bounds })
  }
  const toBounds = (bounds: Awaited<ReturnType<typeof read>>): Bounds => ({
    x: bounds.left ?? 0,
    y: bounds.top ?? 0,
    width: bounds.width ?? 0,
    height: bounds.height ?? 0,
  })

  await write({ left: x, top: y, width, height })
  let last = await read()
  const look = async () => {
    const now = await read()
    const before = last
    last = now
    const minimized = now.windowState === 'minimized'
    if (minimized !== (before.windowState === 'minimized')) {
      if (minimized) events.onMinimized()
      else events.onRestored()
    } else if (!minimized && (now.left !== before.left || now.top !== before.top))
      events.onMoved(toBounds(now))
  }
  const timer = setInterval(() => void look().catch(() => clearInterval(timer)), LOOK_EVERY_MS)

  return {
    bounds: async () => toBounds(await read()),
    setBounds: async ({ x, y, width, height }) => {
      if ((await read()).windowState !== 'normal') await write({ windowState: 'normal' })
      await write({ left: x, top: y, width, height })
    },
    show: async () => {
      if ((await read()).windowState === 'minimized') await write({ windowState: 'normal' })
      await session.send('Page.bringToFront')
    },
    hide: () => write({ windowState: 'minimized' }),
    minimize: () => write({ windowState: 'minimized' }),
    restore: () => write({ windowState: 'normal' }),
    maximize: (wanted) => write({ windowState: wanted ? 'maximized' : 'normal' }),
    isMaximized: async () => (await read()).windowState === 'maximized',
    setAlwaysOnTop: async () => {},
    release: () => clearInterval(timer),
  }
}
