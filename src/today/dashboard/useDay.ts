import { addDays } from 'date-fns'
import { useMemo } from 'react'
import { useStore } from 'zustand'
import { calendarStore } from '@/calendar/calendarStore.ts'
import { plannedInterval } from '@/calendar/days/freeSlot.ts'
import { expandOccurrences } from '@/calendar/days/recurrence.ts'
import { useFocusSessions } from '@/calendar/days/useFocusSessions.ts'
import { dayKey, dayOfKey } from '@/dates/dates.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import { useGoals } from '@/goals/goalsStore.tsx'
import { useHabits } from '@/habits/habitsStore.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useRows } from '@/store/useRows.ts'
import { completionsToday, dueDateOf, isTaskDone } from '@/tasks/task.ts'
import { todayFocusCounts } from '@/tasks/taskStats.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { dayPhase } from '@/dates/dayPhase.ts'
import {
  buildDayTimeline,
  buildShowUpWeek,
  goalsToday,
  habitsDueToday,
  sessionSpans,
  suggestTasksForToday,
} from '../dayCycle.ts'

/** Everything that the Today page tells of this minute, from the rows that the window holds anyway. */
export function useDay(now: Date) {
  const { settings } = useSettings()
  const { workStart, workEnd } = settings.calendar
  const { weekStartsOn } = settings.general
  const phase = dayPhase({ now, workEnd, windDown: settings.wellness.windDown })
  const today = dayKey(now)

  const {
    tasks,
    completions,
    loading: isReadingTasks,
  } = useTasks((value) => ({
    tasks: value.tasks,
    completions: value.completions,
    loading: value.loading,
  }))
  const { habits, loading: isReadingHabits } = useHabits((value) => ({
    habits: value.habits,
    loading: value.loading,
  }))
  const { goals, milestones, steps, loading: isReadingGoals } = useGoals()
  const events = useRows(calendarStore, (rows) => rows.events)
  const isReadingEvents = useStore(calendarStore.state, ({ loading }) => loading)
  const midnight = useMemo(() => dayOfKey(today)!, [today])
  const sessions = useFocusSessions([midnight])
  const { focusHistory, minutesToday } = useTimer((timer) => ({
    focusHistory: timer.focusHistory,
    minutesToday: timer.getTodayMinutes(),
  }))

  const taskFacts = useMemo(() => {
    const open = tasks.filter((task) => !isTaskDone(task))
    return {
      open,
      focus: todayFocusCounts({ tasks, completions, now }),
      suggestions: suggestTasksForToday(open, now),
      doneToday: completionsToday(completions, now),
    }
  }, [tasks, completions, now])
  const { open, focus } = taskFacts

  const occurrences = useMemo(
    () => expandOccurrences(events, midnight, addDays(midnight, 1)),
    [events, midnight],
  )
  const hours = useMemo(() => {
    const nextMidnight = addDays(midnight, 1)
    const isToday = (time: Date) => time >= midnight && time < nextMidnight
    const planned = new Set<string>()
    const taskBlocks = open.flatMap((task) => {
      const interval = plannedInterval(task)
      if (!interval || !isToday(interval.start)) return []
      planned.add(task.id)
      return [{ id: task.id, title: task.title, ...interval }]
    })
    const picked = new Set(focus.open)
    return {
      timeline: buildDayTimeline({
        now,
        events: occurrences,
        taskBlocks,
        sessions: sessionSpans(sessions),
        workStart,
        workEnd,
      }),
      dueToday: open.filter((task) => {
        const due = dueDateOf(task)
        return due && isToday(due) && !planned.has(task.id) && !picked.has(task)
      }),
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
    tasks,
    occurrences,
    ...hours,
    habits,
    habitsToday,
    minutesToday,
    week,
    goalRows,
    isReading: {
      tasks: isReadingTasks,
      habits: isReadingHabits,
      goals: isReadingGoals,
      events: isReadingEvents,
    },
  }
}

export type Day = ReturnType<typeof useDay>
