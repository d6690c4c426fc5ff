import { addDays } from 'date-fns'
import { useMemo } from 'react'
import { useStore } from 'zustand'
import type { CalendarEvent } from '@/calendar/calendarService.ts'
import { calendarStore } from '@/calendar/calendarStore.ts'
import { expandOccurrences } from '@/calendar/days/recurrence.ts'
import { useFocusSessions } from '@/calendar/days/useFocusSessions.ts'
import { dayKey, dayOfKey } from '@/dates/dates.ts'
import { dayAfter } from '@/dates/livedDay.ts'
import { dayRowsAtStart } from '@/platform/index.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import { useGoals } from '@/goals/goalsStore.tsx'
import { useHabits } from '@/habits/habitsStore.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useRows } from '@/store/useRows.ts'
import { isTaskDone, type Task, type TaskCompletion } from '@/tasks/task.ts'
import { todayFocusCounts } from '@/tasks/taskStats.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { dayPhase } from '@/dates/dayPhase.ts'
import {
  buildDayTimeline,
  buildShowUpWeek,
  dayToClose,
  goalsToday,
  habitsDueToday,
  sessionSpans,
  suggestTasksForToday,
  tasksInDay,
} from '../dayCycle.ts'

type DayRows = {
  readonly tasks: readonly Task[]
  readonly completions: readonly TaskCompletion[]
  readonly events: readonly CalendarEvent[]
}

/** Reading that has failed goes on for the page: it must not call a day empty whose rows it does not know. */
const isUnread = (
  { loading, error }: { readonly loading: boolean; readonly error: unknown },
  rows: readonly unknown[],
): boolean => loading || (Boolean(error) && rows.length === 0)

/** Everything that the Today page tells of this minute, from the rows that the window holds anyway. */
export function useDay(now: Date) {
  const { settings } = useSettings()
  const { workStart, workEnd } = settings.calendar
  const { weekStartsOn } = settings.general
  const phase = dayPhase({ now, workEnd, windDown: settings.wellness.windDown })
  const today = dayKey(now)

  const { tasks, completions, ...taskReading } = useTasks()
  const { habits, ...habitReading } = useHabits()
  const { goals, milestones, steps, ...goalReading } = useGoals()
  const allEvents = useRows(calendarStore, (rows) => rows.events)
  const isReadingTasks = isUnread(taskReading, tasks)
  const isReadingHabits = isUnread(habitReading, habits)
  const isReadingGoals = isUnread(goalReading, goals)
  const isReadingEvents = useStore(calendarStore.state, (state) => isUnread(state, state.rows.events))
  const midnight = useMemo(() => dayOfKey(today)!, [today])

  // While the window still reads thousands of rows, the few that came with the page say what this one day holds. They
  // say nothing of any other, so the cards wait for the rest.
  const atStart = dayRowsAtStart(today) as DayRows | null
  const { tasks: tasksOfDay, completions: completionsOfDay } =
    isReadingTasks && atStart ? atStart : { tasks, completions }
  const events = isReadingEvents && atStart ? atStart.events : allEvents

  const sessions = useFocusSessions([midnight])
  const { focusHistory, minutesToday } = useTimer((timer) => ({
    focusHistory: timer.focusHistory,
    minutesToday: timer.getTodayMinutes(),
  }))

  const taskFacts = useMemo(() => {
    const rows = { tasks: tasksOfDay, completions: completionsOfDay }
    const open = tasksOfDay.filter((task) => !isTaskDone(task))
    const ending = dayToClose(rows, now)
    const nextDay = dayAfter(ending.day)
    return {
      open,
      focus: todayFocusCounts({ ...rows, now }),
      suggestions: suggestTasksForToday(open, now),
      ending,
      isNextDayPlanned: open.some((task) => task.focus_date === nextDay),
    }
  }, [tasksOfDay, completionsOfDay, now])
  const { open, focus } = taskFacts

  const occurrences = useMemo(
    () => expandOccurrences(events, midnight, addDays(midnight, 1)),
    [events, midnight],
  )
  const hours = useMemo(() => {
    const { taskBlocks, dueToday } = tasksInDay({ open, focusOpen: focus.open, midnight })
    return {
      timeline: buildDayTimeline({
        now,
        events: occurrences,
        taskBlocks,
        sessions: sessionSpans(sessions),
        workStart,
        workEnd,
      }),
      dueToday,
    }
  }, [now, midnight, occurrences, open, focus, sessions, workStart, workEnd])

  const habitsToday = useMemo(() => habitsDueToday(habits), [habits])
  const week = useMemo(
    () =>
      buildShowUpWeek({ now, focusHistory, completions, habits, weekStartsOn: weekStartsOn === 0 ? 0 : 1 }),
    [now, focusHistory, completions, habits, weekStartsOn],
  )
  const goalRows = useMemo(
    () => goalsToday({ goals, milestones, steps, tasks, now }),
    [goals, milestones, steps, tasks, now],
  )

  return {
    now,
    today,
    phase,
    ...taskFacts,
    occurrences,
    ...hours,
    habits,
    habitsToday,
    minutesToday,
    focusHistory,
    week,
    goalRows,
    isReading: {
      tasks: isReadingTasks,
      habits: isReadingHabits,
      goals: isReadingGoals || isReadingTasks,
      /** What to do now: not even the rows of the day are there. */
      now: atStart === null && (isReadingTasks || isReadingEvents),
    },
  }
}

export type Day = ReturnType<typeof useDay>
