import { isSameValue } from '@bridge/joinCopies.ts'
import { subDays } from 'date-fns'
import { dayKey } from '@/dates/dates.ts'
import { keepTime } from '@/dates/keepTime.ts'
import { onDataChanged } from '@/platform/bridge.ts'
import { newId } from '@/platform/ids.ts'
import { playCue } from '@/sound/cues.ts'
import { clamp, formatTime } from './timerMath.ts'
import { focusMinutesOn, focusStreak, withLogged, type LoggedDay } from './focusHistory.ts'
import { focusSessionLog } from './focusSessionService.ts'
import { parkThought, unparkUndone } from './parkedThoughts.ts'
import { recordSession, recordWaiting } from './sessionRecord.ts'
import * as machine from './timerMachine.ts'
import { loadTimer, notedHistory, saveTimer, watchOtherDevices, type TimerState } from './timerStorage.ts'
import type { TimerOperations } from './timerTypes.ts'

/**
 * The timer itself. It lives outside React so that each operation sees what the one before it did, also within one
 * click, and so that nothing is recorded twice when effects or reducers run twice.
 */
export type TimerEngine = {
  readonly operations: TimerOperations
  /** A new object whenever something changed, a new day included. */
  getState(): TimerState
  subscribe(listener: () => void): () => void
  /** Lets the clock run; the answer stops it. */
  run(): () => void
}

export function createTimerEngine(): TimerEngine {
  let state = loadTimer()
  let tick: ReturnType<typeof setTimeout> | undefined
  let isRunning = false
  const listeners = new Set<() => void>()
  const at = (): machine.Moment => ({ now: Date.now(), newId })

  const tell = () => listeners.forEach((listener) => listener())

  function commit(next: TimerState, effects: readonly machine.TimerEffect[] = []): void {
    if (next === state) return
    const before = state
    state = next
    saveTimer(before, next)
    if (before.endsAt !== next.endsAt) scheduleTick()
    for (const effect of effects) {
      if (effect.kind === 'cue') playCue(effect.cue)
      else void recordSession(effect.session)
    }
    tell()
  }

  let logged: readonly LoggedDay[] = []

  /** Two PCs that worked at the same time each know a part of the day; the log holds all of it. Nothing is written. */
  function countLogged(): void {
    const focusHistory = withLogged(notedHistory.get(), logged)
    if (isSameValue(focusHistory, state.focusHistory)) return
    state = { ...state, focusHistory }
    tell()
  }

  async function readLog(): Promise<void> {
    try {
      logged = await focusSessionLog.minutesByDay()
      countLogged()
    } catch {
      // What was noted stands until the log can be read again.
    }
  }

  const take = ({ state: next, effects }: machine.Step<TimerState>) => commit(next, effects)

  /** Every operation starts from the present: after a sleep the last tick may be hours old. */
  function operate(change: (now: TimerState, moment: machine.Moment) => machine.Step<TimerState>): void {
    take(machine.advance(state, at()))
    take(change(state, at()))
  }

  const patch = (change: Partial<TimerState>) => commit({ ...state, ...change })

  /** Ticks fall on the whole seconds of the countdown, so that it ends on time and not up to a second later. */
  function scheduleTick(): void {
    clearTimeout(tick)
    if (!isRunning || state.endsAt === null) return
    const left = state.endsAt - Date.now()
    tick = setTimeout(
      () => {
        take(machine.advance(state, at()))
        scheduleTick()
      },
      left > 0 ? left % 1000 || 1000 : 1000,
    )
  }

  const operations: TimerOperations = {
    startTimer: (minutes) => operate((now, moment) => machine.start(now, minutes, moment)),
    pauseTimer: () => operate((now) => machine.pause(now)),
    resumeTimer: () => operate((now, moment) => machine.resume(now, moment)),
    stopTimer: (options) => operate((now, moment) => machine.stop(now, options?.summary === true, moment)),
    setMode: (mode) => operate((now, moment) => machine.setMode(now, mode, moment)),
    adjustDuration: (delta) => patch({ duration: clamp(state.duration + delta, 1, 180) }),
    setDuration: (minutes) => commit(machine.setDuration(state, minutes)),
    formatTime,
    setDailyGoalHours: (dailyGoalHours) => patch({ dailyGoalHours }),
    getTodayMinutes: () => focusMinutesOn(state.focusHistory, new Date()),
    getYesterdayMinutes: () => focusMinutesOn(state.focusHistory, subDays(new Date(), 1)),
    getStreak: () => focusStreak(state.focusHistory, state.dailyGoalHours, new Date()),
    setSessionType: (sessionType) => patch({ sessionType }),
    setLinkedTask: (linkedTask) => patch({ linkedTask }),
    addParked: (text) => patch({ parked: parkThought(state.parked, text, at()) }),
    removeParked: (id) => patch({ parked: state.parked.filter((thought) => thought.id !== id) }),
    clearParked: () => patch({ parked: [] }),
    restoreParked: (thought, index) => patch({ parked: unparkUndone(state.parked, thought, index) }),
    setLastSession: (lastSession) => patch({ lastSession }),
  }

  function run(): () => void {
    isRunning = true
    if (state.endsAt === null) take(machine.advance(state, at()))
    scheduleTick()
    let today = dayKey()
    void recordWaiting()
    const stopClock = keepTime(() => {
      void recordWaiting()
      if (today === dayKey()) return
      today = dayKey()
      commit({ ...state })
    })
    const stopWatching = watchOtherDevices((change) => {
      commit(change(state))
      countLogged()
      // It may have gone with the user's data.
      void readLog()
    })
    void readLog()
    const stopReading = onDataChanged((tables) => {
      if (tables.includes('pomodoro_sessions')) void readLog()
    })
    return () => {
      isRunning = false
      clearTimeout(tick)
      stopClock()
      stopWatching()
      stopReading()
    }
  }

  return {
    operations,
    getState: () => state,
    subscribe: (listener) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    run,
  }
}
