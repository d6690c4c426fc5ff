import { useMemo } from 'react'
import { dayKey, dayOfKey } from '@/dates/dates.ts'
import { useNow } from './useNow.ts'

/** The time of each minute, and a midnight that stays the same object all day. */
export function useToday(): { readonly now: Date; readonly today: Date } {
  const now = useNow()
  const key = dayKey(now)
  return { now, today: useMemo(() => dayOfKey(key)!, [key]) }
}
