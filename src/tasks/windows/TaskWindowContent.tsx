import { memo, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { countLabel } from '@/dates/dates.ts'
import { succeeds } from '@/store/succeeds.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Inbox, Plus, SlidersHorizontal } from '@/ui/icons/icons.tsx'
import { useLatest } from '@/ui/page/useLatest.ts'
import {
  formatMinutes,
  isTaskDone,
  totalEstimate,
  truncateText,
  type Task,
  type TaskStatus,
} from '../task.ts'
import { filterTasks, sortTasks, taskSortOptions, type TaskSortKey } from '../taskRules.ts'
import { TaskBoard } from './TaskBoard.tsx'
import { TaskGrid } from './TaskCards.tsx'
import { TaskListView } from './TaskList.tsx'
import type { TaskRowActions } from './taskRow.ts'
import styles from './TaskWindowContent.module.css'
import { clearFilters, filterOf, useTaskWindowPrefs, type TaskWindowPrefs } from './taskWindowPrefs.ts'
import { TaskWindowToolbar } from './TaskWindowToolbar.tsx'
import { ScrollArea } from './Windowed.tsx'

/** How long a ticked task stays where it was. */
const leavingMs = 320
const nobody: ReadonlyMap<string, TaskStatus> = new Map()

/** Tasks that were just completed, with the status under which they are still listed. */
function useLeaving() {
  const [leaving, setLeaving] = useState(nobody)
  const timers = useRef(new Set<number>())
  useEffect(() => {
    const running = timers.current
    return () => running.forEach((timer) => window.clearTimeout(timer))
  }, [])

  const hold = useCallback((task: Task) => {
    setLeaving((latest) => new Map(latest).set(task.id, task.status))
    const timer = window.setTimeout(() => {
      timers.current.delete(timer)
      setLeaving((latest) => {
        const rest = new Map(latest)
        rest.delete(task.id)
        return rest
      })
    }, leavingMs)
    timers.current.add(timer)
  }, [])
  return { leaving, hold }
}

/** A completed task takes its leave; where it is out of sight afterwards, a toast brings it back. */
function useRowActions(
  given: TaskRowActions,
  tasks: readonly Task[],
  hidesDone: boolean,
  hold: (task: Task) => void,
): TaskRowActions {
  const latest = useLatest({ tasks, hidesDone })
  return useMemo(
    () => ({
      ...given,
      setStatus(id, status) {
        const { tasks, hidesDone } = latest.current
        const task = tasks.find((entry) => entry.id === id)
        if (!task || status !== 'completed') return given.setStatus(id, status)
        hold(task)
        if (!hidesDone) return given.setStatus(id, status)
        return succeeds(
          changeWithUndo({
            message: `Done: ${truncateText(task.title, 32)}.`,
            type: 'success',
            change: () => given.setStatus(id, status),
            restore: () => given.setStatus(id, task.status),
          }),
        )
      },
    }),
    [given, latest, hold],
  )
}

function useVisibleTasks(
  tasks: readonly Task[],
  prefs: TaskWindowPrefs,
  query: string,
  now: Date,
  leaving: ReadonlyMap<string, TaskStatus>,
): readonly Task[] {
  return useMemo(() => {
    const filter = filterOf(prefs, query)
    if (leaving.size === 0) return sortTasks(filterTasks(tasks, filter, now), prefs.sort, prefs.reversed)
    const real = new Map(tasks.map((task) => [task.id, task]))
    const asBefore = tasks.map((task) => {
      const status = leaving.get(task.id)
      return status ? { ...task, status } : task
    })
    const shown = sortTasks(filterTasks(asBefore, filter, now), prefs.sort, prefs.reversed)
    return shown.map((task) => real.get(task.id) ?? task)
  }, [tasks, prefs, query, now, leaving])
}

export type TaskWindowContentProps = {
  /** The window's name. */
  readonly title: string
  /** Of every status. */
  readonly tasks: readonly Task[]
  readonly now: Date
  readonly showCategory: boolean
  readonly actions: TaskRowActions
  /** Missing where tasks are picked rather than made. */
  readonly onAddTask?: ((categoryName: string) => void) | undefined
  readonly width: number
}

/** Everything below the head. It is not drawn again while the window moves. */
export const TaskWindowContent = memo(function TaskWindowContent({
  title,
  tasks,
  now,
  showCategory,
  actions: given,
  onAddTask,
  width,
}: TaskWindowContentProps) {
  const [prefs, change] = useTaskWindowPrefs(title)
  const [query, setQuery] = useState('')
  const { leaving, hold } = useLeaving()
  const visible = useVisibleTasks(tasks, prefs, query, now, leaving)

  const hidesDone = prefs.view !== 'board' && prefs.status !== 'all' && prefs.status !== 'completed'
  const actions = useRowActions(given, tasks, hidesDone, hold)

  const clear = () => {
    change(clearFilters)
    setQuery('')
  }
  const sortBy = (sort: TaskSortKey) =>
    change(sort === prefs.sort ? { reversed: !prefs.reversed } : { sort, reversed: false })

  const row = { now, showCategory, actions }
  const minutesLeft = totalEstimate(visible.filter((task) => !isTaskDone(task)))
  const sortLabel = taskSortOptions.find((option) => option.key === prefs.sort)!.label.toLowerCase()

  return (
    <>
      <TaskWindowToolbar
        prefs={prefs}
        onChange={change}
        query={query}
        onQueryChange={setQuery}
        onClear={clear}
      />
      {tasks.length === 0 ? (
        <EmptyState
          className={styles.empty}
          icon={Inbox}
          title="Nothing here yet"
          text={`Add the first task to ${title}.`}
          action={
            onAddTask && (
              <Button icon={Plus} onClick={() => onAddTask(title)}>
                Add task
              </Button>
            )
          }
        />
      ) : prefs.view === 'board' ? (
        <TaskBoard tasks={visible} leaving={leaving} onMove={given.setStatus} {...row} />
      ) : visible.length === 0 ? (
        <EmptyState
          className={styles.empty}
          icon={SlidersHorizontal}
          title="No tasks match"
          text="Try a different filter or search."
          action={<Button onClick={clear}>Clear filters</Button>}
        />
      ) : (
        <ScrollArea key={prefs.view} className={styles.scroll}>
          {prefs.view === 'cards' ? (
            <TaskGrid tasks={visible} leaving={leaving} width={width} {...row} />
          ) : (
            <TaskListView
              tasks={visible}
              leaving={leaving}
              sort={prefs.sort}
              reversed={prefs.reversed}
              onSort={sortBy}
              {...row}
            />
          )}
        </ScrollArea>
      )}
      {tasks.length > 0 && (
        <footer className={`caption ${styles.foot}`}>
          <span>
            {countLabel(visible.length, 'task')}
            {minutesLeft > 0 && ` · about ${formatMinutes(minutesLeft)} of work left`}
          </span>
          <span>
            Sorted by {sortLabel}
            {prefs.reversed && ' (reversed)'}
          </span>
        </footer>
      )}
    </>
  )
})
