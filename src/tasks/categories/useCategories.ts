import { useEffect, useMemo, useState, useSyncExternalStore } from 'react'
import type { TaskCategory } from './categories.ts'
import { createCategoryList } from './categoryList.ts'
import type { Task } from '../task.ts'

export type CategoriesState = {
  readonly categories: readonly TaskCategory[]
  readonly categoriesByName: ReadonlyMap<string, TaskCategory>
  /** False when there is no room to keep it. */
  readonly addCategory: (category: TaskCategory) => boolean
  /** Also keeps the name from coming back with the tasks that carry it. */
  readonly removeCategory: (name: string) => void
  readonly restoreCategory: (category: TaskCategory, index: number) => void
}

/** The category list of the page. `areTasksKnown`: the tasks have been read, so what they do not use is unused. */
export function useCategories(tasks: readonly Task[], areTasksKnown: boolean): CategoriesState {
  const [list] = useState(createCategoryList)
  const categories = useSyncExternalStore(list.subscribe, list.getList)

  useEffect(() => {
    if (!areTasksKnown) return
    list.pruneDefaults(tasks)
    list.addUsedBy(tasks)
  }, [list, tasks, areTasksKnown])

  return useMemo(
    () => ({
      categories,
      categoriesByName: new Map(categories.map((category) => [category.name, category])),
      addCategory: list.add,
      removeCategory: list.remove,
      restoreCategory: list.restore,
    }),
    [list, categories],
  )
}
