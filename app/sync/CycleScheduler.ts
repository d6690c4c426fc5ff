export const NUDGE_MS = 2000
export const ACTIVE_MS = 60_000
export const IDLE_MS = 300_000
export const NET_POLL_MS = 15_000
export const BACKOFF_BASE_MS = 5000
export const BACKOFF_CAP_MS = 300_000
const START_MS = 300
const RECONNECT_MS = 500

/** The wait after a number of failures in a row, counted from 1. */
export const backoff = (failures: number): number =>
  Math.min(BACKOFF_CAP_MS, BACKOFF_BASE_MS * 2 ** (failures - 1))

export type SchedulerOptions = {
  /** Runs one cycle. */
  readonly run: () => Promise<{ readonly ok: boolean }>
  readonly isOnline?: () => boolean
  /** Whether somebody can see a window. */
  readonly isVisible?: () => boolean
  readonly intervals?: { readonly active?: number; readonly idle?: number; readonly nudge?: number }
}

/** Decides when a background cycle runs, one at a time. */
export type CycleScheduler = {
  readonly start: () => void
  readonly stop: () => void
  /** Something was written here: a cycle soon, once the writing pauses. Never shortens the wait after a failure. */
  readonly nudge: () => void
  readonly now: () => void
  readonly isActive: () => boolean
  readonly isRunning: () => boolean
  readonly failures: () => number
}

export function createScheduler({
  run,
  isOnline = () => true,
  isVisible = () => true,
  intervals = {},
}: SchedulerOptions): CycleScheduler {
  const activeMs = intervals.active || ACTIVE_MS
  const idleMs = intervals.idle || IDLE_MS
  const nudgeMs = intervals.nudge || NUDGE_MS

  let active = false
  let running = false
  /** A cycle was asked for while one ran. */
  let again = false
  let failures = 0
  let wasOnline = true
  /** Since when a nudge waits. */
  let nudgedAt: number | null = null
  let timer: NodeJS.Timeout | undefined
  let netPoll: NodeJS.Timeout | undefined

  function arm(delay: number): void {
    clearTimeout(timer)
    if (active) timer = setTimeout(() => void tick(), delay)
  }

  async function tick(): Promise<void> {
    if (!active) return
    if (running) {
      again = true
      return
    }
    running = true
    nudgedAt = null
    const ok = await run().then(
      (answer) => answer.ok,
      () => false,
    )
    running = false
    failures = ok ? 0 : failures + 1
    const wanted = again
    again = false
    if (!ok) arm(backoff(failures))
    else if (wanted) arm(nudgeMs)
    else arm(isVisible() && isOnline() ? activeMs : idleMs)
  }

  /** Each write moves the cycle back, but somebody who writes without a pause is not left out for good. */
  function armSoon(): void {
    const now = performance.now()
    nudgedAt ??= now
    arm(Math.max(0, Math.min(nudgeMs, nudgedAt + activeMs - now)))
  }

  function watchNetwork(): void {
    const online = isOnline()
    if (online && !wasOnline) {
      failures = 0
      arm(RECONNECT_MS)
    }
    wasOnline = online
  }

  return {
    start: () => {
      if (active) return
      active = true
      failures = 0
      wasOnline = isOnline()
      netPoll = setInterval(watchNetwork, NET_POLL_MS)
      arm(START_MS)
    },
    stop: () => {
      active = false
      again = false
      nudgedAt = null
      clearTimeout(timer)
      clearInterval(netPoll)
    },
    nudge: () => {
      if (!active) return
      if (running) again = true
      else if (failures === 0) armSoon()
    },
    now: () => {
      if (!active) return
      failures = 0
      if (running) again = true
      else arm(0)
    },
    isActive: () => active,
    isRunning: () => running,
    failures: () => failures,
  }
}
