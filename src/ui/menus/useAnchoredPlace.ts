import { useLayoutEffect, useState, type RefObject } from 'react'
import { useLatest } from '../page/useLatest.ts'
import { placeBeside, pointAt, windowRoom, type Place, type PlaceRule, type Rect } from './placement.ts'

/** An element is followed. A rectangle says where the pressed element stood; null is the upper middle of the window. */
export type PopoverAnchor = RefObject<HTMLElement | null> | Rect | null

export const isElementAnchor = (anchor: PopoverAnchor): anchor is RefObject<HTMLElement | null> =>
  anchor !== null && 'current' in anchor

/** The pressed element has the focus; one that only lies elsewhere is not the anchor. */
function elementOf(anchor: PopoverAnchor): Element | null {
  if (isElementAnchor(anchor)) return anchor.current
  const focused = document.activeElement
  const box = focused?.getBoundingClientRect()
  return anchor && box?.left === anchor.left && box.top === anchor.top ? focused : null
}

const isOutOfView = (element: Element, scroller: Element): boolean => {
  const { top, bottom } = element.getBoundingClientRect()
  const view = scroller.getBoundingClientRect()
  return bottom < view.top || top > view.bottom
}

/**
 * Where the box stands: beside its anchor, through scrolling, resizing and its own growth. Null until it has been
 * measured. Calls `onLost` when the anchor is scrolled out of view.
 */
export function useAnchoredPlace(
  box: RefObject<HTMLElement | null>,
  anchor: PopoverAnchor,
  rule: PlaceRule,
  onLost: () => void,
): Place | null {
  const [place, setPlace] = useState<Place | null>(null)
  const latest = useLatest({ rule, onLost })

  useLayoutEffect(() => {
    const floating = box.current!
    const element = elementOf(anchor)
    let rect = isElementAnchor(anchor) ? null : anchor

    const update = () => {
      if (element?.isConnected) rect = element.getBoundingClientRect()
      const room = windowRoom()
      const size = { width: floating.offsetWidth, height: floating.offsetHeight }
      const around = element?.closest('[role="dialog"]')?.getBoundingClientRect()
      setPlace(
        placeBeside(
          rect ?? pointAt(room.width / 2, room.height / 3),
          size,
          room,
          latest.current.rule,
          around,
        ),
      )
    }
    const onScroll = ({ target }: Event) => {
      const scroller = target instanceof Document ? target.documentElement : target
      if (!element || !(scroller instanceof Element) || !scroller.contains(element)) return
      if (isOutOfView(element, scroller)) latest.current.onLost()
      else update()
    }

    update()
    const growth = new ResizeObserver(update)
    growth.observe(floating)
    window.addEventListener('scroll', onScroll, true)
    window.addEventListener('resize', update)
    return () => {
      growth.disconnect()
      window.removeEventListener('scroll', onScroll, true)
      window.removeEventListener('resize', update)
    }
  }, [box, anchor, latest])

  return place
}
