import { useEffect, useEffectEvent } from 'react'
import { useGoals } from '@/goals/goalsStore.tsx'
import { useHabits } from '@/habits/habitsStore.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useTasks } from '@/tasks/tasksStore.tsx'
import {
  requestNotificationPermission,
  startNotificationService,
  stopNotificationService,
  type OnNudge,
} from './notificationService.ts'

/** Keeps the nudge service running on the lists of this moment. */
export function useNudges(onNudge: OnNudge): void {
  const { settings } = useSettings()
  const tasks = useTasks((value) => value.tasks)
  const goals = useGoals((value) => value.goals)
  const habits = useHabits((value) => value.habits)
  const { notificationsEnabled, motivationalNotificationsEnabled, motivationalNotificationInterval } =
    settings

  useEffect(() => {
    void requestNotificationPermission()
    return stopNotificationService
  }, [notificationsEnabled, motivationalNotificationsEnabled, motivationalNotificationInterval])

  const handOver = useEffectEvent(() => startNotificationService(settings, { tasks, goals, habits }, onNudge))
  useEffect(() => handOver(), [settings, tasks, goals, habits])
}
