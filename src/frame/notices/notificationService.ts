import type { GoalListRow } from '@/goals/goal.ts'
import type { HabitWithStats } from '@/habits/habit.ts'
import { hasBridge, isQuietHours, notifyUser, readStored } from '@/platform/index.ts'
import type { AppSettings } from '@/settings/settings.ts'
import { playCue } from '@/sound/cues.ts'
import { isInTodayFocus, isTaskDone, type Task } from '@/tasks/task.ts'
import type { BellMessage } from './bellMessage.ts'
import { focusNudgeTexts, goalNudgeTexts, habitNudgeTexts } from './nudgeTexts.ts'

type NudgeSettings = Pick<
  AppSettings,
  | 'notificationsEnabled'
  | 'motivationalNotificationsEnabled'
  | 'motivationalNotificationInterval'
  | 'notifyAboutHabits'
  | 'notifyAboutFocusTasks'
  | 'notifyAboutGoals'
  | 'notifications'
>
type NudgeLists = {
  readonly tasks: readonly Pick<Task, 'title' | 'status' | 'focus_date'>[]
  readonly goals: readonly Pick<GoalListRow, 'title' | 'status'>[]
  readonly habits: readonly Pick<HabitWithStats, 'completedToday'>[]
}
export type OnNudge = (message: Omit<BellMessage, 'id'>) => void

const isSupported = (): boolean => typeof Notification !== 'undefined'

export const canSendNotifications = (): boolean => isSupported() && Notification.permission === 'granted'

export async function requestNotificationPermission(): Promise<boolean> {
  if (!isSupported() || Notification.permission === 'denied') return false
  if (Notification.permission === 'granted') return true
  return (await Notification.requestPermission()) === 'granted'
}

/** Quiet hours hold it back in the desktop application. */
export function sendNotification(title: string, body: string): Notification | undefined {
  if (!canSendNotifications()) return undefined
  try {
    if (hasBridge()) {
      notifyUser({ title, body })
      return undefined
    }
    const icon = './favicon.svg'
    // `renotify` has left the type library but not the browser.
    const options: NotificationOptions & { readonly renotify: boolean } = {
      body,
      icon,
      badge: icon,
      tag: 'pellmora-motivation',
      renotify: true,
      silent: false,
    }
    const notice = new Notification(title, options)
    notice.onclick = () => {
      window.focus()
      notice.close()
    }
    return notice
  } catch {
    return undefined
  }
}

type Nudge = { readonly subType: 'habit' | 'focus' | 'goal'; readonly title: string; readonly text: string }
/** Writes its text only when called; null while the kind is off or nothing is open. */
type NudgeKind = (settings: NudgeSettings, lists: NudgeLists) => (() => Nudge) | null

let nextKind = 0
let textCounter = 0

function pickNudgeText(texts: readonly string[]): string {
  textCounter += 1
  return texts[textCounter % texts.length]!
}

const nudgeKinds: readonly NudgeKind[] = [
  (settings, { habits }) => {
    const open = habits.filter((habit) => !habit.completedToday).length
    if (settings.notifyAboutHabits !== true || open === 0) return null
    return () => ({ subType: 'habit', title: 'Habits', text: pickNudgeText(habitNudgeTexts(open)) })
  },
  (settings, { tasks }) => {
    const task = tasks.find((candidate) => isInTodayFocus(candidate) && !isTaskDone(candidate))
    if (settings.notifyAboutFocusTasks !== true || !task) return null
    return () => ({
      subType: 'focus',
      title: "Today's focus",
      text: pickNudgeText(focusNudgeTexts(task.title)),
    })
  },
  (settings, { goals }) => {
    const active = goals.filter((goal) => (goal.status ?? 'active') === 'active')
    if (settings.notifyAboutGoals !== true || active.length === 0) return null
    return () => {
      const goal = active[textCounter % active.length]!
      return { subType: 'goal', title: 'Goals', text: pickNudgeText(goalNudgeTexts(goal.title)) }
    }
  },
]

const isCalmTime = (settings: NudgeSettings): boolean =>
  document.documentElement.dataset.winddown === 'on' ||
  readStored('focus_mode') === 'running' ||
  isQuietHours(settings.notifications?.quiet)

/** Sends the nudge whose turn it is. Without one to send, the turn stays where it is. */
export function sendMotivationalNotification(
  settings: NudgeSettings,
  lists: NudgeLists,
  onNudge?: OnNudge,
): boolean {
  if (isCalmTime(settings)) return false
  for (let step = 0; step < nudgeKinds.length; step++) {
    const index = (nextKind + step) % nudgeKinds.length
    const write = nudgeKinds[index]!(settings, lists)
    if (!write) continue
    nextKind = (index + 1) % nudgeKinds.length
    const { title, text, subType } = write()
    sendNotification(title, text)
    playCue('notify')
    onNudge?.({ title, message: text, type: 'system', subType, timestamp: new Date() })
    return true
  }
  return false
}

type Work = { readonly settings: NudgeSettings; readonly lists: NudgeLists; readonly onNudge?: OnNudge }

let timer: { readonly id: ReturnType<typeof setInterval>; readonly period: number } | null = null
let work: Work | null = null

export function stopNotificationService(): void {
  if (timer) clearInterval(timer.id)
  timer = null
}

/** A value below 1 counts seconds. */
function periodOf(interval: number): number {
  const minutes = interval || 60
  return minutes < 1 ? minutes * 1000 : minutes * 60_000
}

/**
 * Starts the nudges. Fresh lists arrive with every change; they are handed to the running timer, which would never come
 * to its end if each of them started it again.
 */
export function startNotificationService(
  settings: NudgeSettings,
  lists: NudgeLists,
  onNudge?: OnNudge,
): void {
  work = { settings, lists, ...(onNudge && { onNudge }) }
  if (!settings.notificationsEnabled || !settings.motivationalNotificationsEnabled) {
    stopNotificationService()
    return
  }
  const period = periodOf(settings.motivationalNotificationInterval)
  // Lists change with every tick of a box, and asking for the permission makes the page wait for the browser.
  if (timer?.period === period) return
  stopNotificationService()
  if (!canSendNotifications()) {
    void requestNotificationPermission()
    return
  }
  const id = setInterval(() => {
    if (!canSendNotifications()) stopNotificationService()
    else if (work) sendMotivationalNotification(work.settings, work.lists, work.onNudge)
  }, period)
  timer = { id, period }
}

export const notificationService = {
  requestNotificationPermission,
  canSendNotifications,
  sendNotification,
  startNotificationService,
  stopNotificationService,
  sendMotivationalNotification,
}
