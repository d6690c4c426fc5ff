/*
 * Checks the two halves of the cue gate: the reason a cue is muted, and whether it finds room
 * after earlier cues. The first table passes settings, clock and focus state in directly, so no
 * page storage or real time is involved. The second replays cues at given milliseconds, carrying
 * the traffic state from one call to the next. Both rely on the categories, ranks and lengths in
 * the real cue table, so retuning a cue there can change what is expected here.
 */
import { describe, expect, it } from 'vitest'
import {
  findCue,
  hasRoom,
  muteReason,
  noTraffic,
  withCue,
  type CueSettings,
  type MuteReason,
} from './cueGate.ts'
import type { CueName } from './cueTables.ts'

/**
 * The range spans midnight: 23:30 lies inside it, and 07:00 is already outside.
 */
const quiet = { notifications: { quiet: { enabled: true, from: '22:00', to: '07:00' } } }
/**
 * Months count from 0, so 2 is March. The time is local.
 */
const at = (hour: number, minute = 0) => new Date(2026, 2, 4, hour, minute)

type Case = readonly [
  cue: string,
  reason: MuteReason | null,
  around: { settings?: CueSettings; now?: Date; focusMode?: string; focusType?: string; sample?: boolean },
]

describe('mute reason', () => {
  // Some rows meet two reasons at once to pin the order of the checks: at 23:00 with wins switched
  // off the answer is "category", not "quiet". A sample passes the later checks but not "off" or
  // "volume". "toString" makes sure that names inherited by every object do not count as cues.
  it.each<Case>([
    ['taskDone', null, {}],
    ['toString', 'unknown', {}],
    ['taskDone', 'off', { settings: { soundEnabled: false }, sample: true }],
    ['taskDone', 'volume', { settings: { soundVolume: 0 }, sample: true }],
    ['undo', 'category', {}],
    ['undo', null, { sample: true }],
    ['undo', null, { settings: { soundCategories: { ui: true } } }],
    ['taskDone', 'category', { settings: { soundCategories: { wins: false }, ...quiet }, now: at(23) }],
    ['notify', 'quiet', { settings: quiet, now: at(23, 30) }],
    ['notify', null, { settings: quiet, now: at(7) }],
    ['notify', null, { settings: quiet, now: at(23, 30), sample: true }],
    ['coin', 'session', { focusMode: 'running' }],
    ['coin', 'session', { focusMode: 'paused', focusType: 'focus' }],
    ['timerPause', null, { focusMode: 'running' }],
    ['coin', null, { focusMode: 'running', focusType: 'shortBreak' }],
    ['coin', null, { focusMode: 'completed' }],
  ])('%s: %s %o', (cue, reason, { settings = {}, now = at(12), focusMode, focusType, sample }) => {
    const around = { settings, now, focusMode: focusMode ?? null, focusType: focusType ?? null }
    expect(muteReason(cue, { sample }, around)).toBe(reason)
  })
})

describe('cues one after another', () => {
  /** Plays the cues at their times and answers which of them found room. */
  const play = (...calls: readonly (readonly [name: CueName, ms: number])[]) => {
    let traffic = noTraffic
    return calls.map(([name, now]) => {
      const cue = findCue(name)!
      const sounds = hasRoom(traffic, name, cue, now)
      // Recorded only when the cue sounds. In the last row taskDone is refused at 100 and must
      // pass at 151, measured from the coin at 0; had the refusal counted, only 51 ms would have
      // gone by.
      if (sounds) traffic = withCue(traffic, name, cue, now)
      return sounds
    })
  }

  it.each<readonly [string, readonly (readonly [CueName, number])[], readonly boolean[]]>([
    [
      'equal rank needs a gap',
      [
        ['coin', 0],
        ['taskDone', 149],
        ['taskDone', 150],
      ],
      [true, false, true],
    ],
    [
      'higher rank needs none',
      [
        ['taskDone', 0],
        ['notify', 50],
      ],
      [true, true],
    ],
    [
      'a cue rests for its own length',
      [
        ['taskDone', 0],
        ['taskDone', 299],
        ['taskDone', 300],
      ],
      [true, false, true],
    ],
    [
      'rank 3 keeps lower ones out until it has ended',
      [
        ['timerEnd', 0],
        ['notify', 1000],
        ['habitCheck', 1899],
        ['habitCheck', 1900],
      ],
      [true, false, false, true],
    ],
    [
      'rank 3 needs only the gap',
      [
        ['timerEnd', 0],
        ['error', 149],
        ['error', 150],
      ],
      [true, false, true],
    ],
    [
      'a refused cue changes nothing',
      [
        ['coin', 0],
        ['taskDone', 100],
        ['taskDone', 151],
      ],
      [true, false, true],
    ],
  ])('%s', (_name, calls, heard) => {
    expect(play(...calls)).toEqual(heard)
  })
})
