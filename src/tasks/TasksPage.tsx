import { addMilliseconds, differenceInMilliseconds, format } from 'date-fns'
import { useCallback, useDeferredValue, useEffect, useMemo, useState } from 'react'
import { useLocation, useNavigate } from 'react-router-dom'
import { useStore } from 'zustand'
import { parseDateValue } from '@/dates/dates.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import { flag, text } from '@/store/parsers.ts'
import { storedValue, useStored } from '@/store/storedValue.ts'
import { ActionMenu, type Anchor } from '@/ui/menus/ActionMenu.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { CouldNotRead } from '@/ui/controls/EmptyState.tsx'
import { classes } from '@/ui/page/classes.ts'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { Plus } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import type { TaskCategory } from './categories/categories.ts'
import { CategorySection } from './categories/CategorySection.tsx'
import { NewCategoryDialog } from './categories/NewCategoryDialog.tsx'
import { NewTaskDialog } from './capture/NewTaskDialog.tsx'
import { TaskProgressCard } from './today/ProgressCard.tsx'
import { QuickCaptureBar } from './capture/QuickCapture.tsx'
import { RescheduleDialog } from './item/RescheduleDialog.tsx'
import {
  carriedOverFocusTasks,
  completionsToday,
  dayKey,
  isTaskDone,
  maxNudgesShown,
  truncateText,
  type Task,
} from './task.ts'
import { taskNudges, todayFocusCounts, weekTaskStats, type TaskNudge } from './taskRules.ts'
import styles from './TasksPage.module.css'
import { useTasks } from './tasksStore.tsx'
import { TodayFocusCard } from './today/TodayFocusCard.tsx'
import { TodayPickerDialog } from './today/TodayPicker.tsx'
import { useCategories } from './categories/useCategories.ts'
import { useCategoryMenu } from './categories/useCategoryMenu.ts'
import { useDismissedNudges } from './today/useDismissedNudges.ts'
import { useTaskActions } from './item/useTaskActions.ts'
import { useTaskCreation, type OpenNewTaskDialog } from './capture/useTaskCreation.ts'
import { useTaskMenu } from './item/useTaskMenu.ts'
import { TaskWindowDesk } from './windows/TaskWindowDesk.tsx'
import { createWindowDesk } from './windows/windowDesk.ts'

const doneOpenValue = storedValue({ key: 'tasks_done_today_open', fallback: true, parse: flag })
const carryOverValue = storedValue({ key: 'tasks_carryover_dismissed_day', fallback: '', parse: text })
const highlightMs = 1600
const clockLagMs = 60_000

type OpenMenu =
  | { readonly type: 'task'; readonly data: Task; readonly anchor: Anchor }
  | { readonly type: 'category'; readonly data: TaskCategory; readonly anchor: Anchor }

/** One task from its menu, or all that need a new date. */
type Rescheduling = { readonly task: Task | null }

/** `?focus=true` points at today's list, `?new=1` opens the New task dialog. */
function usePageQuery(loading: boolean, openNewTaskDialog: OpenNewTaskDialog): boolean {
  const { search, key } = useLocation()
  const navigate = useNavigate()
  const [seenKey, setSeenKey] = useState<string>()
  const isAsked = new URLSearchParams(search).get('focus') === 'true'

  useEffect(() => {
    if (!isAsked) return
    const timer = window.setTimeout(() => setSeenKey(key), highlightMs)
    return () => window.clearTimeout(timer)
  }, [isAsked, key])

  useEffect(() => {
    if (loading || new URLSearchParams(search).get('new') !== '1') return
    void navigate('/tasks', { replace: true })
    openNewTaskDialog(undefined, { toToday: true })
  }, [loading, search, navigate, openNewTaskDialog])

  return isAsked && seenKey !== key
}

export function TasksPage() {
  const { tasks, completions, loading, error, refreshTasks } = useTasks()
  const focusMinutesToday = useTimer((timer) => timer?.getTodayMinutes() ?? 0)
  const dailyGoalHours = useTimer((timer) => timer?.dailyGoalHours)
  const now = useNow()
  const today = dayKey(now)

  const [desk] = useState(createWindowDesk)
  const isBlurred = useStore(desk.state, ({ isBlurred }) => isBlurred)
  const hasDock = useStore(desk.state, ({ minimized }) => minimized.length > 0)
  const categories = useCategories(tasks)
  const creation = useTaskCreation(categories)
  const { openNewTaskDialog } = creation
  const actions = useTaskActions()
  const highlight = usePageQuery(loading, openNewTaskDialog)

  const [dismissedIds, dismissNudge] = useDismissedNudges(today)
  const [carryOverDismissed, setCarryOverDismissed] = useStored(carryOverValue)
  const [doneOpen, setDoneOpen] = useStored(doneOpenValue)
  const [pickerOpen, setPickerOpen] = useState(false)
  const [rescheduling, setRescheduling] = useState<Rescheduling | null>(null)
  const [menu, setMenu] = useState<OpenMenu | null>(null)

  // A tick shows first where it was made; statistics over all tasks follow a moment later.
  const settledTasks = useDeferredValue(tasks)
  const settledCompletions = useDeferredValue(completions)

  const progress = useMemo(() => todayFocusCounts({ tasks, completions, now }), [tasks, completions, now])
  const nudges = useMemo(
    () => taskNudges({ focusTasks: progress.open, now, dismissedIds }).slice(0, maxNudgesShown),
    [progress, now, dismissedIds],
  )
  const carriedOver = useMemo(() => carriedOverFocusTasks(settledTasks, now), [settledTasks, now])
  const doneToday = useMemo(() => completionsToday(completions, now), [completions, now])
  const stats = useMemo(() => {
    // The page's clock lags up to a minute, and what was just done counts at once. What lies further ahead was written
    // while the clock was wrong.
    const ahead = differenceInMilliseconds(parseDateValue(settledCompletions[0]?.completed_at) ?? now, now)
    const upTo = ahead > 0 && ahead <= clockLagMs ? addMilliseconds(now, ahead) : now
    return weekTaskStats({ completions: settledCompletions, tasks: settledTasks, now: upTo })
  }, [settledCompletions, settledTasks, now])

  const taskMenuItems = useTaskMenu(actions, (task) => setRescheduling({ task }))
  const categoryMenuItems = useCategoryMenu(categories, desk, openNewTaskDialog)
  const openTaskMenu = useCallback(
    (data: Task, anchor: Anchor) => setMenu({ type: 'task', data, anchor }),
    [],
  )

  const openCategoryMenu = useCallback(
    (data: TaskCategory, anchor: Anchor) => setMenu({ type: 'category', data, anchor }),
    [],
  )

  const runNudgeAction = (nudge: TaskNudge) => {
    if (nudge.action === 'reschedule') return setRescheduling({ task: null })
    const task = progress.open.find((entry) => entry.id === nudge.taskId)
    if (task) void actions.startFocusOnTask(task)
  }

  const menuTask =
    menu?.type === 'task' ? (tasks.find((task) => task.id === menu.data.id) ?? menu.data) : null
  const menuName = menuTask?.title ?? (menu?.type === 'category' ? menu.data.name : '')

  return (
    <>
      <div
        className={classes('column', styles.page, hasDock && styles.aboveDock, isBlurred && styles.blurred)}
        inert={isBlurred}
      >
        <PageHeader title="Tasks" note={format(now, 'EEEE, d MMMM')}>
          <Button variant="primary" icon={Plus} onClick={() => openNewTaskDialog()}>
            New task
          </Button>
        </PageHeader>
        <QuickCaptureBar {...creation.quickCapture} />
        {error && tasks.length === 0 ? (
          <CouldNotRead what="Your tasks" onRetry={refreshTasks} />
        ) : (
          !loading && (
            <>
              <div className={styles.cards}>
                <TodayFocusCard
                  now={now}
                  progress={progress}
                  nudges={nudges}
                  carryOver={carryOverDismissed === today ? [] : carriedOver}
                  categoriesByName={categories.categoriesByName}
                  doneToday={doneToday}
                  hasAnyTasks={tasks.some((task) => !isTaskDone(task))}
                  highlight={highlight}
                  doneOpen={doneOpen}
                  onToggleDone={() => setDoneOpen(!doneOpen)}
                  onComplete={actions.completeFocusTask}
                  onStartFocus={actions.startFocusOnTask}
                  onRemove={actions.removeFromToday}
                  onOpenPicker={() => setPickerOpen(true)}
                  onCreateTask={() => openNewTaskDialog(undefined, { toToday: true })}
                  onOpenWindow={desk.openFocusWindow}
                  onCarryAdd={() => void actions.addCarryOverToToday(carriedOver)}
                  onCarryDismiss={() => {
                    setCarryOverDismissed(today)
                    void actions.dropCarryOver(carriedOver)
                  }}
                  onNudgeAction={runNudgeAction}
                  onNudgeDismiss={(nudge) => dismissNudge(nudge.id)}
                />
                <TaskProgressCard
                  stats={stats}
                  focusMinutesToday={focusMinutesToday}
                  dailyGoalHours={dailyGoalHours}
                  onReschedule={() => setRescheduling({ task: null })}
                />
              </div>
              <CategorySection
                categories={categories.categories}
                tasks={settledTasks}
                completions={settledCompletions}
                now={now}
                onOpen={desk.openCategoryWindow}
                onAddTask={openNewTaskDialog}
                onMore={openCategoryMenu}
                onNewCategory={creation.openNewCategoryDialog}
              />
            </>
          )
        )}
      </div>

      <TaskWindowDesk
        desk={desk}
        tasks={tasks}
        categoriesByName={categories.categoriesByName}
        now={now}
        onAddTask={openNewTaskDialog}
        onTaskMenu={openTaskMenu}
      />

      {menu && (
        <ActionMenu
          items={menu.type === 'category' ? categoryMenuItems(menu.data) : taskMenuItems(menuTask!, now)}
          label={`Actions for ${menuName}`}
          caption={'rect' in menu.anchor ? undefined : truncateText(menuName, 36)}
          anchor={menu.anchor}
          onClose={() => setMenu(null)}
        />
      )}
      <NewTaskDialog {...creation.newTaskDialog} />
      <NewCategoryDialog {...creation.newCategoryDialog} />
      <TodayPickerDialog
        isOpen={pickerOpen}
        onClose={() => setPickerOpen(false)}
        tasks={tasks}
        categories={categories.categories}
        carryOverIds={carriedOver.map((task) => task.id)}
        openFocusCount={progress.open.length}
        now={now}
        onConfirm={actions.addPickedToToday}
        onCreateTask={() => {
          setPickerOpen(false)
          openNewTaskDialog(undefined, { toToday: true })
        }}
      />
      <RescheduleDialog
        isOpen={rescheduling !== null}
        onClose={() => setRescheduling(null)}
        tasks={rescheduling?.task ? [rescheduling.task] : stats.needNewDate}
        categoriesByName={categories.categoriesByName}
        now={now}
        onSetDue={async (task, due) => {
          const isSaved = await actions.setTaskDue(task, due)
          if (isSaved && rescheduling?.task) setRescheduling(null)
          return isSaved
        }}
      />
    </>
  )
}
