import { useLayoutEffect, useRef, type RefObject } from 'react'

/** The value of the last draw, for handlers that keep their identity while it changes. */
export function useLatest<T>(value: T): Readonly<RefObject<T>> {
  const latest = useRef(value)
  useLayoutEffect(() => {
    latest.current = value
  })
  return latest
}
