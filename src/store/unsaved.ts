import { useEffect, useState } from 'react'
import { isRecord } from '@/platform/pageStorage.ts'
import { storedValue } from './storedValue.ts'

/** By the place in which it was typed. It stays on this PC and goes with the user's data. */
const unsaved = storedValue<Readonly<Record<string, unknown>> | null>({
  key: 'unsaved_words',
  fallback: null,
  parse: (stored) => (isRecord(stored) ? stored : undefined),
})

/**
 * What somebody has typed and neither saved nor given up: it outlives a look at another page and a restart. Undefined
 * where there is nothing, and to be set so once it is saved. It is also held here, so that a full storage takes no letter.
 */
export function useUnsaved<T>(
  place: string,
  parse: (kept: unknown) => T | undefined,
): readonly [T | undefined, (next: T | undefined) => void] {
  const kept = () => parse(unsaved.get()?.[place])
  const [value, setValue] = useState(kept)
  useEffect(
    () =>
      unsaved.subscribe((fromElsewhere) => {
        if (fromElsewhere && unsaved.get()?.[place] === undefined) setValue(undefined)
      }),
    [place],
  )
  const change = (next: T | undefined) => {
    setValue(next)
    unsaved.set((all) => {
      const { [place]: _before, ...others } = all ?? {}
      if (next !== undefined) return { ...others, [place]: next }
      return Object.keys(others).length > 0 ? others : null
    })
  }
  return [value, change]
}

/** The same for the text of one field. */
export function useUnsavedText(place: string): readonly [string, (text: string) => void] {
  const [text, setText] = useUnsaved(place, (kept) => (typeof kept === 'string' ? kept : undefined))
  return [text ?? '', (next) => setText(next || undefined)]
}
