/*
 * Keeps the ids of dismissed suggestions in stored state, together with the day they belong to.
 * Nothing clears the old ids at midnight: they are ignored once the day differs, and the next
 * dismissal overwrites them.
 */
import { useCallback, useMemo } from 'react'
import { isRecord } from '@/platform/pageStorage.ts'
import { textList } from '@/store/parsers.ts'
import { storedValue, useStored } from '@/store/storedValue.ts'

type Dismissed = { readonly day: string; readonly ids: readonly string[] }

const dismissedNudges = storedValue<Dismissed>({
  key: 'tasks_nudges_dismissed',
  fallback: { day: '', ids: [] },
  // A missing day becomes the text "undefined", which matches no real day.
  parse: (stored) =>
    isRecord(stored) ? { day: String(stored.day), ids: textList(stored.ids) ?? [] } : undefined,
})

/** What the user waved away today; tomorrow the same suggestion may come again. */
export function useDismissedNudges(today: string): readonly [readonly string[], (id: string) => void] {
  const [dismissed, setDismissed] = useStored(dismissedNudges)
  const ids = useMemo(() => (dismissed.day === today ? dismissed.ids : []), [dismissed, today])
  // Builds on the filtered ids, so yesterday's are dropped here; the Set keeps a repeated id
  // single.
  const dismiss = useCallback(
    (id: string) => void setDismissed({ day: today, ids: [...new Set([...ids, id])] }),
    [ids, today, setDismissed],
  )
  return [ids, dismiss]
}
