import { groupRows } from '@/store/groupRows.ts'
import { defaultCategoryIcon, type TaskCategory } from '../categories/categories.ts'
import { smartOrder, type Task } from '../task.ts'

export type PickerGroup = { readonly category: TaskCategory; readonly tasks: readonly Task[] }

/**
 * Tasks that contain the text, under the categories of the list and then under those that are only on tasks. Tasks
 * without a category stand under "General" if there is such a group.
 */
export function todayPickerGroups(
  candidates: readonly Task[],
  categories: readonly TaskCategory[],
  search: string,
): PickerGroup[] {
  const query = search.trim().toLowerCase()
  const found = candidates.filter((task) =>
    `${task.title} ${task.description ?? ''}`.toLowerCase().includes(query),
  )
  const byCategory = groupRows(found, (task) => task.category || 'General')

  const listed = new Set(categories.map((category) => category.name))
  const unlisted = [...new Set(found.flatMap((task) => task.category || []))]
    .filter((name) => !listed.has(name))
    .map((name): TaskCategory => ({ name, icon: defaultCategoryIcon }))
  return [...categories, ...unlisted].flatMap((category) => {
    const tasks = byCategory.get(category.name)
    return tasks ? [{ category, tasks: smartOrder(tasks) }] : []
  })
}
