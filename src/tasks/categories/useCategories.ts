import { useEffect, useMemo } from 'react'
import { useStored } from '@/store/storedValue.ts'
import type { TaskCategory } from './categories.ts'
import { categoriesValue, categoryList } from './categoryList.ts'
import type { Task } from '../task.ts'

export type CategoriesState = {
  readonly categories: readonly TaskCategory[]
  readonly categoriesByName: ReadonlyMap<string, TaskCategory>
  /** False when it could not be kept. */
  readonly addCategory: (category: TaskCategory) => boolean
  /** Also keeps the name from coming back with the tasks that carry it. */
  readonly removeCategory: (name: string) => boolean
  readonly restoreCategory: (category: TaskCategory, index: number) => boolean
}

/** The category list of the page. `areTasksKnown`: the tasks have been read, so what they do not use is unused. */
export function useCategories(tasks: readonly Task[], areTasksKnown: boolean): CategoriesState {
  const [categories] = useStored(categoriesValue)

  useEffect(() => {
    if (!areTasksKnown) return
    categoryList.pruneDefaults(tasks)
    categoryList.addUsedBy(tasks)
  }, [tasks, areTasksKnown])

  return useMemo(
    () => ({
      categories,
      categoriesByName: new Map(categories.map((category) => [category.name, category])),
      addCategory: categoryList.add,
      removeCategory: categoryList.remove,
      restoreCategory: categoryList.restore,
    }),
    [categories],
  )
}
