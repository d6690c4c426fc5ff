import {
  createContext,
  useContext,
  useEffect,
  useMemo,
  useState,
  useSyncExternalStore,
  type ReactNode,
} from 'react'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { playCue } from '@/sound/cues.ts'
import { useCelebration } from '@/ui/celebrations/celebrations.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { createTasksStore, type TasksOperations, type TasksState } from './createTasksStore.ts'
import { cleanOldEventLists } from './oldEventLists.ts'

export type TasksValue = TasksState & TasksOperations

const reloadEvery = 60_000
const TasksContext = createContext<TasksValue | null>(null)

export function useTasks(): TasksValue {
  const value = useContext(TasksContext)
  if (!value) throw new Error('useTasks must be used within a TasksProvider')
  return value
}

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
      onLoaded: cleanOldEventLists,
    })
  }, [store, autoDeleteHours, triggerCelebration, toast])

  useEffect(() => {
    void store.refreshTasks()
    const timer = window.setInterval(() => void store.refreshTasks(), reloadEvery)
    return () => window.clearInterval(timer)
  }, [store, autoDeleteHours])

  const state = useSyncExternalStore(store.subscribe, store.getState)
  const value = useMemo(() => ({ ...store, ...state }), [store, state])
  return <TasksContext value={value}>{children}</TasksContext>
}
