import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import { focusSessionLog } from '@/timer/focusSessionService.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { text } from '@/store/parsers.ts'
import { storedValue, useStored } from '@/store/storedValue.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { dialogLayers } from '@/ui/dialogs/dialogLayers.ts'
import { ListTodo } from '@/ui/icons/icons.tsx'
import { isTypingTarget } from '@/ui/page/typingTarget.ts'
import styles from './CalendarPage.module.css'
import { useCalendarOperations } from './calendarOperations.ts'
import { calendarViews, newItemStart, rangeTitle, stepAnchor } from './calendarView.ts'
import type { CalendarItem } from './days/calendarItem.ts'
import { CalendarItemEditor, type EditorInitial } from './editor/ItemEditor.tsx'
import { CalendarHeader } from './header/CalendarHeader.tsx'
import { CalendarItemPopover } from './itemCard/ItemPopover.tsx'
import { planWeekKey } from './planning/planLists.ts'
import { PlanSidebar } from './planning/PlanSidebar.tsx'
import { WeekPlannerWizard, type WeekToPlan } from './planning/WeekPlanner.tsx'
import { QuickAddBox } from './quickAdd/QuickAddBox.tsx'
import { ShownDays } from './ShownDays.tsx'
import { useShownRange } from './useShownRange.ts'

type OpenPopover =
  | { readonly item: CalendarItem; readonly rect: DOMRect; readonly focused: number | null }
  | { readonly day: Date; readonly rect: DOMRect }

/** The first day of the week whose plan is done with. */
const plannedWeek = storedValue<string | null>({
  key: 'calendar_plan_dismissed',
  fallback: null,
  parse: text,
  plainText: true,
  follows: true,
})

export function CalendarPage() {
  const { settings } = useSettings()
  const { workStart, workEnd } = settings.calendar
  const range = useShownRange(settings.general.weekStartsOn)
  const { anchor, setAnchor, view, setView, days, openDay, showDay } = range
  const [revealed, showTime] = useState<Date | null>(null)
  const [revealedIn, setRevealedIn] = useState(view)
  // A grid that opens later begins at its own hour.
  if (revealedIn !== view) {
    setRevealedIn(view)
    showTime(null)
  }
  const [popover, setPopover] = useState<OpenPopover | null>(null)
  const [editor, setEditor] = useState<EditorInitial | null>(null)
  const [planner, setPlanner] = useState<WeekToPlan | null>(null)
  const [dismissedWeek, setPlannedWeek] = useStored(plannedWeek)
  const quickAdd = useRef<HTMLInputElement>(null)
  /** Counts only where the window is too narrow for the grid and the sidebar side by side. */
  const [planOpen, setPlanOpen] = useState(false)

  const operations = useCalendarOperations({
    workStart,
    workEnd,
    showDay,
    showTime,
    openEditor: setEditor,
    openPlanner: setPlanner,
    setPlannedWeek,
  })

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
  const closePopover = useCallback(() => setPopover(null), [])
  const dismissPrompt = useCallback(() => setPlannedWeek(planWeekKey()), [setPlannedWeek])
  const stepCalendarRange = (count: number) => setAnchor(stepAnchor(view, anchor, count))

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.defaultPrevented || dialogLayers.length > 0 || isTypingTarget(event.target)) return
    const key = event.key.toLowerCase()
    if (event.ctrlKey && !event.shiftKey && key === 'z') {
      event.preventDefault()
      if (!event.repeat) void operations.takeBackLast()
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
      : operations.describeDay(popover.day, view === 'day' ? null : openDay))

  return (
    <div className={`column ${styles.page}`}>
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
            <QuickAddBox inputRef={quickAdd} onAdd={operations.quickAddCalendar} />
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
          <ShownDays
            view={view}
            days={days}
            anchor={anchor}
            revealed={revealed}
            operations={operations}
            onItemClick={openCalendarItem}
            onPickDay={openDay}
            onDayMenu={openDayMenu}
          />
        </div>
        <PlanSidebar
          dismissedWeek={dismissedWeek}
          onPlanWeek={operations.openWeekPlanner}
          onDismissPrompt={dismissPrompt}
          onFindTime={operations.findTimeFor}
          onItemClick={openCalendarItem}
        />
      </div>
      {popover && content && <CalendarItemPopover {...content} rect={popover.rect} onClose={closePopover} />}
      <CalendarItemEditor
        isOpen={editor !== null}
        initial={editor}
        onClose={() => setEditor(null)}
        onSave={operations.saveCalendarItem}
        onDelete={operations.deleteEventWithRepeatChoice}
      />
      {planner && (
        <WeekPlannerWizard
          isOpen
          {...planner}
          placeAll={operations.placeAll}
          onApply={operations.applyWeekPlan}
          onClose={() => setPlanner(null)}
        />
      )}
    </div>
  )
}
