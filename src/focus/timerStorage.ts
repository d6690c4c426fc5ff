import {
  isRecord,
  parseJson,
  readStored,
  readStoredJson,
  removeStored,
  writeStored,
} from '@/platform/pageStorage.ts'
import { syncedStore } from '@/platform/syncedState.ts'
import type { Session } from './timerMachine.ts'
import {
  timerModes,
  type FocusDay,
  type LastSession,
  type LinkedTask,
  type ParkedThought,
  type SessionType,
  type TimerMode,
} from './timerTypes.ts'

export type TimerState = Session & {
  readonly parked: readonly ParkedThought[]
  readonly dailyGoalHours: number
}

/** Synced values with the default that each of their writes must name, so that a default never travels as a change. */
const syncedDefaults = {
  focus_duration: '25',
  focus_history: '[]',
  focus_daily_goal: '1.5',
  focus_parking_lot: '[]',
} as const
type SyncedKey = keyof typeof syncedDefaults

const writeSynced = (key: SyncedKey, text: string) => syncedStore.setRaw(key, text, syncedDefaults[key])
const readSynced = (key: SyncedKey): string => syncedStore.getRaw(key) ?? syncedDefaults[key]

export const sessionStartKey = 'focus_session_start'

export function readJsonKey<T>(key: string, fallback: T): T {
  const value = readStoredJson(key)
  return value === undefined ? fallback : (value as T)
}

export function writeJsonKey(key: string, value: unknown): void {
  if (value == null) removeStored(key)
  else writeStored(key, JSON.stringify(value))
}

const numberOr = (text: string | null, fallback: number): number => {
  const number = text === null || text.trim() === '' ? Number.NaN : Number(text)
  return Number.isFinite(number) ? number : fallback
}

const modes: readonly string[] = ['setup', 'running', 'paused', 'completed'] satisfies TimerMode[]
const isMode = (word: string | null): word is TimerMode => word !== null && modes.includes(word)
const isSessionType = (word: string | null): word is SessionType =>
  word !== null && Object.hasOwn(timerModes, word)

const isFocusDay = (value: unknown): value is FocusDay =>
  isRecord(value) && typeof value.date === 'string' && typeof value.minutes === 'number'
const isParked = (value: unknown): value is ParkedThought =>
  isRecord(value) && typeof value.id === 'string' && typeof value.text === 'string'

/** Undefined for text that is not JSON; anything but a list counts as an empty one. */
function parseList<T>(text: string | null, isEntry: (value: unknown) => value is T): T[] | undefined {
  const value = text ? parseJson(text) : []
  if (value === undefined) return undefined
  return Array.isArray(value) ? value.filter(isEntry) : []
}

export function loadTimer(): TimerState {
  const mode = readStored('focus_mode')
  const sessionType = readStored('focus_session_type')
  const isActive = readStored('focus_isActive') === 'true'
  const endsAt = isActive && mode === 'running' ? numberOr(readStored('focus_endTime'), 0) : 0
  const linkedTask = readJsonKey<LinkedTask | null>('focus_linked_task', null)
  const lastSession = readJsonKey<LastSession | null>('focus_last_session', null)
  return {
    duration: numberOr(readSynced('focus_duration'), 25),
    timeLeft: numberOr(readStored('focus_timeLeft'), 1500),
    isActive,
    mode: isMode(mode) ? mode : 'setup',
    sessionType: isSessionType(sessionType) ? sessionType : 'focus',
    linkedTask: isRecord(linkedTask) ? linkedTask : null,
    lastSession: isRecord(lastSession) ? lastSession : null,
    focusHistory: parseList(readSynced('focus_history'), isFocusDay) ?? [],
    endsAt: endsAt > 0 ? endsAt : null,
    startedAt: readStored(sessionStartKey),
    parked: parseList(readSynced('focus_parking_lot'), isParked) ?? [],
    dailyGoalHours: numberOr(readSynced('focus_daily_goal'), 1.5),
  }
}

const keepText = (key: string, text: string | null) =>
  text === null ? removeStored(key) : writeStored(key, text)

/** Writes what differs. While the timer runs that is two short texts a second. */
export function saveTimer(before: TimerState, after: TimerState): void {
  const changed = (...members: readonly (keyof TimerState)[]) =>
    members.some((key) => before[key] !== after[key])

  if (changed('mode')) writeStored('focus_mode', after.mode)
  if (changed('timeLeft')) writeStored('focus_timeLeft', String(after.timeLeft))
  if (changed('isActive')) writeStored('focus_isActive', String(after.isActive))
  if (changed('endsAt')) keepText('focus_endTime', after.endsAt === null ? null : String(after.endsAt))
  if (changed('startedAt')) keepText(sessionStartKey, after.startedAt)
  if (changed('sessionType')) writeStored('focus_session_type', after.sessionType)
  if (changed('linkedTask')) writeJsonKey('focus_linked_task', after.linkedTask)
  if (changed('lastSession')) writeJsonKey('focus_last_session', after.lastSession)

  // The length of a break is nobody's setting.
  if (after.sessionType === 'focus' && changed('duration', 'sessionType')) {
    writeSynced('focus_duration', String(after.duration))
  }
  if (changed('parked')) writeSynced('focus_parking_lot', JSON.stringify(after.parked))
  if (changed('focusHistory')) writeSynced('focus_history', JSON.stringify(after.focusHistory))
  if (changed('dailyGoalHours')) writeSynced('focus_daily_goal', String(after.dailyGoalHours))
}

const isIdleFocus = (state: TimerState) =>
  state.sessionType === 'focus' && state.mode !== 'running' && state.mode !== 'paused'

const fromElsewhere: Readonly<Record<SyncedKey, (state: TimerState, raw: string | null) => TimerState>> = {
  focus_duration: (state, raw) => {
    const duration = Number(raw)
    if (!Number.isInteger(duration) || duration <= 0 || !isIdleFocus(state)) return state
    return { ...state, duration, timeLeft: state.mode === 'setup' ? duration * 60 : state.timeLeft }
  },
  focus_history: (state, raw) => {
    const focusHistory = parseList(raw, isFocusDay)
    return focusHistory ? { ...state, focusHistory } : state
  },
  focus_daily_goal: (state, raw) => ({ ...state, dailyGoalHours: numberOr(raw, state.dailyGoalHours) }),
  focus_parking_lot: (state, raw) => ({ ...state, parked: parseList(raw, isParked) ?? [] }),
}

/** Hands over each change that another device made, as a function of the timer's state at that moment. */
export function watchOtherDevices(apply: (change: (state: TimerState) => TimerState) => void): () => void {
  const stops = (Object.keys(fromElsewhere) as SyncedKey[]).map((key) =>
    syncedStore.subscribe(key, ({ raw, remote }) => {
      if (remote) apply((state) => fromElsewhere[key](state, raw))
    }),
  )
  return () => stops.forEach((stop) => stop())
}
