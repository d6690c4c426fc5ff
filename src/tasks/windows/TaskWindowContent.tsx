/*
 * Fills a task window with its toolbar, the tasks in the chosen view and a footer. View, sort
 * order and filters come from preferences kept under the window's title, while the search text
 * lives only in this component. Both feed `useVisibleTasks`, whose result goes to the board, the
 * cards or the list and also to the footer. Changes to tasks leave through `actions` and return as
 * a new `tasks` prop.
 */
import { memo, useMemo, useState } from 'react'
import { countLabel } from '@/dates/dates.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Inbox, Plus, SlidersHorizontal } from '@/ui/icons/icons.tsx'
import { useHeldPlaces } from '@/ui/page/useHeldPlaces.ts'
import { formatMinutes, isTaskDone, totalEstimate, type Task } from '../task.ts'
import { filterTasks, sortTasks, taskSortOptions, type TaskSortKey } from '../taskRules.ts'
import { TaskBoard } from './TaskBoard.tsx'
import { TaskGrid } from './TaskCards.tsx'
import { TaskListView } from './TaskList.tsx'
import type { TaskPlaces, TaskRowActions } from './taskRow.ts'
import styles from './TaskWindowContent.module.css'
import { clearFilters, filterOf, useTaskWindowPrefs, type TaskWindowPrefs } from './taskWindowPrefs.ts'
import { TaskWindowToolbar } from './TaskWindowToolbar.tsx'
import { ScrollArea } from './Windowed.tsx'

/**
 * Filters and sorts the tasks as `asPlaced` presents them, then answers with the current tasks in
 * that order. So what a row shows can be newer than what decides its place.
 */
function useVisibleTasks(
  tasks: readonly Task[],
  prefs: TaskWindowPrefs,
  query: string,
  now: Date,
  asPlaced: TaskPlaces['asPlaced'],
): readonly Task[] {
  // `asPlaced` is a dependency, so it must become a new function when its answers change;
  // otherwise the old order would stay.
  return useMemo(() => {
    const placed = filterTasks(tasks.map(asPlaced), filterOf(prefs, query), now)
    const real = new Map(tasks.map((task) => [task.id, task]))
    // The lookup relies on `asPlaced` keeping the id of each task; an unknown id would put
    // `undefined` into the list.
    return sortTasks(placed, prefs.sort, prefs.reversed).map(({ id }) => real.get(id)!)
  }, [tasks, prefs, query, now, asPlaced])
}

export type TaskWindowContentProps = {
  /** The window's name. */
  readonly title: string
  /** Of every status. */
  readonly tasks: readonly Task[]
  /**
   * Shared by the filter and the due labels. A new `Date` object filters and sorts again even if
   * it holds the same time.
   */
  readonly now: Date
  readonly showCategory: boolean
  readonly actions: TaskRowActions
  /** Missing where tasks are picked rather than made. */
  readonly onAddTask?: ((categoryName: string) => void) | undefined
  /**
   * Used by the card grid alone.
   */
  readonly width: number
}

/** Everything below the head. It is not drawn again while the window moves. */
export const TaskWindowContent = memo(function TaskWindowContent({
  title,
  tasks,
  now,
  showCategory,
  actions,
  onAddTask,
  width,
}: TaskWindowContentProps) {
  const [prefs, change] = useTaskWindowPrefs(title)
  // Gone when the component unmounts, unlike the preferences.
  const [query, setQuery] = useState('')
  const places = useHeldPlaces(tasks)
  const visible = useVisibleTasks(tasks, prefs, query, now, places.asPlaced)

  // Filters and search text are held apart, and either can be why nothing matches, so both are
  // reset.
  const clear = () => {
    change(clearFilters)
    setQuery('')
  }
  // Clicking the current column turns its order round; another column starts in its normal order.
  // From "due", a click on "due" sets `reversed`, and a click on "priority" then sorts by priority
  // with `reversed` false.
  const sortBy = (sort: TaskSortKey) =>
    change(sort === prefs.sort ? { reversed: !prefs.reversed } : { sort, reversed: false })

  const rows = { tasks: visible, places, now, showCategory, actions }
  // Counts unfinished tasks that pass the filters, so the figure in the footer changes with the
  // search.
  const minutesLeft = totalEstimate(visible.filter((task) => !isTaskDone(task)))
  // Needs an entry in `taskSortOptions` for every key that can be stored; without one this line
  // throws.
  const sortLabel = taskSortOptions.find((option) => option.key === prefs.sort)!.label.toLowerCase()

  // The order of the cases matters. No tasks at all invites adding one; the board comes next and
  // is drawn even when nothing matches; only cards and list show the "No tasks match" text. The
  // key on `ScrollArea` builds a new one when the view changes, so scrolling starts at the top
  // again.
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
        <TaskBoard onMove={actions.setStatus} {...rows} />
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
            <TaskGrid width={width} {...rows} />
          ) : (
            <TaskListView sort={prefs.sort} reversed={prefs.reversed} onSort={sortBy} {...rows} />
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
