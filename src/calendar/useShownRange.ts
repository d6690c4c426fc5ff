import { startOfDay } from 'date-fns'
import { useCallback, useEffect, useMemo, useState } from 'react'
import { useSearchParams } from 'react-router-dom'
import { dayKey, dayOfKey } from '@/dates/dates.ts'
import { oneOf } from '@/store/parsers.ts'
import { storedValue } from '@/store/storedValue.ts'
import { calendarViews, daysOfView, type CalendarView } from './calendarView.ts'

const viewValue = storedValue<CalendarView>({
  key: 'calendar_view',
  fallback: 'week',
  parse: oneOf(...calendarViews.map(({ id }) => id)),
})

const currentTime = () => new Date()

/** The days and the view on screen. A link to one day opens the day view there; the address then forgets it. */
export function useShownRange(weekStartsOn: number) {
  const [params, setParams] = useSearchParams()
  const linkedDay = params.get('day')
  const [followed, setFollowed] = useState<string | null>(null)
  const [anchor, setAnchor] = useState(currentTime)
  const [view, setView] = useState(viewValue.get)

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
  useEffect(() => void viewValue.set(view), [view])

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
