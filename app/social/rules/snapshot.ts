import type { Snapshot } from '@bridge/grove.ts'
import { cutText } from '@bridge/groveRules.ts'

type Cleaner = (value: unknown) => unknown

const ID_LENGTH = 40

const textList =
  (most: number): Cleaner =>
  (value) =>
    Array.isArray(value)
      ? value
          .map((entry) => (typeof entry === 'string' ? cutText(entry, ID_LENGTH) : ''))
          .filter((entry) => entry !== '')
          .slice(0, most)
      : null

const wholeNumber =
  (most: number): Cleaner =>
  (value) => {
    const number = typeof value === 'object' && value !== null ? Number.NaN : Math.round(Number(value))
    return Number.isFinite(number) ? Math.min(Math.max(number, 0), most) : null
  }

/** Everything that friends may ever see of somebody's work, in this order. */
export const SNAPSHOT_FIELDS: Readonly<Record<string, Cleaner>> = {
  showUpWeek: (value) => (Array.isArray(value) && value.length === 7 ? value.map(Boolean) : null),
  shelf: textList(5),
  focusWeekMinutes: wholeNumber(10_080),
  level: wholeNumber(999),
  identity: textList(3),
  habitsWeek: wholeNumber(1000),
  since: (value) => (typeof value === 'string' && /^\d{4}-\d{2}$/.test(value) ? value : null),
}

/** For what leaves this PC and for what friends send: equal data gives the same JSON text. */
export function sanitizeSnapshot(data: unknown): Snapshot {
  if (typeof data !== 'object' || data === null || Array.isArray(data)) return {}
  const given = data as Readonly<Record<string, unknown>>
  return Object.fromEntries(
    Object.entries(SNAPSHOT_FIELDS)
      .filter(([key]) => Object.hasOwn(given, key))
      .map(([key, clean]) => [key, clean(given[key])] as const)
      .filter(([, value]) => value !== null),
  )
}
