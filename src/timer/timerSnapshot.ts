import type { MiniCommand, TimerSnapshot } from '@bridge/status.ts'
import { lastParkedAt } from './parkedThoughts.ts'
import { timerModes, type SessionType, type TimerValue } from './timerTypes.ts'

type SnapshotSource = Pick<
  TimerValue,
  'timeLeft' | 'mode' | 'duration' | 'sessionType' | 'linkedTask' | 'parked' | 'lastSession'
>

/** What the mini timer window shows. `sessionStart` is the stored start of the session, if there is one. */
export function timerSnapshot(
  timer: SnapshotSource,
  { focusLines, sessionStart }: { readonly focusLines?: boolean; readonly sessionStart: string | null },
): Required<TimerSnapshot> {
  const { lastSession } = timer
  const isUnderWay = timer.mode === 'running' || timer.mode === 'paused'
  return {
    timeLeft: timer.timeLeft,
    mode: timer.mode,
    duration: timer.duration,
    sessionType: timer.sessionType,
    linkedTaskTitle: timer.linkedTask?.title || null,
    focusLines: focusLines !== false,
    sessionStart: isUnderWay ? sessionStart : null,
    lastParkedAt: lastParkedAt(timer.parked),
    lastMinutes: lastSession?.minutes ?? null,
    lastType: lastSession?.type ?? null,
    lastInterrupted: lastSession?.interrupted === true,
  }
}

/** The length that the settings give a session type; a missing or impossible one counts as the usual length. */
export function sessionMinutes(
  type: SessionType,
  lengths: Readonly<Partial<Record<SessionType, unknown>>> | null | undefined,
): number {
  return Number(lengths?.[type]) || timerModes[type].minutes
}

type Commanded = Pick<
  TimerValue,
  'startTimer' | 'pauseTimer' | 'resumeTimer' | 'setLastSession' | 'setSessionType'
>

/** Carries out a button of the mini timer window. Words that are no command change nothing. */
export function runMiniCommand(
  command: MiniCommand,
  timer: Commanded,
  lengths: Readonly<Partial<Record<SessionType, unknown>>> | null | undefined,
): void {
  const startNew = (type: SessionType) => {
    timer.setLastSession(null)
    timer.setSessionType(type)
    timer.startTimer(sessionMinutes(type, lengths))
  }
  if (command === 'start') timer.startTimer()
  else if (command === 'pause') timer.pauseTimer()
  else if (command === 'resume') timer.resumeTimer()
  else if (command === 'break') startNew('shortBreak')
  else if (command === 'focus') startNew('focus')
}
