/**
 * Describes short sound cues as plain data, without touching an audio graph. Each cue lists timed
 * notes and pitch sweeps, together with a category, a priority, a length and a reverb share. Notes
 * refer by name to a voice, whose attack, detuning and partials stand in a table of their own.
 * Small builder functions turn positional arguments into these records, and the cue names are
 * derived from the finished table, so that a category's sample must be a cue that exists.
 */
export type CueCategory = 'focus' | 'wins' | 'notifications' | 'ui'
export type CueVoiceName = 'kalimba' | 'marimba' | 'bell' | 'soft' | 'musicbox' | 'pluck'

export type CueVoice = {
  /** Seconds. */
  readonly attack: number
  /** Cents by which the two oscillators on the fundamental are pulled apart. */
  readonly det: number
  /** Wave and low-pass sweep (Hz) of the music's melody; cue notes are always sines. */
  readonly type?: 'triangle'
  readonly filter?: readonly [from: number, to: number]
  /** Frequency ratio, gain, and decay as a factor of the note's own. */
  readonly partials: readonly { readonly r: number; readonly g: number; readonly d: number }[]
}

/** Times in seconds after the cue's start; `v` is a level factor. */
export type CueNote = {
  /**
   * The type takes any string, so the compiler does not catch a misspelt name. `noteFrequency`
   * reads this form, and answers 440 Hz for a text it cannot parse.
   */
  readonly n: string
  readonly t: number
  /**
   * A duration, not a point in time. Partials scale it: in a kalimba note of 0.4 s, the partial
   * with factor 0.5 decays over 0.2 s.
   */
  readonly d: number
  readonly v: number
  readonly voice: CueVoiceName
  /** The note starts at its frequency divided by this and slides up to it. */
  readonly glide?: number
}
export type CueSweep = {
  /**
   * The order gives the direction: the pop of `taskDone` climbs from 330 to 780, the thud of
   * `error` falls from 150 to 72.
   */
  readonly sweep: readonly [from: number, to: number]
  readonly t: number
  readonly d: number
  readonly v: number
  readonly shape: 'pop' | 'rise' | 'thud'
}
/**
 * The two have no common tag. They are told apart by their keys, since `sweep` exists only in the
 * one and `n` and `voice` only in the other; keep it so when adding fields.
 */
export type CueEvent = CueNote | CueSweep

export type SoundCue = {
  readonly cat: CueCategory
  /** 3 silences lower cues while it sounds. */
  readonly pri: 1 | 2 | 3
  /** Seconds. */
  readonly len: number
  /** Share sent into the reverb. */
  readonly wet: number
  readonly events: readonly CueEvent[]
}

/**
 * Each row is ratio, gain, decay factor, in that order: [2, 0.26, 0.5] is the octave at about a
 * quarter of the gain, dying in half the time.
 */
const partials = (...rows: readonly (readonly [number, number, number])[]) =>
  rows.map(([r, g, d]) => ({ r, g, d }))

/**
 * The first row of each voice is the fundamental at [1, 1, 1], so a note's own pitch, level and
 * decay hold for it unchanged; the other rows are relative to it, quieter and shorter.
 */
export const cueVoices: Readonly<Record<CueVoiceName, CueVoice>> = {
  kalimba: { attack: 0.004, det: 5, partials: partials([1, 1, 1], [2, 0.26, 0.5], [5.4, 0.07, 0.14]) },
  marimba: { attack: 0.003, det: 3, partials: partials([1, 1, 1], [4, 0.3, 0.3], [10, 0.05, 0.1]) },
  bell: { attack: 0.006, det: 6, partials: partials([1, 1, 1], [2, 0.3, 0.6], [3, 0.1, 0.35]) },
  soft: { attack: 0.03, det: 4, partials: partials([1, 1, 1]) },
  musicbox: { attack: 0.003, det: 4, partials: partials([1, 1, 1], [4, 0.22, 0.35], [6.3, 0.08, 0.18]) },
  pluck: {
    attack: 0.004,
    det: 3,
    type: 'triangle',
    filter: [3000, 600],
    partials: partials([1, 1, 1], [2, 0.2, 0.5]),
  },
}

/**
 * Without a slide the `glide` key is left out altogether. With 1.06, as in `timerResume`, G5 (784
 * Hz) starts near 740 Hz, about a semitone low.
 */
const note = (voice: CueVoiceName, n: string, t: number, d: number, v: number, glide?: number): CueNote =>
  glide === undefined ? { voice, n, t, d, v } : { voice, n, t, d, v, glide }

/**
 * Five numbers in a row that the compiler cannot tell apart: from, to, start, duration, level.
 */
const sweep = (
  shape: CueSweep['shape'],
  from: number,
  to: number,
  t: number,
  d: number,
  v: number,
): CueSweep => ({ shape, sweep: [from, to], t, d, v })

/** Evenly spaced notes of one voice. */
export const cueArpeggio = (
  names: readonly string[],
  voice: CueVoiceName,
  spacing: number,
  decay: number,
  velocity = 1,
  start = 0,
): CueNote[] => names.map((name, index) => note(voice, name, start + index * spacing, decay, velocity))

/**
 * `len` is not computed from the events. Keep it no shorter than the latest `t + d`: in `timerEnd`
 * that is 0.46 + 1.25 = 1.71, within 1.9.
 */
const cue = (
  cat: CueCategory,
  pri: SoundCue['pri'],
  len: number,
  wet: number,
  events: readonly CueEvent[],
): SoundCue => ({ cat, pri, len, wet, events })

/**
 * Notes after a spread arpeggio carry their own absolute times. In `habitsAllDone` the arpeggio
 * falls on 0, 0.09 and 0.18, and the bell at 0.27 continues the same spacing, so a new spacing
 * means moving the bell too.
 */
export const soundCues = {
  timerStart: cue('focus', 1, 0.7, 0.2, [
    note('kalimba', 'C5', 0, 0.32, 0.8),
    note('kalimba', 'G5', 0.1, 0.42, 1),
  ]),
  timerPause: cue('focus', 1, 0.2, 0.1, [note('marimba', 'C6', 0, 0.09, 0.85)]),
  timerResume: cue('focus', 1, 0.5, 0.15, [note('kalimba', 'G5', 0, 0.28, 0.65, 1.06)]),
  timerEnd: cue('focus', 3, 1.9, 0.3, [
    note('kalimba', 'C5', 0, 0.45, 0.85),
    note('kalimba', 'E5', 0.14, 0.45, 0.9),
    note('kalimba', 'G5', 0.28, 0.5, 1),
    note('bell', 'C6', 0.46, 1.2, 0.95),
    note('soft', 'C5', 0.46, 1.25, 0.3),
    note('soft', 'E5', 0.46, 1.25, 0.26),
    note('soft', 'G5', 0.46, 1.25, 0.26),
    note('kalimba', 'C7', 0.64, 0.4, 0.22),
    note('kalimba', 'G6', 0.74, 0.4, 0.2),
    note('kalimba', 'E7', 0.83, 0.4, 0.2),
    note('kalimba', 'C7', 0.93, 0.4, 0.17),
    note('kalimba', 'G7', 1.04, 0.45, 0.14),
  ]),
  breakEnd: cue('focus', 3, 1.1, 0.25, [
    note('marimba', 'D5', 0, 0.5, 0.6),
    note('kalimba', 'G5', 0.22, 0.7, 0.7),
  ]),
  tone: cue('focus', 1, 0.9, 0.3, [note('soft', 'C5', 0, 0.6, 0.5)]),
  habitCheck: cue('wins', 1, 0.6, 0.2, [
    note('kalimba', 'A5', 0, 0.42, 0.9),
    note('kalimba', 'E6', 0.05, 0.3, 0.32),
  ]),
  habitsAllDone: cue('wins', 2, 1.1, 0.25, [
    ...cueArpeggio(['C5', 'E5', 'G5'], 'kalimba', 0.09, 0.3),
    note('bell', 'C6', 0.27, 0.7, 1),
  ]),
  taskDone: cue('wins', 1, 0.3, 0.1, [
    sweep('pop', 330, 780, 0, 0.13, 1),
    note('marimba', 'A6', 0.03, 0.14, 0.12),
  ]),
  focusAllDone: cue('wins', 2, 1.2, 0.28, [
    ...cueArpeggio(['C5', 'E5', 'G5'], 'kalimba', 0.11, 0.35),
    note('bell', 'C5', 0.4, 0.75, 0.7),
    note('bell', 'E5', 0.4, 0.75, 0.6),
    note('bell', 'G5', 0.4, 0.75, 0.6),
    note('bell', 'C6', 0.4, 0.8, 0.7),
  ]),
  goalStep: cue('wins', 1, 0.7, 0.2, [
    note('marimba', 'G5', 0, 0.5, 0.85),
    note('kalimba', 'D6', 0.08, 0.35, 0.4),
  ]),
  goalAchieved: cue('wins', 2, 1.2, 0.3, [
    note('bell', 'C5', 0, 0.9, 0.7),
    note('bell', 'G5', 0.06, 0.9, 0.65),
    note('bell', 'E6', 0.12, 0.9, 0.7),
    note('kalimba', 'C7', 0.3, 0.4, 0.18),
    note('kalimba', 'G6', 0.4, 0.4, 0.16),
  ]),
  coin: cue('wins', 1, 0.7, 0.3, cueArpeggio(['E6', 'G6', 'C7', 'E7'], 'bell', 0.06, 0.22, 0.4)),
  chestOpen: cue('wins', 2, 0.9, 0.25, [
    sweep('thud', 140, 90, 0, 0.16, 0.5),
    note('soft', 'G4', 0.12, 0.5, 0.5, 1.1),
    note('soft', 'D5', 0.2, 0.5, 0.4),
  ]),
  cardReveal: cue('wins', 2, 1.3, 0.3, [
    note('bell', 'E5', 0, 0.9, 0.65),
    note('bell', 'B5', 0.07, 0.9, 0.6),
    note('kalimba', 'G6', 0.2, 0.4, 0.2),
    note('kalimba', 'E7', 0.3, 0.4, 0.15),
  ]),
  xpFill: cue('wins', 1, 1, 0.2, cueArpeggio(['C5', 'E5', 'G5', 'C6'], 'kalimba', 0.16, 0.3, 0.55)),
  levelUp: cue('wins', 2, 1.6, 0.3, [
    note('bell', 'C5', 0, 1.3, 0.7),
    note('bell', 'G5', 0.05, 1.3, 0.6),
    note('bell', 'C6', 0.1, 1.3, 0.7),
  ]),
  streakIgnite: cue('wins', 1, 0.8, 0.25, [
    sweep('rise', 260, 520, 0, 0.22, 0.35),
    note('marimba', 'A5', 0.14, 0.5, 0.6),
    note('kalimba', 'E6', 0.22, 0.4, 0.3),
  ]),
  notify: cue('notifications', 2, 1.1, 0.3, [
    note('bell', 'E5', 0, 0.7, 0.8),
    note('bell', 'B5', 0.2, 0.8, 0.7),
  ]),
  error: cue('notifications', 3, 0.5, 0.05, [sweep('thud', 150, 72, 0, 0.3, 0.6)]),
  undo: cue('ui', 1, 0.25, 0.1, [sweep('rise', 360, 740, 0, 0.11, 0.4)]),
  click: cue('ui', 1, 0.15, 0.05, [note('marimba', 'C6', 0, 0.07, 0.8)]),
} satisfies Readonly<Record<string, SoundCue>>

/**
 * A union of the literal names, because `satisfies` checks the table without widening its type.
 * With a `Record<string, SoundCue>` annotation this would be plain `string`.
 */
export type CueName = keyof typeof soundCues

/**
 * The compiler checks neither that each category has an entry here nor that `sample` belongs to
 * the category of its `key`.
 */
export const cueCategories: readonly {
  readonly key: CueCategory
  readonly label: string
  readonly desc: string
  readonly sample: CueName
}[] = [
  {
    key: 'focus',
    label: 'Focus and calm',
    desc: 'Timer start, pause and resume, the end of a session or a break, and breathing tones.',
    sample: 'timerEnd',
  },
  {
    key: 'wins',
    label: 'Wins',
    desc: 'Habit check-ins, finished tasks and goal steps, goals achieved and coins.',
    sample: 'habitsAllDone',
  },
  {
    key: 'notifications',
    label: 'Notifications',
    desc: "A gentle chime with Habits, Today's focus and Goals reminders, and a soft thud on errors.",
    sample: 'notify',
  },
  { key: 'ui', label: 'Interface clicks', desc: 'Tiny sounds for switches and Undo.', sample: 'undo' },
]

export const defaultSoundCategories: Readonly<Record<CueCategory, boolean>> = {
  focus: true,
  wins: true,
  notifications: true,
  ui: false,
}
