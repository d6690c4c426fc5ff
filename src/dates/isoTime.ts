import { parseISO } from 'date-fns'

/** A stored time. A bare day such as "2026-03-01" is that day's local midnight; what is no date reads as null. */
export function readIsoTime(value: Date | string | null | undefined): Date | null {
  if (!value) return null
  const date = typeof value === 'string' ? parseISO(value) : value
  return Number.isNaN(date.getTime()) ? null : date
}
