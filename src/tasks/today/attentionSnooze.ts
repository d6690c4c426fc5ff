import { addDays } from 'date-fns'
import { dayKey } from '@/dates/dates.ts'
import { isRecord } from '@/platform/pageStorage.ts'
import { metaValue, useMetaValue } from '@/store/metaValue.ts'

/** The day key on which a reminder speaks again, by reminder. */
type Snoozes = Readonly<Record<string, string>>

const isDay = (entry: [string, unknown]): entry is [string, string] => typeof entry[1] === 'string'

/** Reminders that the user has put off until another day. */
export const attentionSnoozes = metaValue<Snoozes>('attention_snooze', (stored) =>
  isRecord(stored) ? Object.fromEntries(Object.entries(stored).filter(isDay)) : {},
)

/** Until tomorrow. */
export const snooze = (key: string, now: Date = new Date()): Promise<void> =>
  attentionSnoozes.change((snoozes) => {
    const pending = Object.entries(snoozes).filter(([, until]) => until > dayKey(now))
    return { ...Object.fromEntries(pending), [key]: dayKey(addDays(now, 1)) }
  })

export const isSnoozed = (snoozes: Snoozes, key: string, now: Date = new Date()): boolean =>
  (snoozes[key] ?? '') > dayKey(now)

/** The reminder that some tasks need a new date. */
export function useNeedDateSnooze(): { readonly quiet: boolean; readonly snooze: () => void } {
  const snoozes = useMetaValue(attentionSnoozes)
  return {
    quiet: isSnoozed(snoozes, 'needdate'),
    // When it cannot be written the reminder comes back, which says enough.
    snooze: () => void snooze('needdate').catch(() => undefined),
  }
}
