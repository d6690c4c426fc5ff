import type { CSSProperties, PointerEvent } from 'react'
import type { SessionType } from '@bridge/status.ts'
import { timerModes } from '@/timer/timerTypes.ts'

type RegionStyle = CSSProperties & { readonly WebkitAppRegion: 'drag' | 'no-drag' }

/** An area that moves its frameless window, and one inside it that is to be clicked. */
export const windowDragStyle: RegionStyle = { WebkitAppRegion: 'drag' }
export const windowNoDragStyle: RegionStyle = { WebkitAppRegion: 'no-drag' }

/** Where the shell leaves drag areas to the page, the page moves its window itself. */
export function dragWindow(event: PointerEvent<HTMLElement>): void {
  if (event.button !== 0 || (event.target as Element).closest('button, textarea')) return
  const area = event.currentTarget
  const grip = { x: event.clientX, y: event.clientY }
  const onMove = (move: globalThis.PointerEvent) =>
    window.moveTo(move.screenX - grip.x, move.screenY - grip.y)
  area.setPointerCapture(event.pointerId)
  area.addEventListener('pointermove', onMove)
  // A quick move is measured from where the window was a moment before; letting go sets that right.
  area.addEventListener('pointerup', onMove, { once: true })
  area.addEventListener('lostpointercapture', () => area.removeEventListener('pointermove', onMove), {
    once: true,
  })
}

export const miniSessionLabels: Readonly<Record<SessionType, string>> = {
  focus: timerModes.focus.label,
  shortBreak: timerModes.shortBreak.label,
  longBreak: timerModes.longBreak.label,
}
