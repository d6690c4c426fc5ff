/*
 * Supplies the props for the capture bar and for the two dialogs that make tasks and categories,
 * along with the functions that open them. Both dialogs are given as closed and the callbacks have
 * no effect; only the categories passed in shape the result, as the choices on offer and as the
 * flag for a first category.
 */
import type { CategoriesState } from './useCategories.ts'
import type { NewCategoryDialogProps } from './NewCategoryDialog.tsx'
import type { NewTaskDialogProps } from './NewTaskDialog.tsx'
import type { QuickCaptureBarProps } from './QuickCapture.tsx'

export type OpenNewTaskDialog = (category?: string, options?: { readonly toToday?: boolean }) => void

export type TaskCreation = {
  /** Asks for a category first when there is none. */
  readonly openNewTaskDialog: OpenNewTaskDialog
  readonly openNewCategoryDialog: () => void
  readonly quickCapture: QuickCaptureBarProps
  readonly newTaskDialog: NewTaskDialogProps
  readonly newCategoryDialog: NewCategoryDialogProps
}

/**
 * Shared by the callbacks that return nothing, so their identity stays the same between renders
 * although the object around them is rebuilt.
 */
const nothing = () => undefined

/** Everything that makes tasks and categories on the tasks page: the capture bar, both dialogs and their order. */
export function useTaskCreation({ categories }: CategoriesState): TaskCreation {
  return {
    openNewTaskDialog: nothing,
    openNewCategoryDialog: nothing,
    quickCapture: {
      categories,
      category: '',
      onCategoryChange: nothing,
      onSubmit: () => Promise.resolve(false),
      onNewCategory: nothing,
    },
    newTaskDialog: {
      isOpen: false,
      onClose: nothing,
      categories,
      initialCategory: '',
      initialToToday: false,
      onCreate: () => Promise.resolve(),
    },
    newCategoryDialog: {
      isOpen: false,
      isFirst: categories.length === 0,
      form: { name: '', icon: '', hue: null },
      onChange: nothing,
      onCancel: nothing,
      onCreate: nothing,
    },
  }
}
