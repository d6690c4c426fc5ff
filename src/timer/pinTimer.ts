import { desktopFloats, toggleMiniMode } from '@/platform/index.ts'

type FloatingWindows = {
  requestWindow(options: typeof shape): Promise<Window>
}
const shape = { width: 260, height: 330, preferInitialWindowPlacement: true }

/** An empty window that the browser itself keeps on top, dressed like this page. */
async function openOnTop(): Promise<Window | null> {
  const { documentPictureInPicture: floating } = window as { documentPictureInPicture?: FloatingWindows }
  if (!floating || (await desktopFloats())) return null
  const opened = await floating.requestWindow(shape)
  const { documentElement: page, head } = opened.document
  for (const { name, value } of document.documentElement.attributes) page.setAttribute(name, value)
  for (const style of document.querySelectorAll('style, link[rel="stylesheet"]'))
    head.append(style.cloneNode(true))
  opened.document.title = 'Pellmora Timer'
  return opened
}

let show: ((opened: Window) => void) | null = null

/** For whoever draws the timer into the window. */
export function hearPinned(listener: (opened: Window) => void): () => void {
  show = listener
  return () => {
    show = null
  }
}

/** Pins the mini timer on top of other windows. Must follow a press: the browser opens no window by itself. */
export async function pinMiniTimer(): Promise<void> {
  const onTop = await openOnTop().catch(() => null)
  if (onTop) show?.(onTop)
  await toggleMiniMode(true, onTop !== null)
}
