import koffi from 'koffi'

/** A window, an icon, a menu. Zero stands for none. */
export type Handle = number | bigint

/** A function of one of the system's libraries, by its declaration in C. */
export const bind = <Call extends (...values: never[]) => unknown>(library: string, declaration: string) =>
  koffi.load(`${library}.dll`).func(declaration) as unknown as Call

/** Wakes the thread that hears the window's messages. */
export const postMessage = bind<(window: Handle, message: number, w: number, l: number) => boolean>(
  'user32',
  'bool __stdcall PostMessageW(uintptr_t window, uint32_t message, uintptr_t w, intptr_t l)',
)

export const bringForward = bind<(window: Handle) => boolean>(
  'user32',
  'bool __stdcall SetForegroundWindow(uintptr_t window)',
)

koffi.struct('Point', { x: 'int32_t', y: 'int32_t' })
const getPointer = bind<(at: object) => boolean>('user32', 'bool __stdcall GetCursorPos(_Out_ Point *at)')

export function readPointer(): { readonly x: number; readonly y: number } {
  const at = { x: 0, y: 0 }
  getPointer(at)
  return at
}
