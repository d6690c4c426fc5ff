import { memo, useMemo } from 'react'
import { useStore } from 'zustand'
import { useGoals } from '@/goals/goalsStore.tsx'
import { useHabits } from '@/habits/habitsStore.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { rememberLast } from '@/store/rememberLast.ts'
import { useRows } from '@/store/useRows.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { CouldNotRead } from '@/ui/controls/EmptyState.tsx'
import { usePainted } from '@/ui/page/usePainted.ts'
import { useToday } from '@/ui/page/useToday.ts'
import { CalendarAgenda } from './agenda/CalendarAgenda.tsx'
import type { CalendarOperations } from './calendarOperations.ts'
import { calendarStore } from './calendarStore.ts'
import type { CalendarView } from './calendarView.ts'
import type { CalendarItem } from './days/calendarItem.ts'
import { buildCalendarDays, sessionBars, type CalendarSources } from './days/dayModel.ts'
import { useFocusSessions } from './days/useFocusSessions.ts'
import { CalendarMonthGrid } from './month/CalendarMonthGrid.tsx'
import { datedSteps } from './planning/planLists.ts'
import { CalendarTimeGrid, type CalendarTimeGridProps } from './timeGrid/CalendarTimeGrid.tsx'

const none: readonly never[] = []

const datedStepsOf = rememberLast(datedSteps)
const daysOf = rememberLast(buildCalendarDays)

/** The sessions come a moment after the rest, which is not drawn again for them. */
function TimeGridWithSessions({
  layers,
  ...grid
}: Omit<CalendarTimeGridProps, 'drawAll'> & Pick<CalendarSources, 'layers'>) {
  const { days } = grid
  const isPainted = usePainted(days[0]?.toISOString())
  const sessions = useFocusSessions(days, isPainted)
  const sessionsByDay = useMemo(() => sessionBars({ sessions, days, layers }), [sessions, days, layers])
  return <CalendarTimeGrid {...grid} drawAll={isPainted} sessionsByDay={sessionsByDay} />
}

/** The calendar itself: everything that has a day, drawn in the chosen view. */
export const ShownDays = memo(function ShownDays({
  view,
  days,
  anchor,
  revealed,
  operations,
  onItemClick,
  onPickDay,
  onDayMenu,
}: {
  readonly view: CalendarView
  readonly days: readonly Date[]
  readonly anchor: Date
  /** A time that has to be in sight. */
  readonly revealed: Date | null
  readonly operations: CalendarOperations
  readonly onItemClick: (item: CalendarItem, rect: DOMRect) => void
  readonly onPickDay: (day: Date) => void
  readonly onDayMenu: (day: Date, rect: DOMRect) => void
}) {
  const { layers, workStart, workEnd } = useSettings().settings.calendar
  const tasks = useTasks((value) => value.tasks)
  const { goals, milestones, steps } = useGoals()
  const habits = useHabits((value) => value.habits)
  const calendar = useRows(calendarStore, (rows) => rows)
  const error = useStore(calendarStore.state, (state) => state.error)
  const { now, today } = useToday()

  const maps = daysOf({
    ...calendar,
    milestones,
    datedSteps: datedStepsOf({ goals, milestones, steps }),
    tasks,
    sessions: none,
    habits,
    goals,
    days,
    layers,
    workStart,
    workEnd,
    now: today,
  })

  if (error && calendar.events.length === 0)
    return <CouldNotRead what="Your calendar" onRetry={calendarStore.reload} />

  const shared = { ...maps, days, onItemClick, onPickDay }
  if (view === 'agenda') return <CalendarAgenda {...shared} now={today} />
  if (view === 'month')
    return (
      <CalendarMonthGrid {...shared} anchor={anchor} now={today} onDropExternal={operations.dropOnCalendar} />
    )
  return (
    <TimeGridWithSessions
      {...shared}
      layers={layers}
      workStart={workStart}
      workEnd={workEnd}
      now={now}
      revealed={revealed}
      onCreateRange={operations.openItemEditor}
      onMoveItem={operations.moveCalendarItem}
      onResizeItem={operations.resizeCalendarItem}
      onDropExternal={operations.dropOnCalendar}
      onDayMenu={onDayMenu}
    />
  )
})
