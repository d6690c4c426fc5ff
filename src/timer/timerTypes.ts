import type { SessionType, TimerMode } from '@bridge/status.ts'

export type { SessionType, TimerMode }

/** Session types with their usual lengths, in the order in which the timer page offers them. */
export const timerModes: Readonly<Record<SessionType, { readonly label: string; readonly minutes: number }>> =
  {
    focus: { label: 'Focus', minutes: 25 },
    shortBreak: { label: 'Short break', minutes: 5 },
    longBreak: { label: 'Long break', minutes: 15 },
  }

export type LinkedTask = {
  readonly id: string
  readonly title: string
  readonly description?: string
  readonly category?: string
  readonly estimated_minutes?: number
}

export type ParkedThought = { readonly id: string; readonly text: string; readonly at: string }

/** The session that just ended. */
export type LastSession = {
  readonly type: SessionType
  readonly minutes: number
  /** Only a focus session that was ended early has this. */
  readonly interrupted?: true
  /** Its row in the focus-session log; null for a break. */
  readonly sessionId: string | null
  readonly taskId: string | null
  readonly taskTitle: string | null
  readonly endedAt: string
}

/** Focused minutes of one local day (yyyy-MM-dd). */
export type FocusDay = { readonly date: string; readonly minutes: number }

export type TimerOperations = {
  /** Starts a session from any mode; without minutes, one of the current duration. */
  startTimer(minutes?: number): void
  pauseTimer(): void
  resumeTimer(): void
  /** Ends the session early; `summary` asks for the session-end view if there is anything to sum up. */
  stopTimer(options?: { readonly summary?: boolean }): void
  adjustDuration(delta: number): void
  /** For the next session; one under way keeps its length. */
  setDuration(minutes: number): void
  /** The mode alone: no cue, nothing recorded. */
  setMode(mode: TimerMode): void
  formatTime(seconds: number): string
  setDailyGoalHours(hours: number): void
  getTodayMinutes(): number
  getYesterdayMinutes(): number
  /** Days in a row that met the daily goal. */
  getStreak(): number
  setSessionType(type: SessionType): void
  setLinkedTask(task: LinkedTask | null): void
  addParked(text: string | null | undefined): void
  removeParked(id: string): void
  clearParked(): void
  restoreParked(thought: ParkedThought | null | undefined, index?: number): void
  setLastSession(session: LastSession | null): void
}

export type TimerValue = TimerOperations & {
  /** Minutes of the session being set up or run. */
  readonly duration: number
  /** Seconds. */
  readonly timeLeft: number
  readonly isActive: boolean
  readonly mode: TimerMode
  readonly sessionType: SessionType
  readonly linkedTask: LinkedTask | null
  readonly parked: readonly ParkedThought[]
  readonly lastSession: LastSession | null
  readonly focusHistory: readonly FocusDay[]
  readonly dailyGoalHours: number
}
