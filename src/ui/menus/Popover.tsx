import { useEffect, useLayoutEffect, useRef, type HTMLAttributes, type SyntheticEvent } from 'react'
import { createPortal } from 'react-dom'
import { FieldContext } from '../controls/fieldContext.ts'
import { keepTabInside, tryFocus } from '../dialogs/focusable.ts'
import { useEscape } from '../dialogs/useEscape.ts'
import { classes } from '../page/classes.ts'
import { useLatest } from '../page/useLatest.ts'
import { useMediaQuery } from '../page/useMediaQuery.ts'
import type { PlaceRule } from './placement.ts'
import styles from './Popover.module.css'
import { isElementAnchor, useAnchoredPlace, type PopoverAnchor } from './useAnchoredPlace.ts'
import { usePressOutside } from './usePressOutside.ts'

export type PopoverProps = Omit<HTMLAttributes<HTMLDivElement>, 'style'> & {
  /** A press on an element given here is not outside: a trigger closes what it has opened by itself. */
  readonly anchor: PopoverAnchor
  readonly rule: PlaceRule
  /** Escape, a press elsewhere, an anchor out of view. */
  readonly onClose: () => void
  /** What gets the focus; without it the box does. */
  readonly firstFocus?: (box: HTMLElement) => HTMLElement | null | undefined
  /** In a narrow window it lies along the lower edge. */
  readonly sheet?: boolean
}

const noField = {}

/** Opening can scroll by itself, when focus moves into view. */
const scrollGrace = 300

/** React hands events on to the card or dialog around the trigger, which must not take them for its own. */
const keepInside = (event: SyntheticEvent) => event.stopPropagation()

/** A menu stands for a moment only: it goes when the page moves under it. */
function useCloseOnMove(active: boolean, close: () => void): void {
  const latest = useLatest(close)
  useEffect(() => {
    if (!active) return
    const openedAt = Date.now()
    const onMove = ({ type, target }: Event) => {
      const inMenu = target instanceof Element && target.closest('[role="menu"]')
      if (type !== 'scroll' || (!inMenu && Date.now() - openedAt > scrollGrace)) latest.current()
    }
    const kinds = ['scroll', 'resize', 'blur']
    for (const kind of kinds) window.addEventListener(kind, onMove, kind === 'scroll')
    return () => {
      for (const kind of kinds) window.removeEventListener(kind, onMove, kind === 'scroll')
    }
  }, [active, latest])
}

/**
 * A box above the page beside what it belongs to. It exists while it is drawn; closing it gives the focus back to where
 * it was, unless the user has moved on.
 */
export function Popover({
  anchor,
  rule,
  onClose,
  firstFocus,
  sheet = false,
  className,
  onKeyDown,
  children,
  ...rest
}: PopoverProps) {
  const box = useRef<HTMLDivElement>(null)
  const isSheet = useMediaQuery('(max-width: 639px)') && sheet
  const isMenu = rest.role === 'menu'
  const place = useAnchoredPlace(box, anchor, rule, onClose)
  const latest = useLatest({ anchor, firstFocus })

  useEscape(true, onClose)
  usePressOutside(true, [box, isElementAnchor(anchor) ? anchor : null], onClose)
  useCloseOnMove(isMenu, onClose)

  const isPlaced = place !== null
  useLayoutEffect(() => {
    const element = box.current
    if (!isPlaced || !element) return
    const before = document.activeElement as HTMLElement | null
    const first = latest.current.firstFocus?.(element) ?? element
    tryFocus(first, { preventScroll: true })
    return () => {
      const focused = document.activeElement
      if (focused !== document.body && !element.contains(focused)) return
      // eslint-disable-next-line react-hooks/exhaustive-deps -- the trigger as it stands when the box goes
      const trigger = isElementAnchor(latest.current.anchor) ? latest.current.anchor.current : before
      tryFocus(trigger, { preventScroll: true })
    }
  }, [isPlaced, latest])

  return createPortal(
    <div
      className={classes(styles.layer, (isSheet || place?.side === 'center') && styles.backdrop)}
      onClick={keepInside}
      onDoubleClick={keepInside}
      onMouseDown={keepInside}
      onPointerDown={keepInside}
    >
      <div
        {...rest}
        ref={box}
        data-keep-clear
        tabIndex={-1}
        className={classes(styles.box, isSheet && styles.sheet, className)}
        style={
          isSheet
            ? undefined
            : place
              ? { left: place.left, top: place.top, transformOrigin: place.origin }
              : { left: 0, top: 0, visibility: 'hidden' }
        }
        onKeyDown={(event) => {
          onKeyDown?.(event)
          if (!isMenu) keepTabInside(event, event.currentTarget)
          // The page's own single keys would change what lies under the box.
          if (!event.ctrlKey && !event.metaKey && !event.altKey) event.stopPropagation()
        }}
      >
        {/* The field around the trigger names the trigger, not what stands in here. */}
        <FieldContext value={noField}>{children}</FieldContext>
      </div>
    </div>,
    document.body,
  )
}
