import { useEffect, useState } from 'react'
import { keepTime } from '@/dates/keepTime.ts'

/** The time, refreshed every `every` ms and at midnight, so that an open page turns to the new day by itself. */
export function useNow(every?: number): Date {
  const [now, setNow] = useState(() => new Date())
  useEffect(() => keepTime(() => setNow(new Date()), every), [every])
  return now
}
