import { useMemo } from 'react'
import { isRecord } from '@/platform/pageStorage.ts'
import { storedValue, useStored } from '@/store/storedValue.ts'
import { Kanban, LayoutGrid, List } from '@/ui/icons/icons.tsx'
import { taskSortOptions, type TaskFilter, type TaskSortKey } from '../taskRules.ts'

export const taskWindowViews = [
  { value: 'board', label: 'Board', icon: Kanban },
  { value: 'cards', label: 'Cards', icon: LayoutGrid },
  { value: 'list', label: 'List', icon: List },
] as const
export type TaskWindowView = (typeof taskWindowViews)[number]['value']

/** `boardHides`: the columns of the board already are this filter. */
export const taskWindowFilters = [
  {
    key: 'status',
    label: 'Status',
    boardHides: true,
    options: [
      { value: 'open', label: 'Open' },
      { value: 'all', label: 'All' },
      { value: 'pending', label: 'To do' },
      { value: 'progress', label: 'In progress' },
      { value: 'completed', label: 'Done' },
    ],
  },
  {
    key: 'priority',
    label: 'Priority',
    boardHides: false,
    options: [
      { value: 'any', label: 'Any' },
      { value: 2, label: 'High' },
      { value: 1, label: 'Medium' },
      { value: 0, label: 'Low' },
    ],
  },
  {
    key: 'due',
    label: 'Due',
    boardHides: false,
    options: [
      { value: 'any', label: 'Any' },
      { value: 'overdue', label: 'Overdue' },
      { value: 'today', label: 'Today' },
      { value: 'week', label: 'Next 7 days' },
      { value: 'none', label: 'No date' },
    ],
  },
] as const
type Filters = (typeof taskWindowFilters)[number]
type FilterValues<Key extends Filters['key']> = Extract<Filters, { key: Key }>['options'][number]['value']

export type TaskWindowPrefs = {
  readonly view: TaskWindowView
  readonly sort: TaskSortKey
  readonly reversed: boolean
  readonly status: FilterValues<'status'>
  readonly priority: FilterValues<'priority'>
  readonly due: FilterValues<'due'>
}

export const clearFilters = { status: 'open', priority: 'any', due: 'any' } as const
export const defaultTaskWindowPrefs: TaskWindowPrefs = {
  view: 'board',
  sort: 'smart',
  reversed: false,
  ...clearFilters,
}

/** By the window's name, so a category made again under its old name finds them. */
const allPrefs = storedValue<Readonly<Record<string, unknown>>>({
  key: 'task_window_prefs_v2',
  personal: true,
  fallback: {},
  parse: (stored) => (isRecord(stored) ? stored : undefined),
})

const allowed: { readonly [Key in keyof TaskWindowPrefs]: readonly unknown[] } = {
  view: taskWindowViews.map((view) => view.value),
  sort: taskSortOptions.map((option) => option.key),
  reversed: [true, false],
  status: taskWindowFilters[0].options.map((option) => option.value),
  priority: taskWindowFilters[1].options.map((option) => option.value),
  due: taskWindowFilters[2].options.map((option) => option.value),
}

function prefsOf(all: Readonly<Record<string, unknown>>, name: string): TaskWindowPrefs {
  const stored = Object.hasOwn(all, name) ? all[name] : null
  if (!isRecord(stored)) return defaultTaskWindowPrefs
  const known = Object.entries(allowed).filter(([key, values]) => values.includes(stored[key]))
  return { ...defaultTaskWindowPrefs, ...Object.fromEntries(known.map(([key]) => [key, stored[key]])) }
}

export function useTaskWindowPrefs(
  name: string,
): readonly [TaskWindowPrefs, (change: Partial<TaskWindowPrefs>) => void] {
  const [all, setAll] = useStored(allPrefs)
  const prefs = useMemo(() => prefsOf(all, name), [all, name])
  return [
    prefs,
    (change) => setAll((current) => ({ ...current, [name]: { ...prefsOf(current, name), ...change } })),
  ]
}

export const filterOf = ({ view, status, priority, due }: TaskWindowPrefs, query: string): TaskFilter => ({
  status: view === 'board' ? 'all' : status,
  priority,
  due,
  query,
})

export const countFilters = ({ view, status, priority, due }: TaskWindowPrefs): number =>
  [view !== 'board' && status !== 'open', priority !== 'any', due !== 'any'].filter(Boolean).length
