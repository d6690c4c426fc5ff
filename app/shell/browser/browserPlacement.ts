import type { CDPSession } from 'puppeteer-core'
import type { Bounds, WindowOptions } from '../Shell.ts'
import type { Placement, PlacementEvents } from './Placement.ts'

/** The browser tells nobody that its window was minimised or moved. */
const LOOK_EVERY_MS = 500

/** The page calls it when its window has lost the focus. */
const blurredName = '__pellmoraBlurred'

/** What a desktop adds to the windows of the browser. */
export type NativeWindow = {
  show(focus: boolean): void
  hide(): void
  setAlwaysOnTop(onTop: boolean): void
  release(): void
}

/** The part of the page's own screen that no panel covers. */
export async function pageWorkArea(session: CDPSession | null): Promise<Bounds> {
  const area =
    '({ x: screen.availLeft, y: screen.availTop, width: screen.availWidth, height: screen.availHeight })'
  const answer = await session?.send('Runtime.evaluate', { expression: area, returnByValue: true })
  return (answer?.result.value as Bounds | undefined) ?? { x: 0, y: 0, width: 1280, height: 800 }
}

/** A window that waits here is not seen, but still draws its page. */
const FAR_AWAY = -20_000

/** The title strip and the borders that the browser draws itself, beside the page's own size. */
async function strips(session: CDPSession): Promise<{ readonly width: number; readonly height: number }> {
  // A window that has just opened may not know its own size yet.
  const expression = `new Promise((end) => {
    const look = (tries) =>
      outerHeight >= innerHeight && innerHeight > 0
        ? end({ width: outerWidth - innerWidth, height: outerHeight - innerHeight })
        : tries > 0 ? setTimeout(look, 20, tries - 1) : end({ width: 0, height: 0 })
    look(100)
  })`
  const { result } = await session.send('Runtime.evaluate', {
    expression,
    awaitPromise: true,
    returnByValue: true,
  })
  return result.value as { width: number; height: number }
}

/**
 * What the browser itself can do with its windows. Where the desktop adds nothing, every window has a frame, none
 * stays on top, and hiding one minimises it, or closes it if it should float. A window of fixed size is placed by its page, with the frame around.
 */
export async function createBrowserPlacement(
  session: CDPSession,
  { x = 40, y = 40, width, height, alwaysOnTop, resizable }: WindowOptions,
  events: PlacementEvents,
  native: NativeWindow | null = null,
): Promise<Placement> {
  const { windowId } = await session.send('Browser.getWindowForTarget')
  const read = async () => (await session.send('Browser.getWindowBounds', { windowId })).bounds
  const write = async (bounds: Awaited<ReturnType<typeof read>>) => {
    await session.send('Browser.setWindowBounds', { windowId, bounds })
  }
  const frame = resizable ? { width: 0, height: 0 } : await strips(session)
  const toBounds = (bounds: Awaited<ReturnType<typeof read>>): Bounds => ({
    x: bounds.left ?? 0,
    y: (bounds.top ?? 0) + frame.height,
    width: (bounds.width ?? 0) - frame.width,
    height: (bounds.height ?? 0) - frame.height,
  })
  const writeBounds = ({ x, y, width, height }: Partial<Bounds>) =>
    write({
      left: x,
      top: y === undefined ? undefined : y - frame.height,
      width: width === undefined ? undefined : width + frame.width,
      height: height === undefined ? undefined : height + frame.height,
    })

  /** Where a floating window goes when it is shown for the first time. */
  let firstPlace = native && alwaysOnTop ? { x, y } : null
  await writeBounds({ x: firstPlace ? FAR_AWAY : x, y, width, height })
  let last = await read()
  const look = async () => {
    const now = await read()
    const before = last
    last = now
    const minimized = now.windowState === 'minimized'
    if (minimized !== (before.windowState === 'minimized')) {
      if (minimized) events.onMinimized()
      else events.onRestored()
    } else if (!minimized && !firstPlace && (now.left !== before.left || now.top !== before.top))
      events.onMoved(toBounds(now))
  }
  const timer = setInterval(() => void look().catch(() => clearInterval(timer)), LOOK_EVERY_MS)

  // Only a floating window wants to know, and its page knows at once.
  if (alwaysOnTop) {
    session.on('Runtime.bindingCalled', ({ name }) => name === blurredName && events.onBlurred())
    await session.send('Runtime.addBinding', { name: blurredName })
    const source = `addEventListener('blur', () => ${blurredName}(''))`
    await session.send('Page.addScriptToEvaluateOnNewDocument', { source })
  }

  return {
    bounds: async () => toBounds(await read()),
    setBounds: async (bounds) => {
      if ((await read()).windowState !== 'normal') await write({ windowState: 'normal' })
      await writeBounds(bounds)
    },
    show: async (focus) => {
      if ((await read()).windowState === 'minimized') await write({ windowState: 'normal' })
      if (firstPlace) await writeBounds(firstPlace)
      firstPlace = null
      native?.show(focus)
      if (focus) await session.send('Page.bringToFront')
    },
    hide: async () => {
      if (native) native.hide()
      else if (alwaysOnTop) await session.send('Page.close')
      else await write({ windowState: 'minimized' })
    },
    minimize: () => write({ windowState: 'minimized' }),
    restore: () => write({ windowState: 'normal' }),
    maximize: (wanted) => write({ windowState: wanted ? 'maximized' : 'normal' }),
    isMaximized: async () => (await read()).windowState === 'maximized',
    setAlwaysOnTop: async (onTop) => native?.setAlwaysOnTop(onTop),
    release: () => {
      clearInterval(timer)
      native?.release()
    },
  }
}
