import { useCallback, useEffect, useRef, useState, type PointerEvent } from 'react'
import type { SidebarSettings } from '@/settings/defaultSettings.ts'

/** ms. Long enough that a pointer on its way to somewhere else opens nothing. */
export const sidebarOpenDelay = 150
export const railCloseDelay = 250
export const autoHideDelay = 300

type Situation = {
  readonly mode: SidebarSettings['mode']
  readonly pinned: boolean
  readonly narrow: boolean
}

const byTouch = (event: PointerEvent): boolean => event.pointerType === 'touch'

/** Opens the rail under a resting pointer and fetches the hidden sidebar from the window's edge. */
export function useSidebarReveal({ mode, pinned, narrow }: Situation) {
  const [open, setOpen] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const situation = `${mode} ${pinned} ${narrow}`
  const [seen, setSeen] = useState(situation)
  if (seen !== situation) {
    setSeen(situation)
    setOpen(false)
  }
  useEffect(() => () => clearTimeout(timer.current), [situation])

  const after = useCallback((delay: number, next: boolean) => {
    clearTimeout(timer.current)
    timer.current = setTimeout(() => setOpen(next), delay)
  }, [])
  const close = useCallback(() => {
    clearTimeout(timer.current)
    setOpen(false)
  }, [])

  const follows = !narrow && !pinned && mode !== 'expanded'
  const closeDelay = mode === 'rail' ? railCloseDelay : autoHideDelay
  return {
    hovered: open && mode === 'rail',
    revealed: open && mode === 'auto',
    close,
    sidebarHandlers: {
      onPointerEnter(event: PointerEvent) {
        if (!follows || byTouch(event)) return
        clearTimeout(timer.current)
        if (mode === 'rail' && !open) after(sidebarOpenDelay, true)
      },
      onPointerLeave(event: PointerEvent) {
        if (follows && !byTouch(event)) after(closeDelay, false)
      },
    },
    edgeHandlers: {
      onPointerEnter: () => after(sidebarOpenDelay, true),
      onPointerLeave: () => after(autoHideDelay, false),
    },
  }
}
