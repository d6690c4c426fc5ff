import { isRecord } from '@/platform/pageStorage.ts'
import { listOf, oneOf } from '@/store/parsers.ts'
import { storedValue, type StoredValue, type StoredValueOptions } from '@/store/storedValue.ts'
import { joinHistories } from './focusHistory.ts'
import { setDuration, type Session } from './timerMachine.ts'
import type { FocusDay, LastSession, LinkedTask, ParkedThought } from './timerTypes.ts'

export type TimerState = Session & {
  readonly parked: readonly ParkedThought[]
  readonly dailyGoalHours: number
}

const word = <T extends string>(key: string, fallback: T, ...others: readonly T[]) =>
  storedValue<T>({ key, fallback, parse: oneOf<T>(fallback, ...others), plainText: true })

const number = (key: string, fallback: number, options: Partial<StoredValueOptions<number>> = {}) =>
  storedValue<number>({
    key,
    fallback,
    parse: (stored) => (Number.isFinite(stored) ? (stored as number) : undefined),
    ...options,
  })

const aboveZero = (key: string) =>
  storedValue<number | null>({
    key,
    fallback: null,
    parse: (stored) => (Number(stored) > 0 ? Number(stored) : undefined),
  })

const record = <T extends object>(key: string) =>
  storedValue<T | null>({
    key,
    personal: true,
    fallback: null,
    parse: (stored) => (isRecord(stored) ? (stored as T) : undefined),
  })

const isFocusDay = (value: unknown): value is FocusDay =>
  isRecord(value) && typeof value.date === 'string' && typeof value.minutes === 'number'
const isParked = (value: unknown): value is ParkedThought =>
  isRecord(value) && typeof value.id === 'string' && typeof value.text === 'string'

const values: { readonly [Member in keyof TimerState]: StoredValue<TimerState[Member]> } = {
  mode: word('focus_mode', 'setup', 'running', 'paused', 'completed'),
  timeLeft: number('focus_timeLeft', 1500),
  isActive: storedValue({ key: 'focus_isActive', fallback: false, parse: (stored) => stored === true }),
  endsAt: aboveZero('focus_endTime'),
  ownDuration: aboveZero('focus_own_duration'),
  startedAt: storedValue<string | null>({
    key: 'focus_session_start',
    fallback: null,
    parse: String,
    plainText: true,
  }),
  sessionType: word('focus_session_type', 'focus', 'shortBreak', 'longBreak'),
  linkedTask: record<LinkedTask>('focus_linked_task'),
  lastSession: record<LastSession>('focus_last_session'),
  duration: number('focus_duration', 25, {
    parse: (stored) => (Number.isInteger(stored) && Number(stored) > 0 ? Number(stored) : undefined),
    follows: true,
  }),
  parked: storedValue<readonly ParkedThought[]>({
    key: 'focus_parking_lot',
    fallback: [],
    parse: listOf(isParked),
    follows: true,
  }),
  focusHistory: storedValue<readonly FocusDay[]>({
    key: 'focus_history',
    fallback: [],
    parse: listOf(isFocusDay),
    follows: true,
    merge: joinHistories,
  }),
  dailyGoalHours: number('focus_daily_goal', 1.5, { follows: true }),
}
const members = Object.keys(values) as (keyof TimerState)[]

/** Of the break that was chosen last, so that a page that is opened again shows the same one. */
const breakLength = number('focus_break_minutes', 5)

/** The totals as this PC and others have noted them. */
export const notedHistory = values.focusHistory

/** Of the running session; null when there is none. */
export const sessionStart = values.startedAt

export function loadTimer(): TimerState {
  const state = Object.fromEntries(members.map((member) => [member, values[member].get()])) as TimerState
  const isActive = state.isActive && state.mode === 'running'
  return {
    ...state,
    isActive,
    duration: state.sessionType === 'focus' ? state.duration : breakLength.get(),
    endsAt: isActive ? state.endsAt : null,
  }
}

/** Writes what differs. While the timer runs that is one short text a second. */
export function saveTimer(before: TimerState, after: TimerState): void {
  const save = <Member extends keyof TimerState>(member: Member) => values[member].set(after[member])
  const changed = (member: keyof TimerState) => before[member] !== after[member]
  for (const member of members) if (member !== 'duration' && changed(member)) save(member)
  if (!changed('duration') && !changed('sessionType')) return
  // The length of a break is nobody's setting.
  if (after.sessionType === 'focus') save('duration')
  else breakLength.set(after.duration)
}

/** The length of a focus session follows the user; that of a break does not. */
const withFocusMinutes = (state: TimerState, minutes: number): TimerState =>
  state.sessionType === 'focus' ? setDuration(state, minutes) : state

/** Hands over each change that another device made, as a function of the timer's state at that moment. */
export function watchOtherDevices(apply: (change: (state: TimerState) => TimerState) => void): () => void {
  const follow = <T>(value: StoredValue<T>, take: (state: TimerState, now: T) => TimerState) =>
    value.subscribe((fromElsewhere) => {
      if (fromElsewhere) apply((state) => take(state, value.get()))
    })
  const stops = [
    follow(values.duration, withFocusMinutes),
    follow(values.focusHistory, (state, focusHistory) => ({ ...state, focusHistory })),
    follow(values.dailyGoalHours, (state, dailyGoalHours) => ({ ...state, dailyGoalHours })),
    follow(values.parked, (state, parked) => ({ ...state, parked })),
    // These two go when the user's data is removed.
    follow(values.linkedTask, (state, linkedTask) => ({ ...state, linkedTask })),
    follow(values.lastSession, (state, lastSession) => ({ ...state, lastSession })),
  ]
  return () => stops.forEach((stop) => stop())
}
