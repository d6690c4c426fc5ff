/*
 * Reads the focus sessions from the first shown day up to the day after the last, through a row
 * store that is made anew when the range or `areShown` changes.
 */
import { addDays } from 'date-fns'
import { useMemo } from 'react'
import { createRowStore } from '@/store/rowStore.ts'
import { useRows } from '@/store/useRows.ts'
import { calendarService, type FocusSessionRow } from '../calendarService.ts'

/** The focus sessions of the shown days, read once the days themselves are on screen. */
export function useFocusSessions(days: readonly Date[], areShown = true): readonly FocusSessionRow[] {
  // `days` must not be empty. As texts the bounds compare by value, so a new array of the same
  // days keeps the store.
  const from = days[0]!.toISOString()
  const to = addDays(days.at(-1)!, 1).toISOString()
  const store = useMemo(
    () =>
      createRowStore<{ readonly sessions: readonly FocusSessionRow[] }>({
        tables: ['pomodoro_sessions', 'tasks'],
        read: async () => ({ sessions: areShown ? await calendarService.getFocusSessions(from, to) : [] }),
        empty: { sessions: [] },
      }),
    [from, to, areShown],
  )
  return useRows(store, ({ sessions }) => sessions)
}
