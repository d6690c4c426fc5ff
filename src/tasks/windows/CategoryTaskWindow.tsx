/*
 * Draws one category's tasks as a floating window that can be moved, resized, maximized, minimized
 * and closed. It keeps no position or size of its own: pointer moves are turned into calls on the
 * desk, and the new values come back as props. Only the wish for focus and the point it grows from
 * are held here, both fixed at the first render.
 */
import { memo, useLayoutEffect, useRef, useState, type CSSProperties, type PointerEvent } from 'react'
import { classes } from '@/ui/page/classes.ts'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Eye, EyeOff, Maximize2, Minimize2, Minus, Plus, X } from '@/ui/icons/icons.tsx'
import { CategoryIcon } from '../categories/CategoryIcon.tsx'
import { isTaskDone, type Task } from '../task.ts'
import styles from './CategoryTaskWindow.module.css'
import { smallestSize, type Point, type TaskWindowState, type WindowSize } from './deskRules.ts'
import type { TaskRowActions } from './taskRow.ts'
import { TaskWindowContent } from './TaskWindowContent.tsx'
import type { WindowDesk } from './windowDesk.ts'

export type CategoryTaskWindowProps = {
  readonly window: TaskWindowState
  /** Of every status. */
  readonly tasks: readonly Task[]
  readonly now: Date
  readonly desk: WindowDesk
  readonly position: Point
  readonly size: WindowSize
  /** The application window. */
  readonly room: WindowSize
  readonly isBlurred: boolean
  /** Where it grows from when it comes back from the dock. */
  readonly originFrom: Point | null
  /** Opened by the user just now, so the keyboard goes with it. */
  readonly takesFocus: boolean
  readonly actions: TaskRowActions
  readonly onAddTask: (categoryName: string) => void
}

/**
 * Position and total margins in pixels, not a size. A room of 1280 by 800 gives a window of 1240
 * by 640 at 20, 80, which leaves 20 at each side and 80 above and below.
 */
const maximized = { x: 20, y: 80, width: 40, height: 160 }

/** Follows the pointer until it is released, wherever that is. */
function followPointer(onMove: (event: globalThis.PointerEvent) => void): void {
  // Takes away all three listeners, itself included. A cancelled pointer sends no pointerup, so
  // without pointercancel the window would go on following later moves.
  const end = () => {
    window.removeEventListener('pointermove', onMove)
    window.removeEventListener('pointerup', end)
    window.removeEventListener('pointercancel', end)
  }
  window.addEventListener('pointermove', onMove)
  window.addEventListener('pointerup', end)
  window.addEventListener('pointercancel', end)
}

/** Focus comes with a window that the user opens and goes back to where it was when that window closes. */
function useFocusVisit(takesFocus: boolean) {
  const element = useRef<HTMLElement>(null)
  // Keeps the first value, so a later change of the prop neither steals the focus nor runs the
  // cleanup early.
  const [isWanted] = useState(takesFocus)
  useLayoutEffect(() => {
    // Held in a variable for the cleanup, because the ref may already be cleared when that runs.
    const box = element.current
    if (!isWanted || !box) return
    // Must be read before the focus moves, or it would name this window itself.
    const before = document.activeElement
    box.focus({ preventScroll: true })
    return () => {
      // Focus goes back only if it is still inside the closing window; when the user has moved on
      // to something else, it stays there.
      if (box.contains(document.activeElement) && before instanceof HTMLElement)
        before.focus({ preventScroll: true })
    }
  }, [isWanted])
  return element
}

export const CategoryTaskWindow = memo(function CategoryTaskWindow({
  window: { name, icon, hue, type, zIndex, isMaximized = false },
  tasks,
  now,
  desk,
  position,
  size,
  room,
  isBlurred,
  originFrom,
  takesFocus,
  actions,
  onAddTask,
}: CategoryTaskWindowProps) {
  // A focus list shows the category of its tasks and offers no way to add one, neither in the head
  // nor in the content.
  const isFocusList = type === 'focus'
  const element = useFocusVisit(takesFocus)
  // The point counts for the first moment only; a later move must not turn the window around it.
  const [origin] = useState(originFrom && { x: originFrom.x - position.x, y: originFrom.y - position.y })
  // The tasks come in every status, so done ones are left out of the number in the head.
  const openCount = tasks.reduce((count, task) => (isTaskDone(task) ? count : count + 1), 0)

  // Position and size from the desk are left alone while maximized, so restoring returns to them.
  const place = isMaximized
    ? {
        x: maximized.x,
        y: maximized.y,
        width: room.width - maximized.width,
        height: room.height - maximized.height,
      }
    : { ...position, ...size }

  const startMoving = (event: PointerEvent) => {
    if (event.button !== 0 || isMaximized) return
    // A press on a control in the head belongs to that control and must not start a drag.
    if ((event.target as Element).closest('button, input, select')) return
    event.preventDefault()
    // Where in the window the pointer took hold, fixed for the whole drag. Pressed at 130, 60 in a
    // window at 100, 50, it is 30, 10; with the pointer at 20, 200 the window goes to x 0 instead
    // of -10, and y 190.
    const offset = { x: event.clientX - position.x, y: event.clientY - position.y }
    followPointer(({ clientX, clientY }) =>
      desk.moveWindow(name, { x: Math.max(0, clientX - offset.x), y: Math.max(0, clientY - offset.y) }),
    )
  }

  const startResizing = (event: PointerEvent) => {
    if (event.button !== 0) return
    event.preventDefault()
    // The top left corner stays put, so the size is the distance from it to the pointer, never
    // below the smallest. At x 100, a pointer at 500 asks for a width of 400.
    followPointer(({ clientX, clientY }) =>
      desk.resizeWindow(name, {
        width: Math.max(smallestSize.width, clientX - position.x),
        height: Math.max(smallestSize.height, clientY - position.y),
      }),
    )
  }

  const style: CSSProperties = {
    translate: `${place.x}px ${place.y}px`,
    width: place.width,
    height: place.height,
    zIndex,
    ...(origin && { transformOrigin: `${origin.x}px ${origin.y}px` }),
  }
  // The window comes to the front in the capture phase, before a press reaches its buttons or
  // rows, so a press anywhere inside raises it.
  return (
    <section
      ref={element}
      role="dialog"
      aria-label={`${name} tasks`}
      tabIndex={-1}
      className={classes(styles.window, origin && styles.restored)}
      style={style}
      onPointerDownCapture={() => desk.bringToFront(name)}
    >
      <div className={`row ${styles.head}`} onPointerDown={startMoving}>
        <div className={styles.controls}>
          <WindowButton label="Close" icon={X} onClick={() => desk.closeWindow(name)} />
          <WindowButton label="Minimize" icon={Minus} onClick={() => desk.minimizeWindow(name)} />
          <WindowButton
            label={isMaximized ? 'Restore' : 'Maximize'}
            icon={isMaximized ? Minimize2 : Maximize2}
            onClick={() => desk.toggleMaximize(name)}
          />
        </div>
        <CategoryIcon value={icon} name={name} hue={hue} size={30} />
        <h2 className={styles.title} title={name}>
          {name}
        </h2>
        <span className={`caption ${styles.open}`}>{openCount} open</span>
        <IconButton
          size="sm"
          icon={isBlurred ? Eye : EyeOff}
          label={isBlurred ? 'Show the page behind' : 'Blur the page behind'}
          aria-pressed={isBlurred}
          onClick={desk.toggleBlur}
        />
        {!isFocusList && (
          <Button size="sm" icon={Plus} onClick={() => onAddTask(name)}>
            Add task
          </Button>
        )}
      </div>
      <TaskWindowContent
        title={name}
        tasks={tasks}
        now={now}
        showCategory={isFocusList}
        actions={actions}
        onAddTask={isFocusList ? undefined : onAddTask}
        width={place.width}
      />
      {!isMaximized && <div className={styles.resize} onPointerDown={startResizing} />}
    </section>
  )
})

function WindowButton({
  label,
  icon: Icon,
  onClick,
}: {
  readonly label: string
  readonly icon: typeof X
  readonly onClick: () => void
}) {
  return (
    <button type="button" className={styles.control} title={label} aria-label={label} onClick={onClick}>
      <Icon size={11} strokeWidth={2.5} />
    </button>
  )
}
