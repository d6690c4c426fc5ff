import { useEffect, useLayoutEffect, useRef, useState, type CSSProperties, type KeyboardEvent } from 'react'
import { focusableIn, keepTabInside } from '@/ui/dialogs/focusable.ts'
import { windowRoom, type Rect, type Size } from '@/ui/menus/placement.ts'
import { toastArea } from '@/ui/toasts/toasts.tsx'
import { useEscape } from '@/ui/dialogs/useEscape.ts'
import { useLatest } from '@/ui/page/useLatest.ts'

type Place = { readonly left: number; readonly top: number }

type AnchoredCard = {
  /** Where the pressed element stood, in window coordinates. */
  readonly rect: Rect | null
  readonly placeAt: (anchor: Rect | null, box: Size, room: Size) => Place
  /** Anything that changes together with the size of the card. */
  readonly content: number
  readonly focusFirst?: boolean
  readonly onClose: () => void
}

/** The pressed element has the focus; one that only lies elsewhere is not the anchor. */
function elementAt(rect: Rect | null): Element | null {
  const focused = document.activeElement
  const box = focused?.getBoundingClientRect()
  return rect && box?.left === rect.left && box.top === rect.top ? focused : null
}

/** A card beside an item: it scrolls along, keeps Tab inside, and closes on Escape or a press elsewhere. */
export function useAnchoredCard({ rect, placeAt, content, focusFirst = false, onClose }: AnchoredCard) {
  const ref = useRef<HTMLDivElement>(null)
  const [place, setPlace] = useState<Place | null>(null)
  const latest = useLatest({ placeAt, onClose })
  useEscape(true, onClose)

  useLayoutEffect(() => {
    const card = ref.current!
    const anchor = elementAt(rect)
    const update = () => {
      const now = anchor?.isConnected ? anchor.getBoundingClientRect() : rect
      const size = { width: card.offsetWidth, height: card.offsetHeight }
      const room = windowRoom()
      const free = latest.current.placeAt(now, size, room)
      const toasts = toastArea()
      const meet =
        toasts && toasts.height > 0 && free.left < toasts.right && free.left + size.width > toasts.left
      setPlace(meet ? latest.current.placeAt(now, size, { ...room, height: toasts.top }) : free)
    }
    const onScroll = ({ target }: Event) => {
      if (!anchor || !(target instanceof Element) || !target.contains(anchor)) return
      const { top, bottom } = anchor.getBoundingClientRect()
      const view = target.getBoundingClientRect()
      if (bottom < view.top || top > view.bottom) latest.current.onClose()
      else update()
    }
    update()
    window.addEventListener('scroll', onScroll, true)
    window.addEventListener('resize', update)
    return () => {
      window.removeEventListener('scroll', onScroll, true)
      window.removeEventListener('resize', update)
    }
  }, [rect, content, latest])

  // Gives the focus back before a dialog that an action opens notes where it came from.
  const isPlaced = place !== null
  useLayoutEffect(() => {
    if (!isPlaced) return
    const before = document.activeElement as HTMLElement | null
    const card = ref.current!
    const first = focusFirst ? focusableIn(card)[0] : undefined
    ;(first ?? card).focus({ preventScroll: true })
    return () => {
      if (before?.isConnected) before.focus({ preventScroll: true })
    }
  }, [isPlaced, focusFirst])

  useEffect(() => {
    const onPress = (event: MouseEvent) => {
      if (!ref.current?.contains(event.target as Node)) latest.current.onClose()
    }
    // The press that opened the card is still on its way.
    const timer = setTimeout(() => document.addEventListener('mousedown', onPress, true))
    return () => {
      clearTimeout(timer)
      document.removeEventListener('mousedown', onPress, true)
    }
  }, [latest])

  return {
    ref,
    role: 'dialog',
    tabIndex: -1,
    style: (place ?? { left: 0, top: 0, visibility: 'hidden' }) satisfies CSSProperties,
    onKeyDown: (event: KeyboardEvent) => keepTabInside(event, ref.current!),
  } as const
}
