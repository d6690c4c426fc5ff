import { useState } from 'react'

/** The earlier object as long as every member is the same. */
export function useUnchanged<T extends object>(next: T): T {
  const [kept, setKept] = useState(next)
  const isSame = (Object.keys(next) as (keyof T)[]).every((key) => Object.is(next[key], kept[key]))
  if (isSame) return kept
  setKept(next)
  return next
}
