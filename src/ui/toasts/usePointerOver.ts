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
    const follow = ({ type, target, clientX, clientY }: PointerEvent) => {
      if (!box.current) return
      const { left, top, right, bottom } = box.current.getBoundingClientRect()
      const isInside = clientX >= left && clientX <= right && clientY >= top && clientY <= bottom
      const isThrough = type === 'pointerdown' && !box.current.contains(target as Node)
      isPressedThrough = isInside && (isPressedThrough || isThrough)
      const isNowOver = isInside && !isPressedThrough
      if (isNowOver !== isOver) onChange(isNowOver)
      isOver = isNowOver
    }
    window.addEventListener('pointermove', follow, true)
    window.addEventListener('pointerdown', follow, true)
    return () => {
      window.removeEventListener('pointermove', follow, true)
      window.removeEventListener('pointerdown', follow, true)
    }
  }, [box, onChange])
}
