import { createCueBus, type CueBus } from './cues/cueRenderer.ts'

/** Cues and music share one audio graph a page. It is made at the first sound and sleeps when nobody needs it. */
type SharedGraph = { readonly context: AudioContext; readonly cueBus: CueBus }

let shared: SharedGraph | null = null
let keepAwakeUntil = 0
let musicHolds = false

const ignored = () => undefined

/** Null where the platform has no audio graph. */
export function sharedGraph(): SharedGraph | null {
  if (shared && shared.context.state !== 'closed') return shared
  shared = null
  if (typeof AudioContext === 'undefined') return null
  try {
    const context = new AudioContext({ latencyHint: 'interactive' })
    shared = { context, cueBus: createCueBus(context, 0.5) }
  } catch {
    return null
  }
  return shared
}

export const ensureAudioGraph = (): boolean => sharedGraph() !== null

export function wakeGraph(context: AudioContext): void {
  if (context.state === 'suspended') void context.resume().catch(ignored)
}

/** Milliseconds since the epoch. */
export function keepGraphAwake(until: number): void {
  keepAwakeUntil = Math.max(keepAwakeUntil, until)
}

/** Playing or paused music keeps the graph from sleeping. */
export function setMusicHolds(holds: boolean): void {
  musicHolds = holds
}

export function sleepIfIdle(): void {
  if (musicHolds || Date.now() < keepAwakeUntil || shared?.context.state !== 'running') return
  void shared.context.suspend().catch(ignored)
}
