import { parseJson, readStored, writeStored } from '@/platform/pageStorage.ts'
import { syncedStore } from '@/platform/syncedState.ts'
import {
  categoriesKey,
  hiddenCategoriesKey,
  loadCategories,
  oldCategoryNamesKey,
  parseCategoryList,
  withCategoriesInUse,
  withCategoryAt,
  withoutUnusedDefaults,
  type TaskCategory,
} from './categories.ts'
import type { Task } from '../task.ts'

type Categories = {
  readonly list: readonly TaskCategory[]
  /** Deleted by the user: tasks that still carry these names do not bring them back. */
  readonly hidden: readonly string[]
}
type TaskNames = readonly Pick<Task, 'category'>[]

export type CategoryList = {
  readonly getList: () => readonly TaskCategory[]
  /** Also follows the stored values, which other PCs and other screens write, for as long as somebody listens. */
  readonly subscribe: (listener: () => void) => () => void
  /** False when there is no room to keep it; the list then stays as it was. */
  readonly add: (category: TaskCategory) => boolean
  readonly remove: (name: string) => void
  readonly restore: (category: TaskCategory, index: number) => void
  /** Adds the categories that tasks bring along. */
  readonly addUsedBy: (tasks: TaskNames) => void
  /** Once on each PC: takes away the built-in categories that nobody has used. */
  readonly pruneDefaults: (tasks: TaskNames) => void
}

const prunedKey = 'task_default_categories_pruned'

function parseNames(text: string | null): readonly string[] {
  const names = parseJson(text)
  return Array.isArray(names) ? names.filter((name): name is string => typeof name === 'string') : []
}

export function createCategoryList(): CategoryList {
  let state: Categories = {
    list: loadCategories(syncedStore.getRaw(categoriesKey), readStored(oldCategoryNamesKey)),
    hidden: parseNames(syncedStore.getRaw(hiddenCategoriesKey)),
  }
  const listeners = new Set<() => void>()
  let isSaving = false

  function show(change: Partial<Categories>): void {
    state = { ...state, ...change }
    for (const listener of listeners) listener()
  }

  function change(next: Partial<Categories>): boolean {
    const before = state
    if ((next.list ?? state.list) === state.list && (next.hidden ?? state.hidden) === state.hidden)
      return true
    show(next)
    isSaving = true
    // The default keeps an empty list from being written over one that is still on its way from the cloud.
    const kept =
      syncedStore.setRaw(categoriesKey, JSON.stringify(state.list), '[]') &&
      syncedStore.setRaw(hiddenCategoriesKey, JSON.stringify(state.hidden), '[]')
    isSaving = false
    if (!kept) show(before)
    return kept
  }

  const unhide = (name: string) =>
    state.hidden.includes(name) ? state.hidden.filter((entry) => entry !== name) : state.hidden

  const stopFollowing: (() => void)[] = []
  function follow(): void {
    stopFollowing.push(
      syncedStore.subscribe(categoriesKey, ({ raw }) => {
        // A missing value left with its user; one that cannot be read changes nothing.
        const list = raw === null ? [] : parseCategoryList(raw)
        if (!isSaving && list) show({ list })
      }),
      syncedStore.subscribe(hiddenCategoriesKey, ({ raw }) => {
        if (!isSaving) show({ hidden: parseNames(raw) })
      }),
    )
  }

  return {
    getList: () => state.list,
    subscribe(listener) {
      if (listeners.size === 0) follow()
      listeners.add(listener)
      return () => {
        listeners.delete(listener)
        if (listeners.size === 0) for (const stop of stopFollowing.splice(0)) stop()
      }
    },
    add: (category) => change({ list: [...state.list, category], hidden: unhide(category.name) }),
    remove: (name) =>
      void change({
        list: state.list.filter((category) => category.name !== name),
        hidden: state.hidden.includes(name) ? state.hidden : [...state.hidden, name],
      }),
    restore: (category, index) =>
      void change({ list: withCategoryAt(state.list, category, index), hidden: unhide(category.name) }),
    addUsedBy: (tasks) => void change({ list: withCategoriesInUse(state.list, tasks, state.hidden) }),
    pruneDefaults(tasks) {
      if (parseJson(readStored(prunedKey)) === true) return
      change({ list: withoutUnusedDefaults(state.list, tasks) })
      writeStored(prunedKey, 'true')
    },
  }
}
