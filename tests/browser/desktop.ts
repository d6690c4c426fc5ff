import x11, { type XTest } from 'x11'
import { parseAccelerator } from '../../app/shell/linux/x11/accelerator.ts'
import { XConnection } from '../../app/shell/linux/x11/XConnection.ts'

export type DesktopWindow = {
  readonly title: string
  readonly minimized: boolean
  readonly onTop: boolean
  readonly inTaskbar: boolean
  readonly focused: boolean
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

export type Desktop = {
  /** The windows that the window manager knows, by title. Hidden ones are not among them. */
  windows(): Promise<Readonly<Record<string, DesktopWindow>>>
  /** What the window manager does when a window's close button is pressed. */
  pressClose(title: string): Promise<void>
  /** Presses the mouse button at the first point and leads the pointer through the others. Answers how to let go. */
  drag(points: readonly (readonly [x: number, y: number])[]): Promise<() => void>
  /** Presses a key combination like "Ctrl+Y" on the keyboard, whichever window has the focus. */
  press(combination: string): Promise<void>
  close(): void
}

const modifierKeys = [
  [1, 'Shift_L'],
  [4, 'Control_L'],
  [8, 'Alt_L'],
] as const

const openInput = (display: string) =>
  new Promise<XTest & { close(): void }>((resolve, reject) =>
    x11.createClient({ display }, (error, { client }) => {
      if (error) return reject(error)
      client.require('xtest', (missing, mouse) =>
        missing ? reject(missing) : resolve({ ...mouse, close: () => client.terminate() }),
      )
    }),
  )

/** What really stands on the screen, asked of the X server and not of the application. */
export async function openDesktop(display: string): Promise<Desktop> {
  const x = await XConnection.open(display)
  async function describe(window: number, focused: boolean): Promise<DesktopWindow> {
    const state = await x.numbers(window, '_NET_WM_STATE')
    const has = async (name: string) => state.includes(await x.atom(`_NET_WM_STATE_${name}`))
    return {
      title: await x.text(window, '_NET_WM_NAME'),
      minimized: await has('HIDDEN'),
      onTop: await has('ABOVE'),
      inTaskbar: !(await has('SKIP_TASKBAR')),
      focused,
      ...(await x.bounds(window)),
    }
  }
  return {
    windows: async () => {
      const active = (await x.numbers(x.root, '_NET_ACTIVE_WINDOW'))[0]
      const all = await x.numbers(x.root, '_NET_CLIENT_LIST')
      const described = await Promise.all(all.map((window) => describe(window, window === active)))
      return Object.fromEntries(described.map((window) => [window.title, window]))
    },
    pressClose: async (title) => {
      for (const window of await x.numbers(x.root, '_NET_CLIENT_LIST'))
        if ((await x.text(window, '_NET_WM_NAME')) === title)
          await x.tellManager(window, '_NET_CLOSE_WINDOW', [0, 2])
    },
    drag: async ([start, ...way]) => {
      const mouse = await openInput(display)
      const moveTo = (point: readonly [number, number]) => {
        mouse.FakeInput(mouse.MotionNotify, 0, 0, x.root, ...point)
        return new Promise((resolve) => setTimeout(resolve, 10))
      }
      await moveTo(start!)
      mouse.FakeInput(mouse.ButtonPress, 1, 0, 0, 0, 0)
      for (const point of way) await moveTo(point)
      return () => {
        mouse.FakeInput(mouse.ButtonRelease, 1, 0, 0, 0, 0)
        mouse.close()
      }
    },
    press: async (combination) => {
      const { modifiers, keysym } = parseAccelerator(combination)!
      const held = modifierKeys.filter(([bit]) => modifiers & bit)
      const symbols = [...held.map(([, name]) => x11.keySyms[`XK_${name}`]!.code), keysym]
      const keys = await Promise.all(symbols.map(async (symbol) => (await x.keycodeOf(symbol))!))
      const keyboard = await openInput(display)
      for (const key of keys) keyboard.FakeInput(keyboard.KeyPress, key, 0, 0, 0, 0)
      for (const key of keys.toReversed()) keyboard.FakeInput(keyboard.KeyRelease, key, 0, 0, 0, 0)
      keyboard.close()
    },
    close: () => x.close(),
  }
}
