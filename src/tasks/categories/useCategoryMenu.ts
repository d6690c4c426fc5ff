/*
 * Builds the menu of a category and carries out its deletion, which takes one of three ways. An
 * empty category goes at once and can be brought back with Undo. One with tasks is deleted after a
 * question, or its tasks are first moved to another category. All three end in `remove`, which
 * takes the name off the list and then closes the windows that belong to it.
 */
import { countLabel } from '@/dates/dates.ts'
import type { MenuItem } from '@/ui/menus/ActionMenu.tsx'
import { useConfirm } from '@/ui/dialogs/confirm.tsx'
import { FolderOpen, Plus, Trash2 } from '@/ui/icons/icons.tsx'
import { succeeds } from '@/store/succeeds.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import type { TaskCategory } from './categories.ts'
import { categoryList } from './categoryList.ts'
import type { Task } from '../task.ts'
import { useTasks } from '../tasksStore.tsx'
import type { CategoriesState } from './useCategories.ts'
import type { OpenNewTaskDialog } from '../capture/useTaskCreation.ts'
import type { WindowDesk } from '../windows/windowDesk.ts'

export type CategoryMenu = (category: TaskCategory) => readonly MenuItem[]

/** What can be done with a category, deleting it included. */
export function useCategoryMenu(
  { categories }: CategoriesState,
  desk: WindowDesk,
  openNewTaskDialog: OpenNewTaskDialog,
): CategoryMenu {
  const { tasks, updateTasks } = useTasks()
  const confirm = useConfirm()
  const toast = useToast()

  /** False when the list could not be kept, which the user has been told. */
  const remove = (name: string): boolean => {
    // The list comes first: when it could not be kept, the windows stay open, and callers stop
    // before they announce a deletion.
    if (!categoryList.remove(name)) return false
    desk.closeWindow(name)
    desk.closeMinimized(name)
    return true
  }

  const moveAndRemove = async (name: string, moved: readonly Task[], target: string) => {
    const ids = moved.map((task) => task.id)
    // The tasks move before the category goes, so a failed move leaves both as they were. If the
    // removal fails after that, the tasks stay in the target.
    if (!(await succeeds(updateTasks(ids, { category: target }))) || !remove(name)) return
    toast?.showToast(`${countLabel(moved.length, 'task')} moved to ${target}. "${name}" deleted.`, 'success')
  }

  const deleteCategory = async (category: TaskCategory) => {
    const { name } = category
    const inside = tasks.filter((task) => task.category === name)
    if (inside.length === 0) {
      // The place has to be looked up before the removal; Undo hands it back so that the category
      // can return there.
      const index = categories.findIndex((entry) => entry.name === name)
      if (!remove(name)) return
      await changeWithUndo({
        message: `Category "${name}" deleted.`,
        // The removal has already happened above, because its failure must prevent the toast. What
        // is left for this call is the message and the way back.
        change: () => undefined,
        restore: () => categoryList.restore(category, index),
      })
      return
    }

    const others = categories.filter((entry) => entry.name !== name)
    const count =
      inside.length === 1 ? '1 task is in it. It keeps' : `${inside.length} tasks are in it. They keep`
    const isConfirmed = await confirm({
      title: `Delete “${name}”?`,
      body: `${count} the details, but won't be listed under a category.`,
      tone: 'danger',
      confirmLabel: 'Delete category',
      cancelLabel: 'Keep it',
      alternative:
        others.length === 0
          ? null
          : {
              label: 'Move tasks and delete',
              choiceLabel: 'Move tasks to',
              choicePlaceholder: 'Choose a category',
              choices: others.map((entry) => ({ value: entry.name, label: entry.name })),
              // An empty choice does nothing.
              onSelect: (target) => target && moveAndRemove(name, inside, target),
            },
    })
    // Nothing here writes to the tasks, so they are left as they are.
    if (!isConfirmed || !remove(name)) return
    toast?.showToast(`Category "${name}" deleted`, 'success')
  }

  return (category) => [
    { label: 'Open', icon: FolderOpen, onSelect: () => desk.openCategoryWindow(category) },
    { label: 'Add task', icon: Plus, onSelect: () => openNewTaskDialog(category.name) },
    'divider',
    { label: 'Delete category', icon: Trash2, danger: true, onSelect: () => void deleteCategory(category) },
  ]
}
