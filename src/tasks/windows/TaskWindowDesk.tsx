/*
 * Connects the window state of a `WindowDesk` with the tasks and draws the open windows and the
 * dock. Tasks are grouped once by window name, and both the windows and the dock look up their
 * share there. A hidden marker stays in the page to find the scrolling element around it, whose
 * place sets the upper limit for windows and the span of the dock. Moving, closing and restoring
 * go through `desk`, changes to tasks through the task store.
 */
import { useLayoutEffect, useMemo, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { useStore } from 'zustand'
import { groupRows } from '@/store/groupRows.ts'
import type { Anchor } from '@/ui/menus/ActionMenu.tsx'
import { defaultCategoryIcon, focusWindowName, type TaskCategory } from '../categories/categories.ts'
import { isInTodayFocus, isTaskDone, type Task } from '../task.ts'
import { useTasks } from '../tasksStore.tsx'
import { CategoryTaskWindow } from './CategoryTaskWindow.tsx'
import { defaultPosition, defaultSize, focusWindow, type WindowSize } from './deskRules.ts'
import { MinimizedWindowDock, type DockItem } from './MinimizedWindowDock.tsx'
import type { TaskRowActions } from './taskRow.ts'
import styles from './TaskWindowDesk.module.css'
import type { WindowDesk } from './windowDesk.ts'

export type TaskWindowDeskProps = {
  /**
   * The measuring effect depends on it, so the same object should be passed on every draw.
   */
  readonly desk: WindowDesk
  readonly tasks: readonly Task[]
  /**
   * May lack a name that is still in the dock; such an item gets the default icon.
   */
  readonly categoriesByName: ReadonlyMap<string, TaskCategory>
  readonly now: Date
  readonly onAddTask: (categoryName: string) => void
  readonly onTaskMenu: (task: Task, anchor: Anchor) => void
}

/**
 * One shared array, so a window without tasks gets the same reference on each draw and memoised
 * parts see no change.
 */
const noTasks: readonly Task[] = []

/** The nearest element above the page that scrolls, or the one in which the page stands. */
function findScroller(start: HTMLElement): HTMLElement {
  // Goes by the computed style, so overflow set in a stylesheet counts too. The body itself is not
  // tested.
  for (
    let element = start.parentElement;
    element && element !== document.body;
    element = element.parentElement
  )
    if (/auto|scroll/.test(getComputedStyle(element).overflowY)) return element
  return start
}

/**
 * `left` and `width` describe the page, on which the dock is laid out; `room` is the whole browser
 * window, passed on to the task windows.
 */
type Area = { readonly left: number; readonly width: number; readonly room: WindowSize }
const readArea = (scroller?: HTMLElement): Area => {
  const room = { width: window.innerWidth, height: window.innerHeight }
  const rect = scroller?.getBoundingClientRect()
  // With no element given, the area spans the browser window. React calls it that way for the
  // first state, before the marker exists.
  return { left: rect?.left ?? 0, width: rect?.width ?? room.width, room }
}

/** Where the page stands: windows stay below its top edge and the dock in its middle. */
function usePageArea(desk: WindowDesk) {
  const marker = useRef<HTMLSpanElement>(null)
  const [area, setArea] = useState(readArea)
  // A layout effect measures before the browser paints, so the dock does not first appear across
  // the full window and then jump.
  useLayoutEffect(() => {
    if (!marker.current) return
    const scroller = findScroller(marker.current)
    const measure = () => {
      // The top edge has to be set before `clampAll`, which pulls windows back to within the
      // limits.
      desk.setTop(scroller.getBoundingClientRect().top)
      desk.clampAll()
      setArea(readArea(scroller))
    }
    measure()
    // The observer notices when the page changes size by itself, for instance beside a resized
    // panel; the window event covers changes of the browser window that leave the element's size
    // alone.
    const observer = new ResizeObserver(measure)
    observer.observe(scroller)
    window.addEventListener('resize', measure)
    return () => {
      observer.disconnect()
      window.removeEventListener('resize', measure)
    }
  }, [desk])
  return { marker, area }
}

/**
 * Tasks without a category are grouped under the empty name. The focus window's list is set last
 * and picks from all tasks, so a task of today's focus stands both there and under its category. A
 * category of the same name would have its group replaced.
 */
const tasksByWindow = (tasks: readonly Task[], now: Date): ReadonlyMap<string, readonly Task[]> =>
  groupRows(tasks, ({ category }) => category ?? '').set(
    focusWindowName,
    tasks.filter((task) => isInTodayFocus(task, now)),
  )

/** The floating windows and the dock. They stand in the body, so that neither blur nor scrolling reaches them. */
export function TaskWindowDesk({
  desk,
  tasks,
  categoriesByName,
  now,
  onAddTask,
  onTaskMenu,
}: TaskWindowDeskProps) {
  const { windows, minimized, positions, sizes, origin, opened, isBlurred } = useStore(desk.state)
  const { updateTaskStatus, updateTaskPriority } = useTasks()
  const { marker, area } = usePageArea(desk)
  const tasksOf = useMemo(() => tasksByWindow(tasks, now), [tasks, now])

  // Kept stable between draws, because memoised rows compare this object by reference.
  const actions = useMemo(
    (): TaskRowActions => ({
      setStatus: updateTaskStatus,
      // `void` drops the result, so a caller has nothing to wait for.
      setPriority: (id, priority) => void updateTaskPriority(id, priority),
      openMenu: onTaskMenu,
    }),
    [updateTaskStatus, updateTaskPriority, onTaskMenu],
  )

  const dockItems = useMemo(
    () =>
      minimized.map((name): DockItem => {
        // The focus window is no category, so it is looked up separately. For an unknown name this
        // is `undefined`, and spreading it below adds nothing.
        const known = name === focusWindowName ? focusWindow : categoriesByName.get(name)
        // `filter` makes a new array, so sorting in place leaves the shared group alone. Highest
        // priority comes first and a missing one counts as 0: 1, none, 3 becomes 3, 1, none.
        const open = (tasksOf.get(name) ?? noTasks)
          .filter((task) => !isTaskDone(task))
          .sort((a, b) => (Number(b.priority) || 0) - (Number(a.priority) || 0))
        return { icon: defaultCategoryIcon, ...known, name, open }
      }),
    [minimized, categoriesByName, tasksOf],
  )

  // The marker has to stay outside the portal; in the body it would have no scrolling element of
  // the page above it. A window with no stored position or size falls back to the defaults, and
  // only the one named by `origin` receives the point to grow from.
  return (
    <>
      <span ref={marker} hidden />
      {createPortal(
        <div className={styles.desk}>
          {windows.map((window) => (
            <CategoryTaskWindow
              key={window.name}
              window={window}
              tasks={tasksOf.get(window.name) ?? noTasks}
              now={now}
              desk={desk}
              position={positions[window.name] ?? defaultPosition}
              size={sizes[window.name] ?? defaultSize}
              room={area.room}
              isBlurred={isBlurred}
              originFrom={origin?.name === window.name ? origin : null}
              takesFocus={opened === window.name}
              actions={actions}
              onAddTask={onAddTask}
            />
          ))}
          <div className={styles.dock} style={{ left: area.left, width: area.width }}>
            <MinimizedWindowDock
              items={dockItems}
              onRestore={desk.restoreFrom}
              onClose={desk.closeMinimized}
              blurred={isBlurred}
            />
          </div>
        </div>,
        document.body,
      )}
    </>
  )
}
