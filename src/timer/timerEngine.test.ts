// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { playCue } from '@/sound/cues.ts'
import { focusSessionLog } from './focusSessionService.ts'
import { createTimerEngine, type TimerEngine } from './timerEngine.ts'

vi.mock('@/sound/cues.ts', () => ({ playCue: vi.fn(() => true) }))

const nineOClock = new Date(2026, 2, 4, 9, 0, 0)
const second = 1000
const minute = 60 * second
const record = vi.spyOn(focusSessionLog, 'record').mockRejectedValue(new Error('disk full'))
vi.spyOn(console, 'error').mockReturnValue()
const cues = () => vi.mocked(playCue).mock.calls.map(([name]) => name)

let halt = () => {}
function open(): TimerEngine {
  halt()
  const engine = createTimerEngine()
  halt = engine.run()
  return engine
}

/** The clock moves on, but no timer fires: what a sleeping PC does. */
const sleep = (ms: number) => vi.setSystemTime(Date.now() + ms)

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers({ now: nineOClock })
  vi.clearAllMocks()
})
afterEach(() => {
  halt()
  halt = () => {}
  vi.useRealTimers()
})

describe('a focus session', () => {
  it('counts down, completes once, and is logged and added to the day', () => {
    const engine = open()
    engine.operations.setLinkedTask({ id: 't1', title: 'Write' })
    engine.operations.startTimer(25)
    vi.advanceTimersByTime(25 * minute - second)
    expect(engine.getState()).toMatchObject({ mode: 'running', timeLeft: 1 })

    vi.advanceTimersByTime(minute)
    const endedAt = new Date(nineOClock.getTime() + 25 * minute).toISOString()
    expect(engine.getState()).toMatchObject({
      mode: 'completed',
      timeLeft: 0,
      isActive: false,
      focusHistory: [{ date: '2026-03-04', minutes: 25 }],
      lastSession: { type: 'focus', minutes: 25, taskId: 't1', taskTitle: 'Write', endedAt },
    })
    expect(record.mock.calls).toEqual([
      [
        {
          id: engine.getState().lastSession?.sessionId,
          taskId: 't1',
          startAt: nineOClock.toISOString(),
          endAt: endedAt,
          minutes: 25,
          interrupted: false,
        },
      ],
    ])
    expect(localStorage.getItem('focus_session_start')).toBeNull()
  })

  it.each([
    ['pause', (engine: TimerEngine) => engine.operations.pauseTimer()],
    ['resume', (engine: TimerEngine) => engine.operations.resumeTimer()],
    ['a change to paused', (engine: TimerEngine) => engine.operations.setMode('paused')],
  ])('is over for good: %s does nothing to a completed one', (_name, act) => {
    const engine = open()
    engine.operations.startTimer(1)
    vi.advanceTimersByTime(minute)
    vi.mocked(playCue).mockClear()
    act(engine)
    engine.operations.resumeTimer()
    vi.advanceTimersByTime(5 * minute)
    expect(engine.getState().mode).toBe('completed')
    expect(engine.getState().focusHistory).toEqual([{ date: '2026-03-04', minutes: 1 }])
    expect(record).toHaveBeenCalledTimes(1)
    expect(cues()).toEqual([])
  })

  it.each([
    { after: 59, summary: true, mode: 'setup', minutes: undefined },
    { after: 90, summary: true, mode: 'completed', minutes: 1 },
    { after: 90, summary: false, mode: 'setup', minutes: 1 },
  ])('stopped after $after s (summary: $summary) goes to $mode', ({ after, summary, mode, minutes }) => {
    const engine = open()
    engine.operations.startTimer(25)
    vi.advanceTimersByTime(after * second)
    engine.operations.stopTimer({ summary })
    expect(engine.getState()).toMatchObject({
      mode,
      timeLeft: mode === 'setup' ? 1500 : 0,
      focusHistory: [],
      lastSession: mode === 'setup' ? null : { minutes: 1, interrupted: true },
    })
    expect(record.mock.calls.map(([session]) => session.minutes)).toEqual(minutes ? [minutes] : [])
  })

  it('leaves no trace of a break in log and history', () => {
    const engine = open()
    engine.operations.setSessionType('shortBreak')
    engine.operations.startTimer(5)
    vi.advanceTimersByTime(5 * minute)
    expect(engine.getState().lastSession).toMatchObject({ type: 'shortBreak', minutes: 5, sessionId: null })
    expect(engine.getState().focusHistory).toEqual([])
    expect(record).not.toHaveBeenCalled()
    expect(localStorage.getItem('focus_duration')).toBeNull()
  })
})

describe('the time left', () => {
  it('is right after the PC slept, also for an operation that comes before the next tick', () => {
    const engine = open()
    engine.operations.startTimer(25)
    sleep(10 * minute)
    engine.operations.pauseTimer()
    expect(engine.getState()).toMatchObject({ mode: 'paused', timeLeft: 900 })
    sleep(60 * minute)
    engine.operations.resumeTimer()
    vi.advanceTimersByTime(15 * minute)
    expect(engine.getState().mode).toBe('completed')
  })

  it('survives a restart while running and while paused', () => {
    open().operations.startTimer(25)
    sleep(4 * minute)
    const running = open()
    vi.advanceTimersByTime(second)
    expect(running.getState()).toMatchObject({ mode: 'running', timeLeft: 21 * 60 - 1 })
    running.operations.pauseTimer()
    sleep(60 * minute)
    expect(open().getState()).toMatchObject({ mode: 'paused', timeLeft: 21 * 60 - 1 })
  })

  it('logs a session that ended while the application was closed with its due end, and is silent about an old one', () => {
    vi.setSystemTime(new Date(2026, 2, 4, 23, 30))
    open().operations.startTimer(25)
    halt()
    sleep(9 * 60 * minute)
    const engine = open()
    vi.advanceTimersByTime(second)
    const endAt = new Date(2026, 2, 4, 23, 55).toISOString()
    expect(engine.getState()).toMatchObject({
      mode: 'setup',
      timeLeft: 1500,
      lastSession: null,
      focusHistory: [{ date: '2026-03-04', minutes: 25 }],
    })
    expect(record).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ endAt }))

    engine.operations.startTimer(25)
    sleep(50 * minute)
    vi.advanceTimersByTime(second)
    expect(engine.getState().mode).toBe('completed')
  })
})

it('lets operations of one click see each other', () => {
  const engine = open()
  engine.operations.startTimer(25)
  engine.operations.stopTimer()
  engine.operations.setDuration(5)
  expect(engine.getState()).toMatchObject({ mode: 'setup', duration: 5, timeLeft: 300 })
  engine.operations.startTimer()
  expect(engine.getState().timeLeft).toBe(300)
})

it('has nothing to pause before a session', () => {
  const engine = open()
  engine.operations.setMode('paused')
  expect(engine.getState().mode).toBe('setup')
})

it('is at rest when it was paused or left by the mode alone, also after a restart', () => {
  const engine = open()
  engine.operations.startTimer(10)
  vi.advanceTimersByTime(minute)
  engine.operations.setMode('paused')
  vi.advanceTimersByTime(30 * minute)
  expect(engine.getState()).toMatchObject({ mode: 'paused', timeLeft: 540, isActive: false })
  engine.operations.resumeTimer()
  vi.advanceTimersByTime(minute)
  engine.operations.setMode('setup')
  expect([engine.getState().isActive, open().getState().isActive]).toEqual([false, false])
  // What an earlier version has left there.
  localStorage.setItem('focus_isActive', 'true')
  expect(open().getState()).toMatchObject({ mode: 'setup', isActive: false })
})

it('counts a session as long as it was, whatever length is chosen meanwhile for the next', () => {
  const engine = open()
  engine.operations.startTimer(25)
  vi.advanceTimersByTime(15 * minute)
  engine.operations.setDuration(50)
  vi.advanceTimersByTime(10 * minute)
  expect(engine.getState()).toMatchObject({ mode: 'completed', lastSession: { minutes: 25 } })
  expect(record).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ minutes: 25 }))
  engine.operations.setDuration(50)
  engine.operations.setMode('setup')
  expect(engine.getState()).toMatchObject({ duration: 50, timeLeft: 3000 })
})

it.each([
  ['a key', () => halfway().stopTimer()],
  ['the mode', () => halfway().setMode('setup')],
  ['its end in the first minute', () => halfway(0).stopTimer({ summary: true })],
  ['its end, after a restart', () => (halfway(), open().operations.stopTimer())],
])('keeps the length chosen during a session that is left by %s', (_how, leave) => {
  leave()
  expect(open().getState()).toMatchObject({ mode: 'setup', duration: 50, timeLeft: 3000 })
  expect(localStorage.getItem('focus_duration')).toBe('50')
})

/** In a session of 25 minutes, in which the settings were changed to 50. */
function halfway(minutes = 12) {
  const { operations } = open()
  operations.startTimer(25)
  vi.advanceTimersByTime(minutes * minute)
  operations.setDuration(50)
  return operations
}

it.each([
  ['runs', () => {}],
  ['is paused', () => open().operations.pauseTimer()],
  ['ends while the window is closed', () => (halt(), sleep(20 * minute))],
])('counts 25 minutes for a session that %s, though another PC has chosen 50', (_how, goOn) => {
  open().operations.startTimer(25)
  vi.advanceTimersByTime(10 * minute)
  localStorage.setItem('focus_duration', '50')
  window.dispatchEvent(new StorageEvent('storage', { key: 'focus_duration' }))
  goOn()
  const engine = open()
  engine.operations.resumeTimer()
  vi.advanceTimersByTime(15 * minute)
  expect(engine.getState()).toMatchObject({ mode: 'completed', lastSession: { minutes: 25 } })
  engine.operations.setMode('setup')
  expect(engine.getState()).toMatchObject({ duration: 50, timeLeft: 3000 })
})

it('gives a break none of the minutes that were chosen for the next session', () => {
  const operations = halfway(25)
  operations.setSessionType('shortBreak')
  operations.startTimer(5)
  operations.stopTimer()
  expect(open().getState()).toMatchObject({ sessionType: 'shortBreak', duration: 5 })
})

it('tells its readers when the day changes', () => {
  vi.setSystemTime(new Date(2026, 2, 4, 23, 59, 30))
  const engine = open()
  const listener = vi.fn()
  engine.subscribe(listener)
  vi.advanceTimersByTime(minute)
  expect(listener).toHaveBeenCalledTimes(1)
})

it('starts with its defaults when page storage holds nonsense', () => {
  open()
  for (const key of [
    'mode',
    'timeLeft',
    'session_type',
    'linked_task',
    'last_session',
    'history',
    'parking_lot',
  ])
    localStorage.setItem(`focus_${key}`, '{nonsense')
  expect(open().getState()).toMatchObject({
    mode: 'setup',
    timeLeft: 1500,
    sessionType: 'focus',
    linkedTask: null,
    lastSession: null,
    focusHistory: [],
    parked: [],
  })
})

it('shows the break that was chosen when the page is opened again', () => {
  const { operations } = open()
  operations.setDuration(40)
  operations.setSessionType('shortBreak')
  operations.setDuration(7)
  expect(open().getState()).toMatchObject({ sessionType: 'shortBreak', duration: 7, timeLeft: 420 })
  expect(localStorage.getItem('focus_duration')).toBe('40')
})
