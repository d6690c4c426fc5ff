import { addDays } from 'date-fns'
import { useSyncExternalStore } from 'react'
import { dayKey } from '@/dates/dates.ts'
import { isRecord } from '@/platform/pageStorage.ts'
import { onSyncApplied } from '@/platform/syncApi.ts'
import { appMetaStore } from '@/store/appMetaService.ts'

/** The day key on which a reminder speaks again, by reminder. */
type Snoozes = Readonly<Record<string, string>>

const rowKey = 'attention_snooze'
const needDateKey = 'needdate'

async function read(): Promise<Snoozes> {
  const stored = await appMetaStore.get(rowKey)
  if (!isRecord(stored)) return {}
  return Object.fromEntries(
    Object.entries(stored).filter((entry): entry is [string, string] => typeof entry[1] === 'string'),
  )
}

/** Reminders that the user has put off until another day; other PCs follow through the cloud. */
export function createAttentionSnoozeStore(now: () => Date = () => new Date()) {
  let snoozes: Snoozes = {}
  let loading: Promise<void> | null = null
  const listeners = new Set<() => void>()

  function publish(next: Snoozes): void {
    snoozes = next
    for (const listener of listeners) listener()
  }

  const refresh = () => read().then(publish, () => undefined)

  function load(): Promise<void> {
    if (loading) return loading
    loading = refresh()
    onSyncApplied((tables) => {
      if (tables.includes('app_meta') || tables.includes('*')) void refresh()
    })
    return loading
  }

  return {
    getSnapshot: () => snoozes,
    subscribe(listener: () => void) {
      listeners.add(listener)
      void load()
      return () => void listeners.delete(listener)
    },
    /** Until tomorrow. */
    async snooze(key: string): Promise<void> {
      await load()
      const today = dayKey(now())
      const pending = Object.entries(snoozes).filter(([, until]) => until > today)
      publish({ ...Object.fromEntries(pending), [key]: dayKey(addDays(now(), 1)) })
      await appMetaStore.set(rowKey, snoozes)
    },
  }
}

export const attentionSnoozeStore = createAttentionSnoozeStore()

export const isSnoozed = (snoozes: Snoozes, key: string, now: Date = new Date()): boolean =>
  (snoozes[key] ?? '') > dayKey(now)

/** The reminder that some tasks need a new date. */
export function useNeedDateSnooze(): { readonly quiet: boolean; readonly snooze: () => void } {
  const snoozes = useSyncExternalStore(attentionSnoozeStore.subscribe, attentionSnoozeStore.getSnapshot)
  return {
    quiet: isSnoozed(snoozes, needDateKey),
    // A write that fails leaves the reminder quiet until the next start, which is all that was asked.
    snooze: () => void attentionSnoozeStore.snooze(needDateKey).catch(() => undefined),
  }
}
