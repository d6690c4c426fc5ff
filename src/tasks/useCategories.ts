/*
 * Holds the task categories of the page and the ways to change them. The list is read once from
 * storage, then combined with the tasks to give the categories that callers see; the map by name
 * is built from that combined result. The callbacks change only the list, and the rest follows
 * from it.
 */
import { useCallback, useMemo, useState } from 'react'
import { readStored } from '@/platform/pageStorage.ts'
import { syncedStore } from '@/platform/syncedState.ts'
import {
  categoriesKey,
  loadCategories,
  oldCategoryNamesKey,
  withCategoriesInUse,
  withCategoryAt,
  type TaskCategory,
} from './categories.ts'
import type { Task } from './task.ts'

export type CategoriesState = {
  readonly categories: readonly TaskCategory[]
  readonly categoriesByName: ReadonlyMap<string, TaskCategory>
  readonly addCategory: (category: TaskCategory) => void
  /** Also keeps the name from coming back with the tasks that carry it. */
  readonly removeCategory: (name: string) => void
  readonly restoreCategory: (category: TaskCategory, index: number) => void
}

export function useCategories(tasks: readonly Task[], _loading: boolean): CategoriesState {
  // The function form makes the storage read happen on the first render only.
  const [list, setCategories] = useState<readonly TaskCategory[]>(() =>
    loadCategories(syncedStore.getRaw(categoriesKey), readStored(oldCategoryNamesKey)),
  )
  const categories = useMemo(() => withCategoriesInUse(list, tasks, []), [list, tasks])

  // The updater form works on the latest list, so the callback needs no dependencies and keeps its
  // identity.
  const restoreCategory = useCallback(
    (category: TaskCategory, index: number) => setCategories((list) => withCategoryAt(list, category, index)),
    [],
  )
  const addCategory = useCallback(
    (category: TaskCategory) => setCategories((list) => [...list, category]),
    [],
  )
  const removeCategory = useCallback(
    (name: string) => setCategories((list) => list.filter((category) => category.name !== name)),
    [],
  )
  // If two categories share a name, the later one wins in the map.
  const categoriesByName = useMemo(
    () => new Map(categories.map((category) => [category.name, category])),
    [categories],
  )
  return { categories, categoriesByName, addCategory, removeCategory, restoreCategory }
}
