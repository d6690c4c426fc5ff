import { readStoredJson } from '@/platform/pageStorage.ts'
import { textList } from '@/store/parsers.ts'
import { storedValue } from '@/store/storedValue.ts'
import { categoriesFromNames, soundCategories, withCategoryAt, type TaskCategory } from './categories.ts'

export const categoriesValue = storedValue<readonly TaskCategory[]>({
  key: 'task_categories_v2',
  // Older versions kept plain names.
  fallback: categoriesFromNames(readStoredJson('task_categories')),
  parse: soundCategories,
  follows: true,
})

/** Deleted by the user: tasks that still carry these names do not bring them back. The list itself counts for more. */
export const hiddenCategories = storedValue<readonly string[]>({
  key: 'task_categories_hidden_v1',
  fallback: [],
  parse: textList,
  follows: true,
})

/** A new task brings its category back, also from a screen that chooses no category: it must stand on some list. */
export const unhide = (name: string): boolean =>
  hiddenCategories.set((names) => (names.includes(name) ? names.filter((hidden) => hidden !== name) : names))

/** Each answers false when the list could not be kept. */
export const categoryList = {
  add: (category: TaskCategory): boolean =>
    categoriesValue.set((list) => [...list, category]) && unhide(category.name),
  /** Also keeps the name from coming back with the tasks that carry it. */
  remove: (name: string): boolean =>
    hiddenCategories.set((names) => (names.includes(name) ? names : [...names, name])) &&
    categoriesValue.set((list) => list.filter((category) => category.name !== name)),
  restore: (category: TaskCategory, index: number): boolean =>
    categoriesValue.set((list) => withCategoryAt(list, category, index)) && unhide(category.name),
}
