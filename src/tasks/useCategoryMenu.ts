/*
 * Builds the action menu of one category. "Open" hands the whole category to the desk, while "Add
 * task" passes just its name to the dialog opener, as the preselected category. The returned
 * function is a new one on each render.
 */
import type { MenuItem } from '@/ui/ActionMenu.tsx'
import { FolderOpen, Plus } from '@/ui/icons.tsx'
import type { TaskCategory } from './categories.ts'
import type { CategoriesState } from './useCategories.ts'
import type { OpenNewTaskDialog } from './useTaskCreation.ts'
import type { WindowDesk } from './windows/windowDesk.ts'

export type CategoryMenu = (category: TaskCategory) => readonly MenuItem[]

/** What can be done with a category, deleting it included. */
export function useCategoryMenu(
  _categories: CategoriesState,
  desk: WindowDesk,
  openNewTaskDialog: OpenNewTaskDialog,
): CategoryMenu {
  return (category) => [
    { label: 'Open', icon: FolderOpen, onSelect: () => desk.openCategoryWindow(category) },
    { label: 'Add task', icon: Plus, onSelect: () => openNewTaskDialog(category.name) },
  ]
}
