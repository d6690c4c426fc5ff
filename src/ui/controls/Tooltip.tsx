/*
 * Shows a hint beside a control after a short wait. The trigger handlers start a timer; when it
 * fires, the control's rectangle goes into state, and that rectangle being set is what draws the
 * bubble. The bubble measures itself and then takes its place. Leaving, pressing, scrolling or
 * typing clears both timer and rectangle.
 */
import {
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
  type FocusEventHandler,
  type PointerEventHandler,
  type ReactNode,
} from 'react'
import { createPortal } from 'react-dom'
import { Kbd } from './Kbd.tsx'
import { hintRule, placeBeside, windowRoom, type Rect, type Side } from '../menus/placement.ts'
import styles from './Tooltip.module.css'

export type TooltipSide = Side

/** Long enough that a pointer passing over a toolbar raises nothing. */
const showDelay = 450

type TooltipOptions = {
  readonly keys?: readonly string[] | undefined
  readonly side?: TooltipSide | undefined
  readonly enabled?: boolean | undefined
}

type TriggerHandlers = {
  readonly onPointerEnter?: PointerEventHandler<HTMLElement> | undefined
  readonly onPointerLeave?: PointerEventHandler<HTMLElement> | undefined
  readonly onPointerDown?: PointerEventHandler<HTMLElement> | undefined
  readonly onFocus?: FocusEventHandler<HTMLElement> | undefined
  readonly onBlur?: FocusEventHandler<HTMLElement> | undefined
}

/**
 * Drawn into the body so that no ancestor of the control clips it.
 */
function Bubble({ rect, label, keys, side = 'bottom' }: TooltipOptions & { rect: Rect; label: ReactNode }) {
  const box = useRef<HTMLDivElement>(null)
  const [place, setPlace] = useState<{ left: number; top: number } | null>(null)

  // The size is known only once the bubble is in the page, so it is first drawn hidden in the
  // corner. A layout effect runs before the browser paints, so the move is never seen.
  useLayoutEffect(() => {
    if (!box.current) return
    const size = { width: box.current.offsetWidth, height: box.current.offsetHeight }
    const { left, top } = placeBeside(rect, size, windowRoom(), hintRule(side))
    setPlace({ left, top })
  }, [rect, side, label])

  return createPortal(
    <div
      ref={box}
      role="tooltip"
      className={`inline name ${styles.bubble}`}
      style={place ?? { left: 0, top: 0, visibility: 'hidden' }}
    >
      {label}
      {keys && <Kbd keys={keys} className={styles.keys} />}
    </div>,
    document.body,
  )
}

/** For a control that draws its own element: spread `merge(props)` on it and render `element` beside it. */
export function useTooltip(label: ReactNode, { keys, side, enabled = true }: TooltipOptions = {}) {
  // Window coordinates taken at the moment of showing; null means no hint.
  const [rect, setRect] = useState<Rect | null>(null)
  const timer = useRef<number>(undefined)

  // Clears the timer as well, or a hint still waiting would appear after the pointer has gone.
  const hide = useCallback(() => {
    window.clearTimeout(timer.current)
    setRect(null)
  }, [])

  // A timer outliving the component would set state on something no longer there.
  useEffect(() => () => window.clearTimeout(timer.current), [])

  // Listens just while a hint is up. Scroll events do not bubble, so capture is needed to hear
  // those of inner containers, which would leave the bubble behind.
  useEffect(() => {
    if (!rect) return
    window.addEventListener('scroll', hide, true)
    window.addEventListener('keydown', hide, true)
    window.addEventListener('blur', hide)
    return () => {
      window.removeEventListener('scroll', hide, true)
      window.removeEventListener('keydown', hide, true)
      window.removeEventListener('blur', hide)
    }
  }, [rect, hide])

  // Replaces a wait already running, so hover and focus together raise one hint.
  const showFor = (element: HTMLElement, delay: number) => {
    if (!enabled || !label) return
    window.clearTimeout(timer.current)
    timer.current = window.setTimeout(() => {
      // The control may have left the page during the wait, and its rectangle would then be all
      // zeros.
      if (element.isConnected) setRect(element.getBoundingClientRect())
    }, delay)
  }

  // The caller's own handler runs first in each case, so spreading the result loses none of those
  // passed in.
  const merge = (own: TriggerHandlers): TriggerHandlers => ({
    onPointerEnter: (event) => {
      own.onPointerEnter?.(event)
      // A touch has no hovering, and its hint would cover what is being pressed.
      if (event.pointerType !== 'touch') showFor(event.currentTarget, showDelay)
    },
    onPointerLeave: (event) => {
      own.onPointerLeave?.(event)
      hide()
    },
    onPointerDown: (event) => {
      own.onPointerDown?.(event)
      hide()
    },
    onFocus: (event) => {
      own.onFocus?.(event)
      // Focus that comes from a mouse press on a button usually does not match, so the press does
      // not bring back the hint it has just hidden.
      if (event.currentTarget.matches(':focus-visible')) showFor(event.currentTarget, showDelay)
    },
    onBlur: (event) => {
      own.onBlur?.(event)
      hide()
    },
  })

  return {
    merge,
    element: rect && enabled ? <Bubble rect={rect} label={label} keys={keys} side={side} /> : null,
  }
}

/** A short hint beside whatever it wraps. What it wraps still needs an accessible name of its own. */
export function Tooltip({
  label,
  children,
  ...options
}: TooltipOptions & { readonly label: ReactNode; readonly children: ReactNode }) {
  const tip = useTooltip(label, options)
  return (
    <span className={styles.wrap} {...tip.merge({})}>
      {children}
      {tip.element}
    </span>
  )
}
