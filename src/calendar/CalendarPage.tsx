import {
  useCallback,
  useEffect,
  useEffectEvent,
  useMemo,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react'
import { applyCalendarPrefs, dayKey } from '@/dates/dates.ts'
import { focusSessionLog } from '@/focus/focusSessionLog.ts'
import { useGoals } from '@/goals/goalsStore.tsx'
import { useHabits } from '@/habits/habitsStore.tsx'
import { readSyncedJson, writeSyncedJson } from '@/platform/index.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { dialogLayers } from '@/ui/dialogs/dialogLayers.ts'
import { ListTodo } from '@/ui/icons/icons.tsx'
import { isTypingTarget } from '@/ui/page/typingTarget.ts'
import { useNow } from '@/ui/page/useNow.ts'
import { CalendarAgenda } from './agenda/CalendarAgenda.tsx'
import { CalendarHeader } from './header/CalendarHeader.tsx'
import { CalendarMonthGrid } from './month/CalendarMonthGrid.tsx'
import styles from './CalendarPage.module.css'
import { calendarRows } from './calendarRows.ts'
import { CalendarSidebar } from './planning/CalendarSidebar.tsx'
import { CalendarTimeGrid } from './timeGrid/CalendarTimeGrid.tsx'
import {
  calendarViews,
  daysOfView,
  midnightOf,
  newItemStart,
  rangeTitle,
  stepAnchor,
} from './calendarView.ts'
import { buildCalendarDays, type CalendarItem } from './days/dayModel.ts'
import type { QuickAddKind } from './eventChanges.ts'
import { CalendarItemEditor, type EditorInitial } from './editor/ItemEditor.tsx'
import { CalendarItemPopover } from './itemCard/ItemPopover.tsx'
import {
  lateTasks,
  nearestGoal,
  nextUp,
  openSteps,
  openTasks,
  planWeekKey,
  showPlanPrompt,
  weekPlanCandidates,
} from './planning/planLists.ts'
import { QuickAddBox } from './quickAdd/QuickAddBox.tsx'
import { useCalendarOperations } from './useCalendarOperations.ts'
import { useFocusSessions, useShownRange } from './useShownRange.ts'
import { WeekPlannerWizard, type LookBack } from './planning/WeekPlanner.tsx'

type OpenPopover =
  | { readonly item: CalendarItem; readonly rect: DOMRect; readonly focused: number | null }
  | { readonly day: Date; readonly rect: DOMRect }

const quickKindKey = 'calendar_quick_kind'
const dismissedKey = 'calendar_plan_dismissed'
const nothingDone: LookBack = { tasksDone: 0, focusMinutes: 0, stepsDone: 0 }
const none: readonly never[] = []

export function CalendarPage() {
  const { settings } = useSettings()
  applyCalendarPrefs(settings.general)
  const { weekStartsOn } = settings.general
  const { layers, workStart, workEnd } = settings.calendar
  const { tasks } = useTasks()
  const { goals } = useGoals()
  const { habits } = useHabits()
  const rows = useSyncExternalStore(calendarRows.subscribe, calendarRows.getState)
  const now = useNow()
  const todayKey = dayKey(now)
  const today = useMemo(() => midnightOf(todayKey), [todayKey])

  const { anchor, setAnchor, view, setView } = useShownRange(now)
  const [popover, setPopover] = useState<OpenPopover | null>(null)
  const [editor, setEditor] = useState<EditorInitial | null>(null)
  const [planner, setPlanner] = useState<{ open: boolean; lookBack: LookBack }>({
    open: false,
    lookBack: nothingDone,
  })
  const [quickKind, setQuickKind] = useState<QuickAddKind>(() =>
    readSyncedJson(quickKindKey, 'event') === 'task' ? 'task' : 'event',
  )
  const [dismissedWeek, setDismissedWeek] = useState(() => readSyncedJson(dismissedKey, null))
  const quickAdd = useRef<HTMLInputElement>(null)
  /** Counts only where the window is too narrow for the grid and the sidebar side by side. */
  const [planOpen, setPlanOpen] = useState(false)

  const anchorKey = dayKey(anchor)
  const days = useMemo(
    () => daysOfView(view, midnightOf(anchorKey)),
    // The week's start is read from the shared calendar options.
    // eslint-disable-next-line react-hooks/exhaustive-deps
    [view, anchorKey, weekStartsOn],
  )
  const sessions = useFocusSessions(days, tasks)

  useEffect(() => void calendarRows.reload(), [goals])
  useEffect(() => writeSyncedJson(quickKindKey, quickKind, 'event'), [quickKind])

  const setPlannedWeek = useCallback((week: string) => {
    writeSyncedJson(dismissedKey, week)
    setDismissedWeek(week)
  }, [])
  const operations = useCalendarOperations({
    shownDays: days,
    workStart,
    workEnd,
    setAnchor,
    openEditor: setEditor,
    openPlanner: (lookBack) => setPlanner({ open: true, lookBack }),
    setPlannedWeek,
  })

  const maps = useMemo(
    () =>
      buildCalendarDays({
        ...rows,
        tasks,
        sessions,
        habits,
        goals,
        days,
        layers,
        workStart,
        workEnd,
        now: today,
      }),
    [rows, tasks, sessions, habits, goals, days, layers, workStart, workEnd, today],
  )
  const late = useMemo(() => lateTasks(tasks, today), [tasks, today])
  const open = useMemo(() => openTasks(tasks, today), [tasks, today])
  const steps = useMemo(() => openSteps(rows.openSteps), [rows.openSteps])
  const upcoming = useMemo(() => nextUp(tasks, rows.events, now), [tasks, rows.events, now])
  const goal = useMemo(() => nearestGoal(goals, today), [goals, today])
  const candidates = useMemo(
    () => weekPlanCandidates(rows.openSteps, late, open),
    [rows.openSteps, late, open],
  )

  const openCalendarItem = useCallback((item: CalendarItem, rect: DOMRect) => {
    setPopover({ item, rect, focused: null })
    if (item.kind !== 'task') return
    focusSessionLog.minutesForTask(item.ref.id).then(
      (focused) =>
        setPopover((shown) =>
          shown && 'item' in shown && shown.item.id === item.id ? { ...shown, focused } : shown,
        ),
      () => undefined,
    )
  }, [])
  const openDayMenu = useCallback((day: Date, rect: DOMRect) => setPopover({ day, rect }), [])
  const openCalendarDay = useCallback(
    (day: Date) => {
      setAnchor(day)
      setView('day')
    },
    [setAnchor, setView],
  )
  const closePopover = useCallback(() => setPopover(null), [])
  const stepCalendarRange = (count: number) => setAnchor(stepAnchor(view, anchor, count))

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.defaultPrevented || dialogLayers.length > 0 || isTypingTarget(event.target)) return
    const key = event.key.toLowerCase()
    if (event.ctrlKey && !event.shiftKey && key === 'z') {
      event.preventDefault()
      void operations.takeBackGesture()
    }
    if (event.ctrlKey || event.metaKey || event.altKey) return
    if (key === 't') setAnchor(new Date())
    else if (key === 'arrowleft') stepCalendarRange(-1)
    else if (key === 'arrowright') stepCalendarRange(1)
    else if (key === 'n') {
      event.preventDefault()
      quickAdd.current?.focus()
    } else {
      const chosen = calendarViews.find((entry) => entry.key === key)
      if (chosen) setView(chosen.id)
    }
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [])

  const content =
    popover &&
    ('item' in popover
      ? operations.describeCalendarItem(popover.item, popover.focused)
      : operations.describeDay(
          popover.day,
          maps.restByDay.get(dayKey(popover.day)) ?? none,
          view === 'day' ? null : openCalendarDay,
        ))

  return (
    <div className={styles.page}>
      <CalendarHeader
        title={rangeTitle(view, anchor, days)}
        view={view}
        onToday={() => setAnchor(new Date())}
        onStep={stepCalendarRange}
        onViewChange={setView}
        onPlanWeek={() => void operations.openWeekPlanner()}
        onNew={() => operations.openItemEditor(newItemStart(anchor, new Date()))}
        quickAdd={
          <div className={styles.quickAdd}>
            <QuickAddBox
              kind={quickKind}
              now={now}
              inputRef={quickAdd}
              onKindChange={setQuickKind}
              onAdd={operations.quickAddCalendar}
            />
            <Button
              className={styles.planToggle}
              icon={ListTodo}
              aria-expanded={planOpen}
              data-open={planOpen || undefined}
              onClick={() => setPlanOpen(!planOpen)}
            >
              To plan
            </Button>
          </div>
        }
      />
      <div className={styles.body} data-plan-open={planOpen || undefined}>
        <div className={styles.main} data-tour="calendar">
          {view === 'month' ? (
            <CalendarMonthGrid
              {...maps}
              days={days}
              anchor={anchor}
              now={today}
              onPickDay={openCalendarDay}
              onItemClick={openCalendarItem}
              onDropExternal={operations.dropOnCalendar}
            />
          ) : view === 'agenda' ? (
            <CalendarAgenda
              {...maps}
              days={days}
              now={today}
              onItemClick={openCalendarItem}
              onPickDay={openCalendarDay}
            />
          ) : (
            <CalendarTimeGrid
              {...maps}
              days={days}
              workStart={workStart}
              workEnd={workEnd}
              now={now}
              onCreateRange={operations.openItemEditor}
              onMoveItem={operations.moveCalendarItem}
              onResizeItem={operations.resizeCalendarItem}
              onDropExternal={operations.dropOnCalendar}
              onItemClick={openCalendarItem}
              onDayHeaderClick={openCalendarDay}
              onDayMenu={openDayMenu}
            />
          )}
        </div>
        <CalendarSidebar
          lateTasks={layers.tasks === false ? none : late}
          openTasks={layers.tasks === false ? none : open}
          openSteps={layers.goals === false ? none : steps}
          nextUp={upcoming}
          nearestGoal={goal}
          showPlanPrompt={showPlanPrompt(now, dismissedWeek)}
          onPlanWeek={operations.openWeekPlanner}
          onDismissPrompt={() => setPlannedWeek(planWeekKey())}
          onFindTime={operations.findTimeFor}
          onItemClick={openCalendarItem}
        />
      </div>
      {popover && content && <CalendarItemPopover {...content} rect={popover.rect} onClose={closePopover} />}
      <CalendarItemEditor
        isOpen={editor !== null}
        initial={editor}
        onClose={() => setEditor(null)}
        onSave={(values) => editor && void operations.saveCalendarItem(editor, values)}
        onDelete={() =>
          editor?.event && void operations.deleteEventWithRepeatChoice(editor.event, editor.occurrence)
        }
      />
      <WeekPlannerWizard
        isOpen={planner.open}
        lookBack={planner.lookBack}
        candidates={candidates}
        placeAll={operations.placeAll}
        onApply={operations.applyWeekPlan}
        onClose={() => setPlanner((shown) => ({ ...shown, open: false }))}
      />
    </div>
  )
}
