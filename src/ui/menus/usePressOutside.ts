import { useEffect, useEffectEvent, type RefObject } from 'react'

/** While `active`, the next press outside all of these elements calls `close`; the press itself goes on to its target. */
export function usePressOutside(
  active: boolean,
  inside: readonly (RefObject<Element | null> | null)[],
  close: () => void,
): void {
  const onPress = useEffectEvent(({ target }: Event) => {
    if (!inside.some((element) => element?.current?.contains(target as Node))) close()
  })

  useEffect(() => {
    if (!active) return
    const listener = (event: Event) => onPress(event)
    const kinds = ['mousedown', 'contextmenu']
    // The press that opened it may still be on its way.
    const timer = setTimeout(() => {
      for (const kind of kinds) document.addEventListener(kind, listener, true)
    })
    return () => {
      clearTimeout(timer)
      for (const kind of kinds) document.removeEventListener(kind, listener, true)
    }
  }, [active])
}
