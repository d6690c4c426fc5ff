import { memo, useMemo } from 'react'
import { useGoals } from '@/goals/goalsStore.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useRows } from '@/store/useRows.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { calendarStore } from '../calendarStore.ts'
import { usePainted } from '@/ui/page/usePainted.ts'
import { useToday } from '@/ui/page/useToday.ts'
import styles from './CalendarSidebar.module.css'
import { CalendarSidebar, type CalendarSidebarProps } from './CalendarSidebar.tsx'
import {
  lateTasks,
  nearestGoal,
  nextUp,
  openTasks,
  showPlanPrompt,
  stepLimit,
  stepsToPlan,
} from './planLists.ts'

const none: readonly never[] = []

type PlanSidebarProps = { readonly dismissedWeek: unknown } & Pick<
  CalendarSidebarProps,
  'onPlanWeek' | 'onDismissPrompt' | 'onFindTime' | 'onItemClick'
>

/** What is ahead today and what still has no time. */
export const PlanSidebar = memo(function PlanSidebar(props: PlanSidebarProps) {
  // The days are drawn first.
  return usePainted() ? <Lists {...props} /> : <aside className={`column ${styles.sidebar}`} />
})

function Lists({ dismissedWeek, ...handlers }: PlanSidebarProps) {
  const { layers } = useSettings().settings.calendar
  const tasks = useTasks((value) => value.tasks)
  const { goals, milestones, steps } = useGoals()
  const events = useRows(calendarStore, (rows) => rows.events)
  const { now, today } = useToday()
  const late = useMemo(() => lateTasks(tasks, today), [tasks, today])
  const open = useMemo(() => openTasks(tasks, today), [tasks, today])
  const next = useMemo(() => nextUp(tasks, events, now), [tasks, events, now])
  const toPlan = useMemo(
    () => stepsToPlan({ goals, milestones, steps }).slice(0, stepLimit),
    [goals, milestones, steps],
  )
  return (
    <CalendarSidebar
      {...handlers}
      lateTasks={layers.tasks === false ? none : late}
      openTasks={layers.tasks === false ? none : open}
      openSteps={layers.goals === false ? none : toPlan}
      nextUp={next}
      nearestGoal={nearestGoal(goals, now)}
      showPlanPrompt={showPlanPrompt(now, dismissedWeek)}
    />
  )
}
