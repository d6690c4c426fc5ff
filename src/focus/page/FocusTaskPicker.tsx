import { useDeferredValue, useMemo, useRef, useState } from 'react'
import { isInTodayFocus, isTaskDone, smartOrder, type Task } from '@/tasks/task.ts'
import choice from '@/tasks/item/TaskChoice.module.css'
import { DueFact, EstimateFact } from '@/tasks/item/TaskFacts.tsx'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { ScrollArea, Windowed } from '@/tasks/windows/Windowed.tsx'
import { CouldNotRead, EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Check, Search, Target } from '@/ui/icons/icons.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { classes } from '@/ui/page/classes.ts'
import { useNow } from '@/ui/page/useNow.ts'
import { useSteadyHeight } from '@/ui/page/useSteadyHeight.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import styles from './FocusTaskPicker.module.css'

const rowHeight = 44

type PickerProps = { readonly onClose: () => void; readonly onPick: (task: Task) => void }

export function FocusTaskPickerDialog({ isOpen, ...props }: PickerProps & { readonly isOpen: boolean }) {
  return isOpen ? <OpenPicker {...props} /> : null
}

function matching(tasks: readonly Task[], search: string): Task[] {
  const query = search.trim().toLowerCase()
  return tasks.filter(
    (task) =>
      !isTaskDone(task) &&
      [task.title, task.description, task.category].filter(Boolean).join(' ').toLowerCase().includes(query),
  )
}

function OpenPicker({ onClose, onPick }: PickerProps) {
  const { tasks, error, refreshTasks } = useTasks()
  const linkedTask = useTimer((timer) => timer.linkedTask)
  const now = useNow()
  const [search, setSearch] = useState('')
  const searchField = useRef<HTMLInputElement>(null)
  const content = useSteadyHeight()
  const query = useDeferredValue(search)
  const groups = useMemo(() => {
    const found = smartOrder(matching(tasks, query))
    return [
      { name: "Today's Focus", tasks: found.filter((task) => isInTodayFocus(task, now)) },
      { name: 'Other tasks', tasks: found.filter((task) => !isInTodayFocus(task, now)) },
    ].filter((group) => group.tasks.length > 0)
  }, [tasks, query, now])

  return (
    <Modal
      isOpen
      onClose={onClose}
      title="What will you focus on?"
      maxWidth={560}
      initialFocus={searchField}
      footer={
        <p className={`hint ${styles.hint}`}>
          The timer starts from the task&apos;s estimate. You can still change it on the dial.
        </p>
      }
    >
      <div ref={content} className={`column ${choice.content}`}>
        <TextInput
          ref={searchField}
          type="search"
          icon={Search}
          placeholder="Search your tasks"
          aria-label="Search your tasks"
          value={search}
          onChange={setSearch}
          onKeyDown={({ key }) => {
            if (key !== 'Enter' || !search.trim()) return
            // The list may be a letter behind.
            const found = smartOrder(matching(tasks, search))
            const first = found.find((task) => isInTodayFocus(task, now)) ?? found[0]
            if (first) onPick(first)
          }}
        />
        {error && tasks.length === 0 ? (
          <CouldNotRead what="Your tasks" onRetry={refreshTasks} />
        ) : (
          groups.length === 0 && (
            <EmptyState
              compact
              title={
                query.trim() ? `No tasks match “${query}”.` : 'No open tasks yet. Add some on the Tasks page.'
              }
            />
          )
        )}
        <ScrollArea className={classes(choice.list, styles.list)}>
          {groups.map((group, index) => (
            <section key={group.name} aria-label={group.name}>
              <h3 className={classes(choice.group, styles.group)}>
                {group.name === "Today's Focus" && <Target size={14} aria-hidden />}
                {group.name}
              </h3>
              <Windowed
                key={`${index} ${query}`}
                items={group.tasks}
                itemHeight={rowHeight}
                draw={(task) => (
                  <button
                    key={task.id}
                    type="button"
                    className={classes(choice.row, styles.row)}
                    data-priority={task.priority ?? 0}
                    aria-current={task.id === linkedTask?.id || undefined}
                    onClick={() => onPick(task)}
                  >
                    {task.id === linkedTask?.id && <Check size={16} className={styles.check} />}
                    <span className={choice.title}>{task.title}</span>
                    <span className={`caption wrap ${choice.facts}`}>
                      {task.category && (
                        <span className={`truncate ${styles.category}`}>{task.category}</span>
                      )}
                      <EstimateFact task={task} />
                      <DueFact task={task} now={now} />
                    </span>
                  </button>
                )}
              />
            </section>
          ))}
        </ScrollArea>
      </div>
    </Modal>
  )
}
