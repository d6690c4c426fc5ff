import { useEffect, useEffectEvent, type RefObject } from 'react'

type Contains = (target: Node) => boolean

/** What is open, the first opened first. */
const opened: Contains[] = []

/**
 * While `active`, the next press outside all of these elements calls `close`; the press itself goes on to its target.
 * What was opened later, such as a picker in a menu, counts as inside.
 */
export function usePressOutside(
  active: boolean,
  inside: readonly (RefObject<Element | null> | null)[],
  close: () => void,
): void {
  const contains = useEffectEvent<Contains>((target) =>
    inside.some((element) => element?.current?.contains(target)),
  )
  const onPress = useEffectEvent(() => close())

  useEffect(() => {
    if (!active) return
    const own: Contains = (target) => contains(target)
    opened.push(own)
    const listener = ({ target }: Event) => {
      if (!opened.slice(opened.indexOf(own)).some((holds) => holds(target as Node))) onPress()
    }
    const kinds = ['mousedown', 'contextmenu']
    // The press that opened it may still be on its way.
    const timer = setTimeout(() => {
      for (const kind of kinds) document.addEventListener(kind, listener, true)
    })
    return () => {
      clearTimeout(timer)
      opened.splice(opened.indexOf(own), 1)
      for (const kind of kinds) document.removeEventListener(kind, listener, true)
    }
  }, [active])
}
