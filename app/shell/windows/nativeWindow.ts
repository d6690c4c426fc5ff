import { setTimeout as pause } from 'node:timers/promises'
import koffi from 'koffi'
import type { NativeWindow } from '../browser/browserPlacement.ts'
import type { Bounds, WindowOptions } from '../Shell.ts'
import { bind, bringForward, readPointer, type Handle } from './native.ts'

koffi.proto('bool __stdcall EachWindow(uintptr_t window, intptr_t data)')
const eachWindow = bind<(visit: (window: Handle) => boolean, data: number) => boolean>(
  'user32',
  'bool __stdcall EnumWindows(EachWindow *visit, intptr_t data)',
)
const readTitle = bind<(window: Handle, text: Buffer, room: number) => number>(
  'user32',
  'int __stdcall GetWindowTextW(uintptr_t window, _Out_ uint8_t *text, int room)',
)
const readStyle = bind<(window: Handle, which: number) => Handle>(
  'user32',
  'intptr_t __stdcall GetWindowLongPtrW(uintptr_t window, int which)',
)
const writeStyle = bind<(window: Handle, which: number, style: number) => Handle>(
  'user32',
  'intptr_t __stdcall SetWindowLongPtrW(uintptr_t window, int which, intptr_t style)',
)
const changeOrder = bind<(...values: Handle[]) => boolean>(
  'user32',
  'bool __stdcall SetWindowPos(uintptr_t window, intptr_t after, int x, int y, int width, int height, uint32_t flags)',
)
const showWindow = bind<(window: Handle, how: number) => boolean>(
  'user32',
  'bool __stdcall ShowWindow(uintptr_t window, int how)',
)
const front = bind<() => Handle>('user32', 'uintptr_t __stdcall GetForegroundWindow()')

const [STYLE, MORE_STYLE] = [-16, -20]
/** The thick frame and the minimise and maximise boxes. */
const SIZES = 0x70000
const [IN_TASKBAR, TOOL_WINDOW] = [0x40000, 0x80]
const [HIDE, SHOW, SHOW_WITHOUT_FOCUS] = [0, 5, 8]
const [ON_TOP, NOT_ON_TOP] = [-1, -2]
const KEEP_PLACE_AND_SIZE = 0x1 | 0x2 | 0x10

const own = new Set<Handle>()

/** The window in front, when it is one of ours. */
export function askingWindow(): Handle {
  const window = front()
  return own.has(window) ? window : 0
}

function windowWith(mark: string): Handle | null {
  let found: Handle | null = null
  const text = Buffer.alloc(1024)
  eachWindow((window) => {
    const length = readTitle(window, text, text.length / 2)
    if (text.toString('utf16le', 0, length * 2).includes(mark)) found = window
    return found === null
  }, 0)
  return found
}

const FIND_TRIES = 100
const FIND_PAUSE_MS = 20

/** The window whose title bears the mark; the browser opens it some moments after its page exists. */
export async function findWindow(mark: string): Promise<Handle | null> {
  for (let tries = 0; tries < FIND_TRIES; tries++) {
    const window = windowWith(mark)
    if (window) return window
    await pause(FIND_PAUSE_MS)
  }
  return null
}

/** What the browser cannot do with its own window. */
export function takeWindow(
  window: Handle,
  options: Pick<WindowOptions, 'resizable' | 'taskbar' | 'alwaysOnTop'>,
): NativeWindow {
  own.add(window)
  const change = (which: number, off: number, on: number) =>
    writeStyle(window, which, (Number(readStyle(window, which)) & ~off) | on)
  const setAlwaysOnTop = (onTop: boolean) =>
    void changeOrder(window, onTop ? ON_TOP : NOT_ON_TOP, 0, 0, 0, 0, KEEP_PLACE_AND_SIZE)
  if (!options.resizable) change(STYLE, SIZES, 0)
  if (!options.taskbar) {
    // The taskbar looks at a window when it appears.
    showWindow(window, HIDE)
    change(MORE_STYLE, IN_TASKBAR, TOOL_WINDOW)
    showWindow(window, SHOW_WITHOUT_FOCUS)
  }
  if (options.alwaysOnTop) setAlwaysOnTop(true)
  return {
    show: (focus) => {
      showWindow(window, focus ? SHOW : SHOW_WITHOUT_FOCUS)
      if (focus) bringForward(window)
    },
    hide: () => void showWindow(window, HIDE),
    setAlwaysOnTop,
    release: () => void own.delete(window),
  }
}

koffi.struct('Rect', { left: 'int32_t', top: 'int32_t', right: 'int32_t', bottom: 'int32_t' })
const screenInfo = koffi.struct('ScreenInfo', {
  size: 'uint32_t',
  whole: 'Rect',
  free: 'Rect',
  flags: 'uint32_t',
})
type Rect = { readonly left: number; readonly top: number; readonly right: number; readonly bottom: number }

const screenAt = bind<(at: object, otherwise: number) => Handle>(
  'user32',
  'uintptr_t __stdcall MonitorFromPoint(Point at, uint32_t otherwise)',
)
const describeScreen = bind<(screen: Handle, info: { size: number; free?: Rect }) => boolean>(
  'user32',
  'bool __stdcall GetMonitorInfoW(uintptr_t screen, _Inout_ ScreenInfo *info)',
)

const NEAREST = 2

export function findWorkArea(near: 'primary' | 'pointer'): Bounds | null {
  // The primary screen begins at zero.
  const at = near === 'pointer' ? readPointer() : { x: 0, y: 0 }
  const none = { left: 0, top: 0, right: 0, bottom: 0 }
  const info = { size: koffi.sizeof(screenInfo), whole: none, free: none, flags: 0 }
  if (!describeScreen(screenAt(at, NEAREST), info)) return null
  const { left, top, right, bottom } = info.free
  return { x: left, y: top, width: right - left, height: bottom - top }
}
