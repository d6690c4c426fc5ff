import { addDays } from 'date-fns'
import { useMemo } from 'react'
import { createRowStore } from '@/store/rowStore.ts'
import { useRows } from '@/store/useRows.ts'
import { calendarService, type FocusSessionRow } from '../calendarService.ts'

/** The focus sessions of the shown days. */
export function useFocusSessions(days: readonly Date[]): readonly FocusSessionRow[] {
  const from = days[0]!.toISOString()
  const to = addDays(days.at(-1)!, 1).toISOString()
  const store = useMemo(
    () =>
      createRowStore<{ readonly sessions: readonly FocusSessionRow[] }>({
        tables: ['pomodoro_sessions', 'tasks'],
        read: async () => ({ sessions: await calendarService.getFocusSessions(from, to) }),
        empty: { sessions: [] },
      }),
    [from, to],
  )
  return useRows(store, ({ sessions }) => sessions)
}
