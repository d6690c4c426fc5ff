import { dayKey, parseDateValue } from '@/dates/dates.ts'
import type { FocusDay } from '@/timer/timerTypes.ts'
import { isQuietHours } from '@/platform/quietHours.ts'
import type { AppSettings } from '@/settings/settings.ts'
import type { Task, TaskCompletion } from '@/tasks/task.ts'
import { todayFocusCounts } from '@/tasks/taskStats.ts'
import { arrivalMode, shouldShowArrival, type ArrivalMode } from '../arrivalRules.ts'
import { dayPhase, type DayPhase } from '@/dates/dayPhase.ts'
import { isWelcomeDay, type OnboardingState } from '../onboardingStore.ts'

/** What the screen knows when the user comes to the window. */
export type ArrivalFacts = {
  readonly now: Date
  /** The user asked to see it: nothing holds it back. */
  readonly preview?: boolean
  readonly settings: Pick<AppSettings, 'startup' | 'notifications' | 'calendar' | 'wellness'>
  readonly onboarding: OnboardingState | null | undefined
  readonly visible: boolean
  readonly timerActive: boolean
  /** A dialog, the tour, the welcome or a text that is being written has the window. */
  readonly occupied: boolean
  readonly lastShownDay: string | null
  readonly lastActiveDay: string | null
  readonly closedToday: boolean
  readonly tasks: readonly Task[]
  readonly completions: readonly TaskCompletion[]
  readonly focusHistory: readonly FocusDay[]
}

export type ArrivalCard = { readonly mode: ArrivalMode; readonly phase: DayPhase }

/** What the visit counts as: a moment to ask again later, a day of use, or the day's one arrival. */
export type ArrivalDecision =
  | { readonly day: 'untouched' | 'active'; readonly card: null }
  | { readonly day: 'decided'; readonly card: ArrivalCard | null }

/** The last day with a sign of the user, whichever kind of work left it. */
function lastDayOfUse({ lastActiveDay, focusHistory, completions }: ArrivalFacts): string | null {
  const worked = focusHistory.filter(({ minutes }) => minutes > 0).map(({ date }) => date.slice(0, 10))
  const finished = completions.map(({ completed_at }) => parseDateValue(completed_at))
  const days = [lastActiveDay, ...worked, ...finished.map((time) => time && dayKey(time))]
  return days.reduce((latest, day) => (day && day > (latest ?? '') ? day : latest), null)
}

export function decideArrival(facts: ArrivalFacts): ArrivalDecision {
  const { now, preview = false, settings, visible, timerActive, lastShownDay, tasks, completions } = facts
  const { startup, calendar, wellness } = settings
  const quiet = isQuietHours(settings.notifications.quiet, now)
  const isHeldBack =
    facts.occupied || isWelcomeDay({ meta: facts.onboarding, now }) || !visible || timerActive || quiet
  if (isHeldBack && !preview) return { day: 'untouched', card: null }
  if (!shouldShowArrival({ setting: startup.arrival, now, lastShownDay, force: preview }))
    return { day: 'active', card: null }

  const phase = dayPhase({ now, workEnd: calendar.workEnd, windDown: wellness.windDown })
  const focus = todayFocusCounts({ tasks, completions, now })
  const mode = arrivalMode({
    now,
    phase,
    lastActiveDay: lastDayOfUse(facts),
    openCount: focus.open.length,
    doneCount: focus.done,
    eveningClose: preview || startup.eveningClose,
    closedToday: !preview && facts.closedToday,
  })
  return { day: 'decided', card: mode && { mode, phase } }
}
