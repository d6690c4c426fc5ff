import { useCallback, useState } from 'react'
import { storedValue, useStored } from '@/store/storedValue.ts'
import { text } from '@/store/parsers.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { useLatest } from '@/ui/page/useLatest.ts'
import { defaultCategoryIcon, isCategoryNameTaken, maxTaskCategories } from '../categories/categories.ts'
import { categoryList } from '../categories/categoryList.ts'
import type { CategoryForm, NewCategoryDialogProps } from '../categories/NewCategoryDialog.tsx'
import type { NewTaskDialogProps } from './NewTaskDialog.tsx'
import type { QuickCapture, QuickCaptureBarProps } from './QuickCapture.tsx'
import { dayKey, truncateText, type NewTask } from '../task.ts'
import { useTasks } from '../tasksStore.tsx'
import type { CategoriesState } from '../categories/useCategories.ts'

export type OpenNewTaskDialog = (category?: string, options?: { readonly toToday?: boolean }) => void

export type TaskCreation = {
  /** Asks for a category first when there is none. */
  readonly openNewTaskDialog: OpenNewTaskDialog
  readonly openNewCategoryDialog: () => void
  readonly quickCapture: QuickCaptureBarProps
  readonly newTaskDialog: NewTaskDialogProps
  readonly newCategoryDialog: NewCategoryDialogProps
}

type TaskRequest = { readonly category: string; readonly toToday: boolean }

/** Who asked for a new category, and so gets it. */
type CategoryRequest =
  { readonly for: 'list' | 'capture' } | { readonly for: 'newTask'; readonly toToday: boolean }

const captureCategoryValue = storedValue({
  key: 'tasks_capture_category',
  personal: true,
  fallback: '',
  parse: text,
})
const saveFailed = 'Could not save the task. Restart the app if this keeps happening.'
const emptyForm: CategoryForm = { name: '', icon: defaultCategoryIcon, hue: null }

/** Everything that makes tasks and categories on the tasks page: the capture bar, both dialogs and their order. */
export function useTaskCreation({ categories }: CategoriesState): TaskCreation {
  const { addTask, deleteTask } = useTasks()
  const toast = useToast()
  const latestCategories = useLatest(categories)

  const [captureCategory, setCaptureCategory] = useStored(captureCategoryValue)
  const [taskRequest, setTaskRequest] = useState<TaskRequest | null>(null)
  const [categoryRequest, setCategoryRequest] = useState<CategoryRequest | null>(null)
  const [form, setForm] = useState(emptyForm)

  const canCreate = categories.length < maxTaskCategories
  const askForCategory = (request: CategoryRequest) => () => {
    if (canCreate) setCategoryRequest(request)
  }

  const openNewTaskDialog = useCallback<OpenNewTaskDialog>(
    (category, { toToday = false } = {}) => {
      const list = latestCategories.current
      const chosen = list.find((entry) => entry.name === category) ?? list[0]
      if (chosen) setTaskRequest({ category: chosen.name, toToday })
      else setCategoryRequest({ for: 'newTask', toToday })
    },
    [latestCategories],
  )

  const quickAddTask = (capture: QuickCapture): Promise<boolean> | false => {
    const category = categories.find((entry) => entry.name === captureCategory) ?? categories[0]
    if (category) return addTo(category.name, capture)
    setCategoryRequest({ for: 'capture' })
    return false
  }

  const addTo = async (category: string, { title, due, estimate, toFocus }: QuickCapture) => {
    try {
      let id = ''
      return await changeWithUndo({
        message: `Added to ${toFocus ? 'today' : category}: ${truncateText(title, 32)}`,
        type: 'success',
        async change() {
          const task = await addTask({
            title,
            category,
            due_at: due?.toISOString() ?? null,
            estimated_minutes: estimate,
            focus_date: toFocus ? dayKey() : null,
            is_today_focus: toFocus ? 1 : 0,
          })
          id = task.id
        },
        restore: () => deleteTask(id),
      })
    } catch {
      toast?.showToast(saveFailed, 'error')
      return false
    }
  }

  const createTask = async (fields: NewTask, { addToToday }: { readonly addToToday: boolean }) => {
    try {
      await addTask(fields)
    } catch {
      toast?.showToast(saveFailed, 'error')
      return false
    }
    toast?.showToast(addToToday ? 'Task created and added to today' : 'Task created', 'success')
    return true
  }

  const createCategory = () => {
    const name = form.name.trim()
    if (!name || !canCreate) return false
    if (isCategoryNameTaken(categories, name)) {
      toast?.showToast('Category already exists', 'error')
      return false
    }
    const icon = form.icon || defaultCategoryIcon
    if (!categoryList.add(form.hue === null ? { name, icon } : { name, icon, hue: form.hue })) return false
    setForm(emptyForm)
    toast?.showToast('Category created!', 'success')

    if (categoryRequest?.for === 'capture') setCaptureCategory(name)
    else if (taskRequest) setTaskRequest({ ...taskRequest, category: name })
    else if (categoryRequest?.for === 'newTask')
      setTaskRequest({ category: name, toToday: categoryRequest.toToday })
    return true
  }

  return {
    openNewTaskDialog,
    openNewCategoryDialog: askForCategory({ for: 'list' }),
    quickCapture: {
      categories,
      category: captureCategory,
      onCategoryChange: setCaptureCategory,
      onSubmit: quickAddTask,
      onNewCategory: canCreate ? askForCategory({ for: 'capture' }) : undefined,
    },
    newTaskDialog: {
      isOpen: taskRequest !== null,
      onClose: () => setTaskRequest(null),
      categories,
      initialCategory: taskRequest?.category ?? '',
      initialToToday: taskRequest?.toToday ?? false,
      onCreate: createTask,
      onNewCategory: canCreate ? askForCategory({ for: 'list' }) : undefined,
    },
    newCategoryDialog: {
      isOpen: categoryRequest !== null,
      isFirst: categories.length === 0,
      form,
      onChange: setForm,
      onCancel: () => setCategoryRequest(null),
      onCreate: createCategory,
    },
  }
}
