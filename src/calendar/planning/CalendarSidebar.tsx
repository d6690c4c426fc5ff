import { differenceInCalendarDays, format } from 'date-fns'
import { countLabel, formatTimeRange, parseDateValue } from '@/dates/dates.ts'
import type { Goal } from '@/goals/goal.ts'
import type { Task } from '@/tasks/task.ts'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { CalendarCheck, Target, X } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import type { OpenStep } from '../calendarService.ts'
import styles from './CalendarSidebar.module.css'
import type { CalendarItem } from '../days/calendarItem.ts'
import type { CalendarDragPayload } from '../dragPayload.ts'
import { plannedMinutes } from '../days/freeSlot.ts'
import { lateLimit, openLimit, stepLimit } from './planLists.ts'
import { PlanListItem } from './PlanListItem.tsx'
import { CalendarSidebarSection, PlanSubList } from './SidebarSection.tsx'

/** All that have no time yet; the lists show the first of them. */
export type CalendarSidebarProps = {
  readonly lateTasks: readonly Task[]
  readonly openTasks: readonly Task[]
  readonly openSteps: readonly OpenStep[]
  /** Something has no time yet, and its layer is switched off. */
  readonly hidesSome: boolean
  readonly nextUp: readonly CalendarItem[]
  readonly nearestGoal: Goal | null
  readonly showPlanPrompt: boolean
  readonly onPlanWeek: () => void
  readonly onDismissPrompt: () => void
  readonly onFindTime: (payload: CalendarDragPayload) => void
  readonly onItemClick: (item: CalendarItem, rect: DOMRect) => void
}

/** The page gives it a column of its own, as high as the grid; it scrolls inside. */
export function CalendarSidebar({
  showPlanPrompt,
  onPlanWeek,
  onDismissPrompt,
  nextUp,
  nearestGoal,
  onItemClick,
  ...toPlan
}: CalendarSidebarProps) {
  return (
    <aside className={`column ${styles.sidebar}`} aria-label="Plan">
      {showPlanPrompt && (
        <section className={`column ${styles.prompt}`}>
          <header className="row">
            <CalendarCheck size={18} />
            <strong>Plan your week</strong>
            <IconButton
              label="Not this week"
              icon={X}
              size="sm"
              tooltipSide="left"
              className={styles.dismiss}
              onClick={onDismissPrompt}
            />
          </header>
          <p>Pick up to 3 big things and give them a time first. Small stuff fits around them.</p>
          <Button variant="primary" size="sm" onClick={onPlanWeek}>
            Start (2 min)
          </Button>
        </section>
      )}

      <CalendarSidebarSection title="Next up" count={nextUp.length}>
        {nextUp.length === 0 ? (
          <p className={`hint ${styles.note}`}>Nothing else timed today.</p>
        ) : (
          <ul className={styles.next}>
            {nextUp.map((item) => (
              <li key={item.id}>
                <button
                  type="button"
                  data-hue={item.color || 'blue'}
                  onClick={(event) => onItemClick(item, event.currentTarget.getBoundingClientRect())}
                >
                  <span className={`caption ${styles.time}`}>{formatTimeRange(item.start, item.end)}</span>
                  <span className={`truncate name ${styles.title}`}>
                    <EmojiIcon e={item.emoji} /> {item.title}
                  </span>
                </button>
              </li>
            ))}
          </ul>
        )}
        {nearestGoal && <GoalCountdown goal={nearestGoal} />}
      </CalendarSidebarSection>

      <ToPlan {...toPlan} />
    </aside>
  )
}

function GoalCountdown({ goal }: { readonly goal: Goal }) {
  const now = useNow()
  const deadline = parseDateValue(goal.deadline)
  if (!deadline) return null
  const days = differenceInCalendarDays(deadline, now)
  return (
    <p className={`hint ${styles.goal}`}>
      <Target size={15} />
      <span>
        <b>{goal.title}</b>:{' '}
        {days === 0
          ? 'target is today'
          : `${countLabel(days, 'day')} to the target (${format(deadline, 'MMM d')})`}
      </span>
    </p>
  )
}

function taskMeta({ due_at, category }: Task): string {
  const due = parseDateValue(due_at)
  return due ? `Due ${format(due, 'EEE MMM d')}` : category || 'Task'
}

function ToPlan({
  lateTasks,
  openTasks,
  openSteps,
  hidesSome,
  onFindTime,
}: Pick<CalendarSidebarProps, 'lateTasks' | 'openTasks' | 'openSteps' | 'hidesSome' | 'onFindTime'>) {
  const count = lateTasks.length + openTasks.length + openSteps.length
  return (
    <CalendarSidebarSection title="To plan" count={count}>
      <p className={`hint ${styles.note}`}>Drag onto a time, or let Find a time pick the next free slot.</p>
      {lateTasks.length > 0 && (
        <PlanSubList title="Needs a new date" count={lateTasks.length} shown={lateLimit} late>
          {lateTasks.slice(0, lateLimit).map((task) => (
            <PlanListItem
              key={task.id}
              payload={{ type: 'task', id: task.id }}
              title={task.title}
              late
              meta={`Was due ${format(parseDateValue(task.due_at)!, 'MMM d')}`}
              minutes={plannedMinutes(task)}
              color="amber"
              onFindTime={onFindTime}
            />
          ))}
        </PlanSubList>
      )}
      {openTasks.length > 0 && (
        <PlanSubList title="Tasks" count={openTasks.length} shown={openLimit}>
          {openTasks.slice(0, openLimit).map((task) => (
            <PlanListItem
              key={task.id}
              payload={{ type: 'task', id: task.id }}
              title={task.title}
              meta={taskMeta(task)}
              minutes={plannedMinutes(task)}
              color="blue"
              onFindTime={onFindTime}
            />
          ))}
        </PlanSubList>
      )}
      {openSteps.length > 0 && (
        <PlanSubList title="Goal steps" count={openSteps.length} shown={stepLimit}>
          {openSteps.slice(0, stepLimit).map((step) => (
            <PlanListItem
              key={step.id}
              payload={{ type: 'step', id: step.id }}
              title={step.title}
              emoji={step.goal_emoji}
              meta={step.goal_title}
              minutes={step.estimate_minutes || 0}
              color={step.goal_color || 'violet'}
              onFindTime={onFindTime}
            />
          ))}
        </PlanSubList>
      )}
      {count === 0 && (
        <p className={`hint ${styles.note}`}>
          {hidesSome
            ? 'What has no time yet is on a layer that is switched off.'
            : 'Everything open has a time. Nice.'}
        </p>
      )}
    </CalendarSidebarSection>
  )
}
