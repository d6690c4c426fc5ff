import { dayKey } from '@/dates/dates.ts'
import { textList } from '@/store/parsers.ts'
import { storedValue } from '@/store/storedValue.ts'

const most = 500

/** The leaves that this PC has sent, oldest first: one about the same thing goes to the same person once. */
const sentLeaves = storedValue<readonly string[]>({ key: 'grove-leaves-sent', fallback: [], parse: textList })

const keyOf = (userId: string, kind: string, targetId: string): string => [userId, kind, targetId].join('|')

export const leafSent = (userId: string, kind: string, targetId: string): boolean =>
  sentLeaves.get().includes(keyOf(userId, kind, targetId))

export function rememberLeaf(userId: string, kind: string, targetId: string): void {
  const key = keyOf(userId, kind, targetId)
  sentLeaves.set((keys) => (keys.includes(key) ? keys : [...keys, key].slice(-most)))
}

/** What a leaf to a person is about when it is about nothing else: their day, so it can go once a day. */
export const leafTargetToday = (date: Date = new Date()): string => `day-${dayKey(date)}`
