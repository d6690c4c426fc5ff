import { useEffect, useState, type ReactNode } from 'react'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { playCue } from '@/sound/cues.ts'
import { createFeature } from '@/store/feature.tsx'
import { useCelebration } from '@/ui/celebrations/celebrations.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { createTasksStore } from './createTasksStore.ts'
import { dropOldCategories } from './categories/oldCategories.ts'

export type { TasksValue } from './createTasksStore.ts'

const [Tasks, useTasks, useTasksNow] = createFeature(createTasksStore)
export { useTasks, useTasksNow }

/** Holds the tasks of the whole main window and gives their changes their consequences. */
export function TasksProvider({ children }: { readonly children: ReactNode }) {
  const { settings } = useSettings()
  const toast = useToast()
  const { triggerCelebration } = useCelebration()
  const autoDeleteHours =
    settings.autoDeleteDoneTasks === false ? null : settings.autoDeleteDoneTasksHours || 1

  const [store] = useState(() => createTasksStore())
  useEffect(() => {
    store.connect({
      autoDeleteHours,
      playCue,
      celebrateCategory: (name) => triggerCelebration('tasks_category', name),
      showError: (message) => toast?.showToast(message, 'error'),
      onLoaded: (tasks) => void dropOldCategories(tasks),
    })
  }, [store, autoDeleteHours, triggerCelebration, toast])

  return <Tasks store={store}>{children}</Tasks>
}
