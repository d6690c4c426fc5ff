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
import { lateTasks, nearestGoal, nextUp, openTasks, showPlanPrompt, stepsToPlan } from './planLists.ts'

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
  const late = useMemo(() => lateTasks(tasks, today, Infinity), [tasks, today])
  const open = useMemo(() => openTasks(tasks, today, Infinity), [tasks, today])
  const next = useMemo(() => nextUp(tasks, events, now), [tasks, events, now])
  const toPlan = useMemo(() => stepsToPlan({ goals, milestones, steps }), [goals, milestones, steps])
  const hiddenTasks = layers.tasks === false && late.length + open.length > 0
  const hiddenSteps = layers.goals === false && toPlan.length > 0
  return (
    <CalendarSidebar
      {...handlers}
      lateTasks={layers.tasks === false ? none : late}
      openTasks={layers.tasks === false ? none : open}
      openSteps={layers.goals === false ? none : toPlan}
      hidesSome={hiddenTasks || hiddenSteps}
      nextUp={next}
      nearestGoal={nearestGoal(goals, now)}
      showPlanPrompt={showPlanPrompt(now, dismissedWeek)}
    />
  )
}
