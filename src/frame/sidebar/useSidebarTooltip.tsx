import { useCallback, useEffect, useMemo, useRef, useState, type FocusEvent, type PointerEvent } from 'react'
import { createPortal } from 'react-dom'
import { Kbd } from '@/ui/controls/Kbd.tsx'
import styles from './SidebarTooltip.module.css'

export const tooltipDelay = 350

export type TooltipText = {
  readonly label: string
  readonly reason?: string | undefined
  readonly shortcut?: number | undefined
}
type Shown = TooltipText & { readonly top: number; readonly left: string }

export type TooltipHandlers = {
  readonly onPointerEnter: (event: PointerEvent<HTMLElement>) => void
  readonly onPointerLeave: () => void
  readonly onFocus: (event: FocusEvent<HTMLElement>) => void
  readonly onBlur: () => void
}

/** One tooltip for all items, beside the sidebar. While the labels are in view it has only reasons to tell. */
export function useSidebarTooltip(expanded: boolean, pathname: string) {
  const [shown, setShown] = useState<Shown | null>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)

  const hide = useCallback(() => {
    clearTimeout(timer.current)
    setShown(null)
  }, [])
  useEffect(() => () => clearTimeout(timer.current), [])

  // A pending one stays: the rail opens under the pointer before its time has come.
  const [seen, setSeen] = useState(`${expanded} ${pathname}`)
  if (seen !== `${expanded} ${pathname}`) {
    setSeen(`${expanded} ${pathname}`)
    setShown(null)
  }

  const handlersFor = useMemo(() => {
    const show = (element: HTMLElement, text: TooltipText) => {
      const sidebar = element.closest<HTMLElement>('[data-tour="sidebar"]')
      if (!sidebar || !element.isConnected) return
      const { top, height } = element.getBoundingClientRect()
      // The width that it has when it has opened: it may still be on its way.
      const width = getComputedStyle(sidebar).getPropertyValue(
        sidebar.dataset.expanded === undefined ? '--rail' : '--wide',
      )
      setShown({ ...text, top: top + height / 2, left: `calc(${width} + 8px)` })
    }
    return (text: TooltipText): TooltipHandlers => ({
      onPointerEnter({ currentTarget, pointerType }) {
        clearTimeout(timer.current)
        if (pointerType !== 'touch') timer.current = setTimeout(() => show(currentTarget, text), tooltipDelay)
      },
      onPointerLeave: hide,
      onFocus({ currentTarget }) {
        if (currentTarget.matches(':focus-visible')) show(currentTarget, text)
      },
      onBlur: hide,
    })
  }, [hide])

  const isWorthIt = shown !== null && (!expanded || Boolean(shown.reason))
  const element = isWorthIt
    ? createPortal(
        <div role="tooltip" className={`row ${styles.tooltip}`} style={{ top: shown.top, left: shown.left }}>
          <span dir="ltr">
            {!expanded && <strong className="name">{shown.label}</strong>}
            {shown.reason}
          </span>
          {shown.shortcut && <Kbd keys={[`Ctrl+${shown.shortcut}`]} />}
        </div>,
        document.body,
      )
    : null
  return { handlersFor, hide, element }
}
