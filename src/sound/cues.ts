import { isRecord, readStored, readStoredJson } from '@/platform/pageStorage.ts'
import { ensureAudioGraph, keepGraphAwake, sharedGraph, sleepIfIdle, wakeGraph } from './audioGraph.ts'
import {
  cueVolume,
  findCue,
  hasRoom,
  muteReason,
  noTraffic,
  withCue,
  type CueOptions,
  type CueSettings,
  type MuteReason,
} from './cues/cueGate.ts'
import { cueLevel, playCueEvents } from './cues/cueRenderer.ts'
import type { CueName } from './cues/cueTables.ts'

export type { CueSettings } from './cues/cueGate.ts'
export { cueCategories, defaultSoundCategories } from './cues/cueTables.ts'
export type { CueCategory, CueName } from './cues/cueTables.ts'

/** Today is drawn by then, and hardly anybody has clicked yet. */
const startMs = 600
/** A new graph runs a moment after it was made. */
const settleMs = 700

let settingsSnapshot: CueSettings | null = null
let traffic = noTraffic
let sleepTimer: ReturnType<typeof setTimeout> | undefined

/** The settings that the gate reads from now on; null makes it read page storage again. */
export function setCueSettings(settings: CueSettings | null | undefined): void {
  settingsSnapshot = settings ?? null
}

export function readCueSettings(): CueSettings {
  if (settingsSnapshot) return settingsSnapshot
  const stored = readStoredJson('app-settings')
  return isRecord(stored) ? (stored as CueSettings) : {}
}

export const cueMuteReason = (name: CueName, options: CueOptions = {}): MuteReason | null =>
  muteReason(name, options, {
    settings: readCueSettings(),
    now: new Date(),
    focusMode: readStored('focus_mode'),
    focusType: readStored('focus_session_type'),
  })

/** True when the cue sounds. Never throws; callers never check settings themselves. */
export function playCue(name: CueName, options: CueOptions = {}): boolean {
  try {
    return sound(name, options)
  } catch {
    return false
  }
}

/** An audio graph takes its time; made in a quiet moment, the click of the first cue does not wait for it. */
export function prepareCues(): () => void {
  let request = 0
  const timer = setTimeout(() => {
    request = requestIdleCallback(() => {
      if (cueMuteReason('taskDone') !== null || !ensureAudioGraph()) return
      setTimeout(sleepIfIdle, settleMs)
    })
  }, startMs)
  return () => {
    clearTimeout(timer)
    if (request) cancelIdleCallback(request)
  }
}

function sound(name: CueName, options: CueOptions): boolean {
  const cue = findCue(name)
  if (!cue || cueMuteReason(name, options) !== null) return false
  const now = Date.now()
  if (!hasRoom(traffic, name, cue, now)) return false
  const graph = sharedGraph()
  if (!graph) return false

  const { context, cueBus } = graph
  const volume = Math.min(1, cueVolume(readCueSettings()))
  wakeGraph(context)
  cueBus.master.gain.setTargetAtTime(cueLevel(volume), context.currentTime, 0.01)
  playCueEvents(context, cueBus, cue, context.currentTime + 0.03)

  traffic = withCue(traffic, name, cue, now)
  keepGraphAwake(now + (cue.len + 0.5) * 1000)
  clearTimeout(sleepTimer)
  sleepTimer = setTimeout(sleepIfIdle, cue.len * 1000 + 1600)
  return true
}
