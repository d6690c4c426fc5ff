import { startOfDay } from 'date-fns'
import { useCallback, useEffect, useMemo, useState } from 'react'
import { useSearchParams } from 'react-router-dom'
import { dayKey, dayOfKey } from '@/dates/dates.ts'
import { readSyncedJson, writeSyncedJson } from '@/platform/index.ts'
import { calendarViews, daysOfView, type CalendarView } from './calendarView.ts'

const viewKey = 'calendar_view'

const currentTime = () => new Date()
const storedView = (): CalendarView => {
  const stored = readSyncedJson(viewKey, 'week')
  return calendarViews.find(({ id }) => id === stored)?.id ?? 'week'
}

/** The days and the view on screen. A link to one day opens the day view there; the address then forgets it. */
export function useShownRange(weekStartsOn: number) {
  const [params, setParams] = useSearchParams()
  const linkedDay = params.get('day')
  const [followed, setFollowed] = useState<string | null>(null)
  const [anchor, setAnchor] = useState(currentTime)
  const [view, setView] = useState(storedView)

  if (linkedDay !== followed) {
    setFollowed(linkedDay)
    if (linkedDay !== null) {
      setAnchor(dayOfKey(linkedDay) ?? currentTime())
      setView('day')
    }
  }
  useEffect(() => {
    if (linkedDay !== null) setParams({}, { replace: true })
  }, [linkedDay, setParams])
  useEffect(() => void writeSyncedJson(viewKey, view), [view])

  const anchorKey = dayKey(anchor)
  const days = useMemo(
    () => daysOfView(view, dayOfKey(anchorKey)!),
    // The week's start is read from the shared calendar options.
    // eslint-disable-next-line react-hooks/exhaustive-deps
    [view, anchorKey, weekStartsOn],
  )
  const openDay = useCallback((day: Date) => {
    setAnchor(day)
    setView('day')
  }, [])
  const showDay = (date: Date) => {
    const day = startOfDay(date).getTime()
    if (!days.some((shown) => shown.getTime() === day)) setAnchor(date)
  }
  return { anchor, setAnchor, view, setView, days, openDay, showDay }
}
