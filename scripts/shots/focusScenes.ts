/*
 * Brings the focus page into the states of its timer by writing them to the page's storage before
 * it loads. The stored times are counted from `moment`, where the page's clock starts as well, so
 * a session appears partway through without any waiting. The scenes then combine these states with
 * window sizes and a few clicks. The running and the finished session are also used for pictures
 * outside the focus page.
 */
import { click, clickFirst, clickText, inOrder, moment, seen, type, type Scene } from './scene.ts'

/**
 * Negative minutes lie in the past. A start at isoAt(-8) and 17 minutes left make up a session of
 * 25 minutes.
 */
const isoAt = (minutesFromNow: number) => new Date(moment.getTime() + minutesFromNow * 60_000).toISOString()

/** What the page's storage holds in the middle of a session. */
export const runningSession = {
  focus_mode: 'running',
  focus_isActive: true,
  focus_timeLeft: 17 * 60,
  focus_endTime: moment.getTime() + 17 * 60_000,
  focus_session_start: isoAt(-8),
  focus_linked_task: { id: 'covers', title: 'Sketch three covers for the winter booklet' },
}

/**
 * Ended one minute before `moment`, with no task linked to it.
 */
export const finishedSession = {
  focus_mode: 'completed',
  focus_last_session: {
    type: 'focus',
    minutes: 25,
    sessionId: 'session-1',
    taskId: null,
    taskTitle: null,
    endedAt: isoAt(-1),
  },
}

/**
 * With no end time, the rest of the session stands only in `focus_timeLeft`, which stays at 17 *
 * 60 = 1020 seconds.
 */
const pausedSession = { ...runningSession, focus_mode: 'paused', focus_isActive: false, focus_endTime: null }
/**
 * Only the type is added, so a break also has 17 minutes left and keeps the linked task.
 */
const breakOf = (type: 'shortBreak' | 'longBreak') => ({ ...runningSession, focus_session_type: type })
/**
 * Holds the task without any mode, so no session is stored with it.
 */
const linkedTask = { focus_linked_task: runningSession.focus_linked_task }
/**
 * Uses a key of its own, so it can be spread together with a session without replacing any of its
 * values.
 */
export const parkedThoughts = {
  focus_parking_lot: [
    { id: 'ines', text: 'Ask Ines about the paper for the covers', at: isoAt(-4) },
    {
      id: 'train',
      text: 'Train to the coast on the 28th: is the early one cheaper?',
      at: isoAt(-1),
    },
  ],
}
const chooseTask = clickText('Choose a task')

/**
 * The keys stored here need no cleaning up by the scenes: main.ts gathers the storage keys of all
 * listed scenes and removes them before it opens the next one.
 */
export const focusScenes: readonly Scene[] = [
  { name: 'focus-setup', data: 'week', route: 'focus' },
  { name: 'focus-setup-small', data: 'week', route: 'focus', size: [1000, 700], storage: linkedTask },
  { name: 'focus-setup-large', data: 'week', route: 'focus', size: [1920, 1080], storage: linkedTask },
  { name: 'focus-narrow', data: 'week', route: 'focus', size: [640, 1500], storage: linkedTask },
  {
    name: 'focus-music-off',
    data: 'week',
    route: 'focus',
    storage: { 'app-settings': { isMusicEnabled: false } },
  },
  { name: 'focus-running', data: 'week', route: 'focus', size: [1280, 1000], storage: runningSession },
  {
    name: 'focus-paused',
    data: 'week',
    route: 'focus',
    size: [1280, 1100],
    storage: { ...pausedSession, ...parkedThoughts },
  },
  { name: 'focus-parked', data: 'week', route: 'focus', size: [1280, 1000], storage: parkedThoughts },
  { name: 'focus-short-break', data: 'week', route: 'focus', storage: breakOf('shortBreak') },
  { name: 'focus-long-break', data: 'week', route: 'focus', storage: breakOf('longBreak') },
  { name: 'focus-completed', data: 'week', route: 'focus', size: [1280, 1000], storage: finishedSession },
  { name: 'focus-checklist', data: 'week', route: 'focus', storage: linkedTask, steps: click('Start focus') },
  {
    name: 'focus-switch',
    data: 'week',
    route: 'focus',
    storage: runningSession,
    steps: clickFirst('[role=tab]:last-child'),
  },
  { name: 'focus-picker', data: 'week', route: 'focus', steps: chooseTask },
  { name: 'focus-picker-heavy', data: 'heavy', route: 'focus', steps: chooseTask },
  {
    name: 'focus-picker-none',
    data: 'week',
    route: 'focus',
    steps: inOrder(chooseTask, seen('[role=dialog]'), type('submarine')),
  },
]
