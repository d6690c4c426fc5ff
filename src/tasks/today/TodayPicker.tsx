import { memo, useCallback, useDeferredValue, useMemo, useRef, useState } from 'react'
import { countLabel } from '@/dates/dates.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Checkbox } from '@/ui/controls/Checkbox.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { Layers, Plus, RotateCcw, Search } from '@/ui/icons/icons.tsx'
import { SavingDialog } from '@/ui/dialogs/SavingDialog.tsx'
import { classes } from '@/ui/page/classes.ts'
import { useSteadyHeight } from '@/ui/page/useSteadyHeight.ts'
import type { TaskCategory } from '../categories/categories.ts'
import { CategoryIcon } from '../categories/CategoryIcon.tsx'
import { formatMinutes, isInTodayFocus, isTaskDone, totalEstimate, type Task } from '../task.ts'
import choice from '../item/TaskChoice.module.css'
import { DueFact, EstimateFact } from '../item/TaskFacts.tsx'
import { planWarning } from '../taskRules.ts'
import styles from './TodayPicker.module.css'
import { todayPickerGroups } from './todayPickerGroups.ts'
import { ScrollArea, Windowed } from '../windows/Windowed.tsx'

export type TodayPickerDialogProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly tasks: readonly Task[]
  readonly categories: readonly TaskCategory[]
  readonly carryOverIds: readonly string[]
  readonly openFocusCount: number
  readonly now: Date
  /** False when they could not be saved; the user has been told. */
  readonly onConfirm: (ids: readonly string[]) => Promise<unknown>
  readonly onCreateTask: () => void
}

const rowHeight = 44

function introText(openFocusCount: number): string {
  if (openFocusCount === 0) return 'Pick only what you can really finish today. Three to five is a good day.'
  return `You have ${countLabel(openFocusCount, 'task')} for today. Pick only what you can really finish.`
}

export function TodayPickerDialog({ isOpen, ...props }: TodayPickerDialogProps) {
  return isOpen ? <OpenTodayPicker {...props} /> : null
}

function OpenTodayPicker({
  onClose,
  tasks,
  categories,
  carryOverIds,
  openFocusCount,
  now,
  onConfirm,
  onCreateTask,
}: Omit<TodayPickerDialogProps, 'isOpen'>) {
  const [search, setSearch] = useState('')
  /** In the order in which they were ticked. */
  const [selected, setSelected] = useState<readonly string[]>([])
  const searchField = useRef<HTMLInputElement>(null)
  const content = useSteadyHeight()

  const candidates = useMemo(
    () => tasks.filter((task) => !isTaskDone(task) && !isInTodayFocus(task, now)),
    [tasks, now],
  )
  const query = useDeferredValue(search)
  const groups = useMemo(
    () => todayPickerGroups(candidates, categories, query),
    [candidates, categories, query],
  )
  const carriedOver = useMemo(() => new Set(carryOverIds), [carryOverIds])
  const toggle = useCallback(
    (id: string) =>
      setSelected((ids) => (ids.includes(id) ? ids.filter((entry) => entry !== id) : [...ids, id])),
    [],
  )

  // A task that was finished or deleted while the dialog is open is no longer picked.
  const picked = useMemo(() => {
    const byId = new Map(candidates.map((task) => [task.id, task]))
    return selected.flatMap((id) => byId.get(id) ?? [])
  }, [candidates, selected])
  const estimate = totalEstimate(picked)
  const warning = planWarning({ openFocusCount, selectedTasks: picked, now })

  return (
    <SavingDialog
      isOpen
      onClose={onClose}
      holds={selected}
      title="Choose today's tasks"
      className={styles.dialog}
      initialFocus={searchField}
      aside={
        <div className={styles.summary}>
          {warning && (
            <p role="status" className={`row ${styles.warning}`}>
              <Layers size={15} />
              {warning}
            </p>
          )}
          {picked.length} selected{estimate > 0 && ` · about ${formatMinutes(estimate)}`}
        </div>
      }
      saveLabel={`Add to today${picked.length > 0 ? ` (${picked.length})` : ''}`}
      canSave={picked.length > 0}
      onSave={() => onConfirm(picked.map((task) => task.id))}
    >
      <div ref={content} className={`column ${choice.content}`}>
        <p className={styles.intro}>{introText(openFocusCount)}</p>
        <TextInput
          ref={searchField}
          type="search"
          icon={Search}
          placeholder="Search your tasks"
          aria-label="Search your tasks"
          value={search}
          onChange={setSearch}
        />
        {groups.length === 0 ? (
          <NothingToPick
            query={candidates.length > 0 ? query.trim() : null}
            hasOpenTasks={openFocusCount > 0}
            onCreateTask={onCreateTask}
          />
        ) : (
          <ScrollArea className={classes(choice.list, styles.list)}>
            {groups.map((group) => (
              <section key={group.category.name} aria-label={group.category.name}>
                <h4 className={classes(choice.group, styles.group)}>
                  <CategoryIcon category={group.category} size={22} />
                  <span className="truncate">{group.category.name}</span>
                  <small className="caption">{group.tasks.length}</small>
                </h4>
                <Windowed
                  items={group.tasks}
                  itemHeight={rowHeight}
                  draw={(task) => (
                    <PickerRow
                      key={task.id}
                      task={task}
                      now={now}
                      isSelected={selected.includes(task.id)}
                      isCarriedOver={carriedOver.has(task.id)}
                      onToggle={toggle}
                    />
                  )}
                />
              </section>
            ))}
          </ScrollArea>
        )}
      </div>
    </SavingDialog>
  )
}

/** `query` is null when there is no task to look for. */
function NothingToPick({
  query,
  hasOpenTasks,
  onCreateTask,
}: {
  readonly query: string | null
  readonly hasOpenTasks: boolean
  readonly onCreateTask: () => void
}) {
  if (query !== null) return <EmptyState compact title={`No tasks match “${query}”.`} />
  return (
    <EmptyState
      compact
      title={hasOpenTasks ? "Every open task is already in today's focus." : 'No task is open.'}
      action={
        <Button icon={Plus} onClick={onCreateTask}>
          New task
        </Button>
      }
    />
  )
}

const PickerRow = memo(function PickerRow({
  task,
  now,
  isSelected,
  isCarriedOver,
  onToggle,
}: {
  readonly task: Task
  readonly now: Date
  readonly isSelected: boolean
  readonly isCarriedOver: boolean
  readonly onToggle: (id: string) => void
}) {
  return (
    <div className={choice.row} data-priority={task.priority ?? 0}>
      <Checkbox className={styles.check} checked={isSelected} onChange={() => onToggle(task.id)}>
        <span className={choice.title}>{task.title}</span>
        <span className={`caption wrap ${choice.facts}`}>
          {isCarriedOver && (
            <span className={`inline ${styles.carried}`}>
              <RotateCcw size={12} />
              From your last list
            </span>
          )}
          <EstimateFact task={task} />
          <DueFact task={task} now={now} />
        </span>
      </Checkbox>
    </div>
  )
})
