import { useMemo, useState } from 'react'
import { useStored } from '@/store/storedValue.ts'
import { withCategoriesInUse, type TaskCategory } from './categories.ts'
import { categoriesValue, hiddenCategories } from './categoryList.ts'
import type { Task } from '../task.ts'

export type CategoriesState = {
  readonly categories: readonly TaskCategory[]
  readonly categoriesByName: ReadonlyMap<string, TaskCategory>
}

/**
 * The stored list, and behind it the names that tasks bring along. Those are never stored: a task may arrive from
 * another PC before its category does, and the plain stand-in would replace the real one everywhere.
 */
export function useCategories(tasks: readonly Task[]): CategoriesState {
  const [stored] = useStored(categoriesValue)
  const [hidden] = useStored(hiddenCategories)
  // The oldest first, and none goes with its last task while the user looks at it.
  const [brought, setBrought] = useState<readonly TaskCategory[]>([])
  const withNew = useMemo(() => withCategoriesInUse(brought, tasks.toReversed(), []), [brought, tasks])
  if (withNew !== brought) setBrought(withNew)
  const categories = useMemo(
    () =>
      withCategoriesInUse(
        stored,
        withNew.map(({ name }) => ({ category: name })),
        hidden,
      ),
    [stored, withNew, hidden],
  )

  return useMemo(
    () => ({
      categories,
      categoriesByName: new Map(categories.map((category) => [category.name, category])),
    }),
    [categories],
  )
}
