import { minuteMs } from '@/dates/milliseconds.ts'

/** This long without any input is a break of its own. */
export const breakIdleMs = 5 * minuteMs
const snoozeMs = 10 * minuteMs

/** Times in milliseconds since the epoch. */
export type BreakReminderState = {
  /** Where the present stretch at the screen began. */
  readonly activeSince: number | null
  readonly lastInput: number
  readonly snoozeUntil: number | null
}

type Moment = {
  readonly now: number
  readonly everyMin: number
  /** The focus timer runs; its own break comes at its end. */
  readonly focusing: boolean
  readonly enabled: boolean
}

export function stepBreakReminder(
  state: BreakReminderState,
  { now, everyMin, focusing, enabled }: Moment,
): { readonly state: BreakReminderState; readonly remind: boolean } {
  if (now - state.lastInput >= breakIdleMs) return { state: { ...state, activeSince: null }, remind: false }
  const activeSince = state.activeSince ?? state.lastInput
  const isSnoozed = state.snoozeUntil !== null && now < state.snoozeUntil
  const isDue = enabled && !focusing && !isSnoozed && now - activeSince >= (everyMin || 50) * minuteMs
  return isDue
    ? { state: { ...state, activeSince: now, snoozeUntil: null }, remind: true }
    : { state: { ...state, activeSince }, remind: false }
}

/** Checks stand still while the PC sleeps, so the first input after it must itself see the pause. */
export const withInput = (state: BreakReminderState, now: number): BreakReminderState => ({
  ...state,
  activeSince: now - state.lastInput >= breakIdleMs ? null : state.activeSince,
  lastInput: now,
})

/** The user has just rested. */
export const afterBreak = (state: BreakReminderState, now: number): BreakReminderState => ({
  ...state,
  activeSince: null,
  lastInput: now,
})

/** Due again right after the snooze. */
export const snoozed = (state: BreakReminderState, now: number, everyMin: number): BreakReminderState => ({
  ...state,
  activeSince: now - (everyMin || 50) * minuteMs,
  snoozeUntil: now + snoozeMs,
})
