import { useCallback, useEffect, useState } from 'react'
import { isRecord, readStoredJson, writeStored } from '@/platform/pageStorage.ts'

const storageKey = 'tasks_nudges_dismissed'
type Dismissed = { readonly day: string; readonly ids: readonly string[] }

function readDismissed(today: string): Dismissed {
  const stored = readStoredJson(storageKey)
  const ids = isRecord(stored) && stored.day === today && Array.isArray(stored.ids) ? stored.ids : []
  return { day: today, ids: ids.filter((id): id is string => typeof id === 'string') }
}

/** What the user waved away today; tomorrow the same suggestion may come again. */
export function useDismissedNudges(today: string): readonly [readonly string[], (id: string) => void] {
  const [dismissed, setDismissed] = useState(() => readDismissed(today))
  if (dismissed.day !== today) setDismissed({ day: today, ids: [] })

  useEffect(() => {
    writeStored(storageKey, JSON.stringify(dismissed))
  }, [dismissed])

  const dismiss = useCallback(
    (id: string) =>
      setDismissed((latest) => (latest.ids.includes(id) ? latest : { ...latest, ids: [...latest.ids, id] })),
    [],
  )
  return [dismissed.ids, dismiss]
}
