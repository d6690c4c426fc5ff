import { isSameDay, startOfDay } from 'date-fns'
import { useCallback, useEffect, useMemo, useRef, useState, type Dispatch, type SetStateAction } from 'react'
import { useSearchParams } from 'react-router-dom'
import { dayKey, dayOfKey } from '@/dates/dates.ts'
import { oneOf } from '@/store/parsers.ts'
import { storedValue } from '@/store/storedValue.ts'
import { useToday } from '@/ui/page/useToday.ts'
import { calendarViews, daysOfView, type CalendarView } from './calendarView.ts'

const viewValue = storedValue<CalendarView>({
  key: 'calendar_view',
  fallback: 'week',
  parse: oneOf(...calendarViews.map(({ id }) => id)),
})

const currentTime = () => new Date()

/** Left open on today, the calendar goes along with the date; any other day stays. So do the days under a drag. */
function useDateChange(setAnchor: Dispatch<SetStateAction<Date>>): void {
  const { now, today } = useToday()
  const seen = useRef(today)
  const isDragging = useRef(false)
  useEffect(() => {
    const note = ({ type }: Event) => {
      isDragging.current = type === 'pointerdown'
    }
    const types = ['pointerdown', 'pointerup', 'dragend']
    for (const type of types) window.addEventListener(type, note, true)
    return () => types.forEach((type) => window.removeEventListener(type, note, true))
  }, [])
  useEffect(() => {
    const before = seen.current
    if (before === today || isDragging.current) return
    seen.current = today
    setAnchor((shown) => (isSameDay(shown, before) ? today : shown))
    // The next minute asks again after a drag.
  }, [now, today, setAnchor])
}

/** The days and the view on screen. A link to one day opens the day view there; the address then forgets it. */
export function useShownRange(weekStartsOn: number) {
  const [params, setParams] = useSearchParams()
  const linkedDay = params.get('day')
  const [followed, setFollowed] = useState<string | null>(null)
  const [anchor, setAnchor] = useState(currentTime)
  const [view, setView] = useState(viewValue.get)
  useDateChange(setAnchor)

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
