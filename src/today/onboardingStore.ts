import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { isPresentDay } from '@/dates/livedDay.ts'
import type { HabitWithStats } from '@/habits/habit.ts'
import { hasBridge, isRecord, readStoredJson, writeStored } from '@/platform/index.ts'
import { appMetaStore, countRows } from '@/store/appMetaService.ts'
import type { FocusDay } from '@/timer/timerTypes.ts'
import { focusMinutesSince, habitsKeptSince, type DayToClose } from './day/dayToClose.ts'
import { announceOnboarding } from './pageEvents.ts'

export { previewArrival, previewWelcome, setSidebarPeek, startTour } from './pageEvents.ts'

export type OnboardingState = {
  /** The day key of the welcome on this PC. */
  readonly welcomed: string | null
  readonly tour: 'done' | 'skipped' | null
  /** True when this PC already held the user's data at that moment. */
  readonly existing?: boolean
}

/** Rows in these tables show that somebody already works with the application. */
const usageTables = [
  'tasks',
  'goals',
  'habits',
  'reward_ledger',
  'pomodoro_sessions',
  'notes',
  'diary_entries',
] as const
export type UsageCounts = Readonly<Partial<Record<(typeof usageTables)[number], number>>>

const pageKey = 'meta_onboarding'
const state = createStore<{
  /** Undefined until the first load. */
  readonly held: OnboardingState | null | undefined
}>(() => ({ held: undefined }))

async function read(): Promise<OnboardingState | null> {
  try {
    const stored = hasBridge() ? await appMetaStore.get('onboarding') : readStoredJson(pageKey)
    return isRecord(stored) ? (stored as OnboardingState) : null
  } catch {
    return null
  }
}

async function write(state: OnboardingState): Promise<void> {
  if (hasBridge()) await appMetaStore.set('onboarding', state).catch(() => {})
  else writeStored(pageKey, JSON.stringify(state))
}

export const onboardingStore = {
  cached: (): OnboardingState | null | undefined => state.getState().held,

  /** Hears every change after the first load. */
  subscribe: (listener: () => void): (() => void) =>
    state.subscribe((_now, before) => before.held !== undefined && listener()),

  async load(): Promise<OnboardingState | null> {
    const stored = onboardingStore.cached() === undefined ? await read() : null
    // An update made while the read was under way is newer than what it found.
    if (onboardingStore.cached() === undefined) state.setState({ held: stored })
    return onboardingStore.cached() ?? null
  },

  async update(change: Partial<OnboardingState>): Promise<OnboardingState> {
    const next: OnboardingState = { welcomed: null, tour: null, ...onboardingStore.cached(), ...change }
    state.setState({ held: next })
    await write(next)
    announceOnboarding(next)
    return next
  },

  /** Rejects when a table cannot be counted: the caller must not take that for a new user. */
  async countUsage(): Promise<UsageCounts> {
    if (!hasBridge()) return {}
    const counts: Partial<Record<(typeof usageTables)[number], number>> = {}
    for (const table of usageTables) {
      counts[table] = await countRows(table)
    }
    return counts
  },
}

export const hasAnyUsage = (counts: UsageCounts): boolean => Object.values(counts).some((count) => count > 0)

type Onboarding = { readonly meta: OnboardingState | null | undefined; readonly existing: boolean }

export const shouldShowWelcome = ({ meta, existing }: Onboarding): boolean => !meta?.welcomed && !existing
export const isExistingUnwelcomed = ({ meta, existing }: Onboarding): boolean => !meta?.welcomed && existing

/** On that day the start-of-day screen stays away; also as long as nobody knows. */
export function isWelcomeDay({
  meta,
  now = new Date(),
}: {
  readonly meta: OnboardingState | null | undefined
  readonly now?: Date
}): boolean {
  if (!meta?.welcomed) return true
  return meta.existing !== true && isPresentDay(meta.welcomed, now)
}

/** Whether there is a day to look back on: on the first one with the application, once something is planned or done. */
export function useHasDayToClose({
  now,
  ending,
  focusHistory,
  habits,
}: {
  readonly now: Date
  readonly ending: DayToClose
  readonly focusHistory: readonly FocusDay[]
  readonly habits: readonly HabitWithStats[]
}): boolean {
  const isFirstDay = useStore(state, ({ held }) => held !== undefined && isWelcomeDay({ meta: held, now }))
  return (
    !isFirstDay ||
    ending.open.length + ending.done.length + focusMinutesSince(ending.day, focusHistory) > 0 ||
    habitsKeptSince(ending.day, habits).length > 0
  )
}
