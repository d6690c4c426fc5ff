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
  const byCategory = new Map<string, Task[]>()
  const carried = new Set<string>()
  for (const task of candidates) {
    if (!`${task.title} ${task.description ?? ''}`.toLowerCase().includes(query)) continue
    if (task.category) carried.add(task.category)
    const name = task.category || 'General'
    const group = byCategory.get(name)
    if (group) group.push(task)
    else byCategory.set(name, [task])
  }

  const listed = new Set(categories.map((category) => category.name))
  const unlisted = [...carried]
    .filter((name) => !listed.has(name))
    .map((name): TaskCategory => ({ name, icon: defaultCategoryIcon }))
  return [...categories, ...unlisted].flatMap((category) => {
    const tasks = byCategory.get(category.name)
    return tasks ? [{ category, tasks: smartOrder(tasks) }] : []
  })
}
