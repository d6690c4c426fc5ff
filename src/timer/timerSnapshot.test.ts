import { expect, it, vi } from 'vitest'
import type { MiniCommand } from '@bridge/status.ts'
import { runMiniCommand, timerSnapshot } from './timerSnapshot.ts'

const timer = {
  timeLeft: 1200,
  mode: 'running',
  duration: 25,
  sessionType: 'focus',
  linkedTask: { id: 't', title: '' },
  parked: [{ id: 'p', text: 'x', at: '1970-01-01T00:00:05.000Z' }],
  lastSession: null,
} as const

it('says what the mini window shows', () => {
  expect(timerSnapshot(timer, { sessionStart: 'then' })).toEqual({
    timeLeft: 1200,
    mode: 'running',
    duration: 25,
    sessionType: 'focus',
    linkedTaskTitle: null,
    focusLines: true,
    sessionStart: 'then',
    lastParkedAt: 5000,
    lastMinutes: null,
    lastType: null,
    lastInterrupted: false,
  })
  const ended = { ...timer, mode: 'completed', parked: [] } as const
  expect(timerSnapshot(ended, { sessionStart: 'then' })).toMatchObject({
    sessionStart: null,
    lastParkedAt: 0,
  })
})

it.each([
  ['start', {}, ['startTimer()']],
  ['pause', {}, ['pauseTimer()']],
  ['resume', {}, ['resumeTimer()']],
  ['break', { shortBreak: 10 }, ['setLastSession(null)', 'setSessionType(shortBreak)', 'startTimer(10)']],
  ['break', { shortBreak: 0 }, ['setLastSession(null)', 'setSessionType(shortBreak)', 'startTimer(5)']],
  ['focus', { focus: 'x' }, ['setLastSession(null)', 'setSessionType(focus)', 'startTimer(25)']],
  ['explode', {}, []],
])('carries out "%s" with the lengths %o', (command, lengths, expected) => {
  const calls: string[] = []
  const note = (name: string) => vi.fn((...values: unknown[]) => void calls.push(`${name}(${values.join()})`))
  runMiniCommand(
    command as MiniCommand,
    {
      startTimer: note('startTimer'),
      pauseTimer: note('pauseTimer'),
      resumeTimer: note('resumeTimer'),
      setLastSession: vi.fn((session) => void calls.push(`setLastSession(${session})`)),
      setSessionType: note('setSessionType'),
    },
    lengths,
  )
  expect(calls).toEqual(expected)
})
