import { isQuietHours, type QuietHours } from '@/platform/quietHours.ts'
import {
  defaultSoundCategories,
  soundCues,
  type CueCategory,
  type CueName,
  type SoundCue,
} from './cueTables.ts'

/** What the gate reads of the settings object. */
export type CueSettings = {
  readonly soundEnabled?: boolean
  /** 0 to 1. */
  readonly soundVolume?: number
  readonly soundCategories?: Readonly<Partial<Record<CueCategory, boolean>>>
  readonly notifications?: { readonly quiet?: Partial<QuietHours> }
}
export type CueOptions = {
  /** A preview on the settings page: sounds in silent categories, quiet hours and focus sessions too. */
  readonly sample?: boolean
}
export type MuteReason = 'unknown' | 'off' | 'volume' | 'category' | 'quiet' | 'session'

export type CueSurroundings = {
  readonly settings: CueSettings
  readonly now: Date
  /** The focus timer's mode and session type as page storage has them. */
  readonly focusMode: string | null
  readonly focusType: string | null
}

export const findCue = (name: string): SoundCue | undefined =>
  Object.hasOwn(soundCues, name) ? soundCues[name as CueName] : undefined

export const cueVolume = (settings: CueSettings): number => Number(settings.soundVolume ?? 0.5)

/** Why a cue must stay silent; null when it may sound. The first reason that applies is the answer. */
export function muteReason(name: string, options: CueOptions, around: CueSurroundings): MuteReason | null {
  const { settings } = around
  const cue = findCue(name)
  if (!cue) return 'unknown'
  if (settings.soundEnabled === false) return 'off'
  if (!(cueVolume(settings) > 0)) return 'volume'
  if (options.sample) return null
  if ({ ...defaultSoundCategories, ...settings.soundCategories }[cue.cat] !== true) return 'category'
  if (isQuietHours(settings.notifications?.quiet, around.now)) return 'quiet'
  const isFocusing =
    (around.focusMode === 'running' || around.focusMode === 'paused') &&
    (around.focusType ?? 'focus') === 'focus'
  return isFocusing && cue.cat !== 'focus' ? 'session' : null
}

/** Milliseconds between two cues of equal rank. */
const gapMs = 150

/** What sounded lately. Times are milliseconds since the epoch. */
export type CueTraffic = {
  readonly lastAt: number
  readonly lastPriority: number
  /** Until then only cues of priority 3 sound. */
  readonly blockedUntil: number
  readonly restsUntil: Readonly<Partial<Record<string, number>>>
}
export const noTraffic: CueTraffic = { lastAt: -Infinity, lastPriority: 0, blockedUntil: 0, restsUntil: {} }

export function hasRoom(traffic: CueTraffic, name: string, cue: SoundCue, now: number): boolean {
  if ((traffic.restsUntil[name] ?? 0) > now) return false
  if (now - traffic.lastAt < gapMs && cue.pri <= traffic.lastPriority) return false
  return now >= traffic.blockedUntil || cue.pri === 3
}

export function withCue(traffic: CueTraffic, name: string, cue: SoundCue, now: number): CueTraffic {
  const endsAt = now + cue.len * 1000
  return {
    lastAt: now,
    lastPriority: cue.pri,
    blockedUntil: cue.pri === 3 ? endsAt : traffic.blockedUntil,
    restsUntil: { ...traffic.restsUntil, [name]: endsAt },
  }
}
