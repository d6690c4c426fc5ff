import { useEffect, type RefObject } from 'react'

/**
 * Tells when the pointer comes over a box that lets presses through, and when it leaves. Whoever presses what lies below
 * is not reading the box: it then counts as left until the pointer has really gone.
 */
export function usePointerOver(
  box: RefObject<HTMLElement | null>,
  onChange: (isOver: boolean) => void,
): void {
  useEffect(() => {
    let isOver = false
    let isPressedThrough = false
    const follow = ({ type, target, relatedTarget, clientX, clientY }: PointerEvent) => {
      if (!box.current) return
      const { left, top, right, bottom } = box.current.getBoundingClientRect()
      const hasLeftWindow = type === 'pointerout' && relatedTarget === null
      const isInside =
        !hasLeftWindow && clientX >= left && clientX <= right && clientY >= top && clientY <= bottom
      const isThrough = type === 'pointerdown' && !box.current.contains(target as Node)
      isPressedThrough = isInside && (isPressedThrough || isThrough)
      const isNowOver = isInside && !isPressedThrough
      if (isNowOver !== isOver) onChange(isNowOver)
      isOver = isNowOver
    }
    const signs = ['pointermove', 'pointerdown', 'pointerout'] as const
    for (const sign of signs) window.addEventListener(sign, follow, true)
    return () => {
      for (const sign of signs) window.removeEventListener(sign, follow, true)
    }
  }, [box, onChange])
}
