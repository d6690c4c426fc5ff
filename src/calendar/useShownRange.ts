import { addDays } from 'date-fns'
import { useEffect, useState } from 'react'
import { useSearchParams } from 'react-router-dom'
import { dayOfKey } from '@/dates/dates.ts'
import { readSyncedJson, writeSyncedJson } from '@/platform/index.ts'
import { keepSame } from '@/platform/keepSame.ts'
import { calendarService, type FocusSessionRow } from './calendarService.ts'
import { calendarViews, type CalendarView } from './calendarView.ts'

const viewKey = 'calendar_view'

const storedView = (): CalendarView => {
  const stored = readSyncedJson(viewKey, 'week')
  return calendarViews.find(({ id }) => id === stored)?.id ?? 'week'
}

/** The day and view on screen. A link to one day opens the day view there; the address then forgets it. */
export function useShownRange(now: Date) {
  const [params, setParams] = useSearchParams()
  const linkedDay = params.get('day')
  const [followed, setFollowed] = useState<string | null>(null)
  const [anchor, setAnchor] = useState(now)
  const [view, setView] = useState(storedView)

  if (linkedDay !== followed) {
    setFollowed(linkedDay)
    if (linkedDay !== null) {
      setAnchor(dayOfKey(linkedDay) ?? now)
      setView('day')
    }
  }
  useEffect(() => {
    if (linkedDay !== null) setParams({}, { replace: true })
  }, [linkedDay, setParams])
  useEffect(() => writeSyncedJson(viewKey, view), [view])

  return { anchor, setAnchor, view, setView }
}

export function useFocusSessions(days: readonly Date[], tasks: unknown): readonly FocusSessionRow[] {
  const [sessions, setSessions] = useState<readonly FocusSessionRow[]>([])
  const from = days[0]!.toISOString()
  const to = addDays(days.at(-1)!, 1).toISOString()
  useEffect(() => {
    let current = true
    calendarService.getFocusSessions(from, to).then(
      (rows) => {
        if (current) setSessions((shown) => keepSame(shown, rows))
      },
      (error: unknown) => console.warn('Focus sessions not reloaded:', error),
    )
    return () => {
      current = false
    }
  }, [from, to, tasks])
  return sessions
}
