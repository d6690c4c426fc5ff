import { dayKey } from '@/dates/dates.ts'
import type { CueName } from '@/sound/cues.ts'
import { wholeMinutesFocused } from './timerMath.ts'
import { addFocusMinutes } from './focusHistory.ts'
import type { FocusDay, LastSession, LinkedTask, SessionType, TimerMode } from './timerTypes.ts'

/** Everything that a session changes. Times are milliseconds since the epoch. */
export type Session = {
  /** Minutes that were chosen last, perhaps for the next session already. */
  readonly duration: number
  /** Minutes of the session that has begun. Its end leaves them, the way back to setup does not. */
  readonly ownDuration: number | null
  /** Seconds; while the countdown runs, a copy of what `endsAt` says. */
  readonly timeLeft: number
  readonly isActive: boolean
  readonly mode: TimerMode
  readonly sessionType: SessionType
  readonly linkedTask: LinkedTask | null
  readonly lastSession: LastSession | null
  readonly focusHistory: readonly FocusDay[]
  /** Set exactly while the countdown runs. */
  readonly endsAt: number | null
  readonly startedAt: string | null
}

export type FinishedSession = {
  readonly id: string
  readonly taskId: string | null
  readonly startAt: string
  readonly endAt: string
  readonly minutes: number
  readonly interrupted: boolean
}

export type TimerEffect =
  | { readonly kind: 'cue'; readonly cue: CueName }
  | { readonly kind: 'record'; readonly session: FinishedSession }

export type Step<S extends Session = Session> = {
  readonly state: S
  readonly effects: readonly TimerEffect[]
}
export type Moment = { readonly now: number; readonly newId: () => string }

const isCounting = (state: Session): boolean => state.isActive && state.mode === 'running'
const iso = (time: number): string => new Date(time).toISOString()

/** Gives a countdown that runs its end time, and takes it from one that does not. */
function settled<S extends Session>(state: S, now: number): S {
  if (!isCounting(state)) return state.endsAt === null ? state : { ...state, endsAt: null }
  return state.endsAt === null ? { ...state, endsAt: now + state.timeLeft * 1000 } : state
}

/** Minutes of the session on the dial. What it counts for is worked out from them. */
export const sessionLength = ({ ownDuration, duration }: Session): number => ownDuration ?? duration

/** The dial, set to the length that was chosen last. */
const atRest = ({ duration }: Session) =>
  ({ mode: 'setup', ownDuration: null, timeLeft: duration * 60 }) as const

const quietly = <S extends Session>(state: S): Step<S> => ({ state, effects: [] })

function summaryOf(state: Session, minutes: number, sessionId: string | null, endedAt: string): LastSession {
  return {
    type: state.sessionType,
    minutes,
    sessionId,
    taskId: state.linkedTask?.id ?? null,
    taskTitle: state.linkedTask?.title ?? null,
    endedAt,
  }
}

function record(
  state: Session,
  id: string,
  minutes: number,
  endedAt: number,
  interrupted: boolean,
): TimerEffect {
  return {
    kind: 'record',
    session: {
      id,
      taskId: state.linkedTask?.id ?? null,
      startAt: state.startedAt ?? iso(endedAt - minutes * 60_000),
      endAt: iso(endedAt),
      minutes,
      interrupted,
    },
  }
}

/** What ended longer ago is counted and no news any more. */
export const newsMs = 30 * 60_000

/**
 * The session is over. It ended when it was due to, not when that was noticed: the application may have been closed
 * or the PC asleep for hours in between.
 */
function complete<S extends Session>(state: S, endedAt: number, { now, newId }: Moment): Step<S> {
  const minutes = Math.trunc(sessionLength(state))
  const counts = state.sessionType === 'focus' && minutes >= 1
  const id = counts ? newId() : null
  const outcome =
    now - endedAt < newsMs
      ? { mode: 'completed' as const, timeLeft: 0, lastSession: summaryOf(state, minutes, id, iso(endedAt)) }
      : { ...atRest(state), lastSession: null }
  return {
    state: {
      ...state,
      ...outcome,
      isActive: false,
      endsAt: null,
      startedAt: null,
      focusHistory: counts
        ? addFocusMinutes(state.focusHistory, dayKey(new Date(endedAt)), minutes)
        : state.focusHistory,
    },
    effects: id === null ? [] : [record(state, id, minutes, endedAt, false)],
  }
}

/** Brings a running countdown up to now. Late and skipped calls change nothing about the end. */
export function advance<S extends Session>(before: S, moment: Moment): Step<S> {
  const { now } = moment
  const state = settled(before, now)
  if (state.endsAt === null) return quietly(state)
  const timeLeft = Math.ceil((state.endsAt - now) / 1000)
  if (timeLeft <= 0) return complete(state, state.endsAt, moment)
  return quietly(timeLeft === state.timeLeft ? state : { ...state, timeLeft })
}

export function start<S extends Session>(state: S, minutes: number | undefined, { now }: Moment): Step<S> {
  const duration = typeof minutes === 'number' && Number.isFinite(minutes) ? minutes : state.duration
  return {
    state: {
      ...state,
      duration,
      ownDuration: duration,
      timeLeft: duration * 60,
      isActive: true,
      mode: 'running',
      lastSession: null,
      endsAt: now + duration * 60_000,
      startedAt: iso(now),
    },
    effects: [{ kind: 'cue', cue: 'timerStart' }],
  }
}

// A completed session has been recorded and rewarded. Resuming it would do both again, so only a new session or the
// way back to setup lead out of "completed".

export function pause<S extends Session>(state: S): Step<S> {
  if (state.mode === 'completed') return quietly(state)
  return {
    state: { ...state, isActive: false, mode: 'paused', endsAt: null },
    effects: [{ kind: 'cue', cue: 'timerPause' }],
  }
}

export function resume<S extends Session>(state: S, { now }: Moment): Step<S> {
  if (state.mode === 'completed') return quietly(state)
  return {
    state: { ...state, isActive: true, mode: 'running', endsAt: now + state.timeLeft * 1000 },
    effects: [{ kind: 'cue', cue: 'timerResume' }],
  }
}

export function setMode<S extends Session>(state: S, mode: TimerMode, { now }: Moment): Step<S> {
  if (state.mode === 'completed' && mode !== 'setup') return quietly(state)
  if (state.mode === 'setup' && mode === 'paused') return quietly(state)
  const next = mode === 'setup' ? atRest(state) : { mode }
  return quietly(settled({ ...state, ...next, isActive: mode === 'running' }, now))
}

export function stop<S extends Session>(state: S, wantsSummary: boolean, { now, newId }: Moment): Step<S> {
  const underWay = state.mode === 'running' || state.mode === 'paused'
  const minutes = underWay ? wholeMinutesFocused(state.timeLeft, sessionLength(state)) : 0
  const id = state.sessionType === 'focus' && minutes >= 1 ? newId() : null
  const idle = { ...state, isActive: false, endsAt: null, startedAt: null }
  const effects = id === null ? [] : [record(state, id, minutes, now, true)]
  if (id === null || !wantsSummary) {
    return { state: { ...idle, ...atRest(state) }, effects }
  }
  const lastSession: LastSession = { ...summaryOf(state, minutes, id, iso(now)), interrupted: true }
  return { state: { ...idle, mode: 'completed', timeLeft: 0, lastSession }, effects }
}

/** A session that has begun keeps its length, also one that an older version began without noting it. */
export function setDuration<S extends Session>(state: S, minutes: number): S {
  const rest = state.mode === 'setup' ? { timeLeft: minutes * 60 } : { ownDuration: sessionLength(state) }
  return { ...state, duration: minutes, ...rest }
}
