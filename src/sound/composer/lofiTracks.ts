/*
 * Holds a fixed list of lofi tracks as plain data: tempo, chords, drum patterns, choice of voices,
 * sound settings and a loudness trim for each. The type holds every entry to one shape, and a
 * small helper turns compact chord text into the two lists that shape asks for while the module
 * loads. A map built once from the same list then answers look-ups by id. Both exports share the
 * same track objects, so the list is the one place to add or change a track.
 */
import type { CueVoiceName } from '../cues/cueTables.ts'

/** Sixteen steps of a bar: "x" is a hit, "." a rest. */
type Pattern = string

/** What the composer and the band need to know of a track. Nothing of it is recorded. */
export type LofiTrack = {
  /**
   * The compiler checks the prefix but not that the rest is unique. Two entries with one id would
   * both stay in the list, while the map would keep just the later one.
   */
  readonly id: `builtin:lofi-${string}`
  readonly name: string
  readonly blurb: string
  readonly group: 'lofi'
  readonly type: 'builtin'
  readonly seed: number
  readonly bpm: number
  /** 0.5 is straight; more delays every second step. */
  readonly swing: number
  /**
   * Free text, such as "D dorian" or "Ab". Nothing here ties it to the chords, so moving a track
   * to another key means editing both.
   */
  readonly key: string
  /**
   * The two lists need not be equally long: "Am9 Dm9 G13 Cmaj7" stands beside "Fmaj7 E7b9", four
   * chords against two. Code that walks them must take the length from the list at hand.
   */
  readonly progressions: readonly [main: readonly string[], alternate: readonly string[]]
  readonly drums: {
    readonly family: 'boombap' | 'laidback' | 'halftime' | 'sparse'
    readonly snareVoice: 'rim' | 'brush' | 'snare'
    /**
     * Kick, snare and hat share one grid. Counting steps from 0, "x.....x...x....." hits on 0, 6
     * and 10. The type is a plain string, so a pattern of 15 characters would still compile.
     */
    readonly kick: Pattern
    /**
     * Hits on steps 4 and 12 in the boombap and laidback tracks, and on step 8 alone in the
     * halftime and sparse ones. The compiler does not link family and pattern, so change them
     * together.
     */
    readonly snare: Pattern
    readonly hat: Pattern
    readonly ghostProb: number
    readonly hatSkipProb: number
    /** Bars from one fill to the next. */
    readonly fillEvery: number
  }
  readonly keys: 'rhodes' | 'felt'
  readonly comp: 'whole' | 'push' | 'stabs'
  readonly bass: 'root' | 'rootFifth' | 'glide'
  /** The voice of the melody; null for a track without one. */
  readonly lead: CueVoiceName | null
  /**
   * Goes with lead: 0 wherever lead is null, 0.3 to 0.5 where a voice is named. The type does not
   * enforce the pair.
   */
  readonly leadDensity: number
  /** Levels from 0 to 1. */
  readonly texture: { readonly vinyl: number; readonly rain: number; readonly crickets: number }
  readonly tone: {
    /** Hz. */
    readonly lowpass: number
    readonly lfoDepth: number
    /**
     * A cent is a hundredth of a semitone, so 10 cents, the largest value below, shifts a pitch by
     * about 0.6 percent.
     */
    readonly wowCents: number
    readonly drive: number
    readonly reverb: number
  }
  /** Brings the tracks to one loudness. */
  readonly trimDb: number
}

/**
 * Splits on single spaces: "Am9 D9sus" becomes Am9 and D9sus, while two spaces in a row would add
 * an empty chord name between them. The const assertion keeps the result a pair; without it the
 * type would be an array of any length, which progressions does not accept.
 */
const chords = (main: string, alternate: string) => [main.split(' '), alternate.split(' ')] as const

/**
 * trimDb runs from -8.7 to -5.8 here, an amplitude factor of about 0.37 to 0.51 (10 to the power
 * of dB / 20). Because it evens out loudness, a change to a track's voices, textures or drive can
 * put its trim out of step with the others.
 */
export const lofiTracks: readonly LofiTrack[] = [
  {
    id: 'builtin:lofi-dew',
    name: 'Morning dew',
    blurb: 'Bright keys, a gentle beat',
    group: 'lofi',
    type: 'builtin',
    seed: 1101,
    bpm: 76,
    swing: 0.56,
    key: 'F',
    progressions: chords('Fmaj9 Em7 Dm9 Cmaj7', 'Dm9 Em7 Fmaj9 Cmaj7'),
    drums: {
      family: 'boombap',
      snareVoice: 'rim',
      kick: 'x.....x...x.....',
      snare: '....x.......x...',
      hat: 'x.x.x.x.x.x.x.x.',
      ghostProb: 0.15,
      hatSkipProb: 0.15,
      fillEvery: 8,
    },
    keys: 'rhodes',
    comp: 'push',
    bass: 'root',
    lead: 'kalimba',
    leadDensity: 0.3,
    texture: { vinyl: 0.3, rain: 0, crickets: 0 },
    tone: { lowpass: 4200, lfoDepth: 350, wowCents: 7, drive: 1.3, reverb: 0.16 },
    trimDb: -8.6,
  },
  {
    id: 'builtin:lofi-moss',
    name: 'Moss and tea',
    blurb: 'Brushed drums and warm chords',
    group: 'lofi',
    type: 'builtin',
    seed: 2203,
    bpm: 72,
    swing: 0.58,
    key: 'D dorian',
    progressions: chords('Dm9 G13 Cmaj9 Am7', 'Am7 Dm9 Cmaj9 G13'),
    drums: {
      family: 'laidback',
      snareVoice: 'brush',
      kick: 'x......x..x.....',
      snare: '....x.......x...',
      hat: 'x.x.x.x.x.x.x.x.',
      ghostProb: 0.25,
      hatSkipProb: 0.2,
      fillEvery: 8,
    },
    keys: 'felt',
    comp: 'whole',
    bass: 'rootFifth',
    lead: null,
    leadDensity: 0,
    texture: { vinyl: 0.35, rain: 0, crickets: 0 },
    tone: { lowpass: 3800, lfoDepth: 300, wowCents: 8, drive: 1.4, reverb: 0.18 },
    trimDb: -6.7,
  },
  {
    id: 'builtin:lofi-window',
    name: 'Window seat',
    blurb: 'Rain on the glass, slow keys',
    group: 'lofi',
    type: 'builtin',
    seed: 3307,
    bpm: 70,
    swing: 0.57,
    key: 'Ab',
    progressions: chords('Dbmaj9 Cm7 Bbm9 Eb13sus', 'Bbm9 Eb13sus Dbmaj9 Cm7'),
    drums: {
      family: 'laidback',
      snareVoice: 'snare',
      kick: 'x......x..x.....',
      snare: '....x.......x...',
      hat: 'x...x...x...x...',
      ghostProb: 0.1,
      hatSkipProb: 0.2,
      fillEvery: 8,
    },
    keys: 'rhodes',
    comp: 'whole',
    bass: 'root',
    lead: null,
    leadDensity: 0,
    texture: { vinyl: 0.25, rain: 0.5, crickets: 0 },
    tone: { lowpass: 3600, lfoDepth: 300, wowCents: 7, drive: 1.3, reverb: 0.22 },
    trimDb: -6.8,
  },
  {
    id: 'builtin:lofi-lanterns',
    name: 'Paper lanterns',
    blurb: 'A music box over a soft groove',
    group: 'lofi',
    type: 'builtin',
    seed: 4409,
    bpm: 82,
    swing: 0.55,
    key: 'A minor',
    progressions: chords('Am9 Dm9 G13 Cmaj7', 'Fmaj7 E7b9'),
    drums: {
      family: 'boombap',
      snareVoice: 'snare',
      kick: 'x.....x...x.....',
      snare: '....x.......x...',
      hat: 'x.x.x.x.x.x.x.x.',
      ghostProb: 0.2,
      hatSkipProb: 0.15,
      fillEvery: 8,
    },
    keys: 'rhodes',
    comp: 'push',
    bass: 'rootFifth',
    lead: 'musicbox',
    leadDensity: 0.4,
    texture: { vinyl: 0.3, rain: 0, crickets: 0 },
    tone: { lowpass: 4300, lfoDepth: 350, wowCents: 6, drive: 1.3, reverb: 0.17 },
    trimDb: -8.7,
  },
  {
    id: 'builtin:lofi-orchard',
    name: 'Slow orchard',
    blurb: 'Half-time, deep and unhurried',
    group: 'lofi',
    type: 'builtin',
    seed: 5501,
    bpm: 68,
    swing: 0.56,
    key: 'Eb',
    progressions: chords('Ebmaj9 Gm7 Abmaj7 Bb7sus', 'Abmaj7 Bb7sus Ebmaj9 Gm7'),
    drums: {
      family: 'halftime',
      snareVoice: 'snare',
      kick: 'x.........x.....',
      snare: '........x.......',
      hat: 'x.x.x.x.x.x.x.x.',
      ghostProb: 0.12,
      hatSkipProb: 0.25,
      fillEvery: 8,
    },
    keys: 'felt',
    comp: 'whole',
    bass: 'glide',
    lead: null,
    leadDensity: 0,
    texture: { vinyl: 0.3, rain: 0, crickets: 0 },
    tone: { lowpass: 3500, lfoDepth: 300, wowCents: 9, drive: 1.5, reverb: 0.2 },
    trimDb: -6.6,
  },
  {
    id: 'builtin:lofi-night',
    name: 'Night garden',
    blurb: 'Dark and quiet, crickets far off',
    group: 'lofi',
    type: 'builtin',
    seed: 6607,
    bpm: 66,
    swing: 0.56,
    key: 'C# minor',
    progressions: chords('C#m9 F#m9 Bmaj7 Emaj7', 'F#m9 Emaj7 Bmaj7 C#m9'),
    drums: {
      family: 'halftime',
      snareVoice: 'brush',
      kick: 'x.........x.....',
      snare: '........x.......',
      hat: '..x...x...x...x.',
      ghostProb: 0.05,
      hatSkipProb: 0.3,
      fillEvery: 8,
    },
    keys: 'felt',
    comp: 'whole',
    bass: 'root',
    lead: null,
    leadDensity: 0,
    texture: { vinyl: 0.3, rain: 0, crickets: 0.5 },
    tone: { lowpass: 2600, lfoDepth: 250, wowCents: 10, drive: 1.4, reverb: 0.24 },
    trimDb: -5.8,
  },
  {
    id: 'builtin:lofi-desk',
    name: 'Sunlit desk',
    blurb: 'A little more lift for busy work',
    group: 'lofi',
    type: 'builtin',
    seed: 7703,
    bpm: 86,
    swing: 0.58,
    key: 'G',
    progressions: chords('Gmaj9 Bm7 Em9 Cmaj9', 'Am9 D9sus'),
    drums: {
      family: 'boombap',
      snareVoice: 'snare',
      kick: 'x.....x...x...x.',
      snare: '....x.......x...',
      hat: 'xxxxxxxxxxxxxxxx',
      ghostProb: 0.2,
      hatSkipProb: 0.2,
      fillEvery: 8,
    },
    keys: 'rhodes',
    comp: 'stabs',
    bass: 'rootFifth',
    lead: 'pluck',
    leadDensity: 0.5,
    texture: { vinyl: 0.25, rain: 0, crickets: 0 },
    tone: { lowpass: 4500, lfoDepth: 400, wowCents: 5, drive: 1.2, reverb: 0.13 },
    trimDb: -7.8,
  },
  {
    id: 'builtin:lofi-lastlight',
    name: 'Last light',
    blurb: 'Sparse and soft, for winding down',
    group: 'lofi',
    type: 'builtin',
    seed: 8809,
    bpm: 74,
    swing: 0.55,
    key: 'Bb',
    progressions: chords('Gm9 Cm9 F13 Bbmaj9', 'Cm9 F13 Bbmaj9 Gm9'),
    drums: {
      family: 'sparse',
      snareVoice: 'brush',
      kick: 'x.........x.....',
      snare: '........x.......',
      hat: '................',
      ghostProb: 0,
      hatSkipProb: 0,
      fillEvery: 8,
    },
    keys: 'felt',
    comp: 'whole',
    bass: 'root',
    lead: null,
    leadDensity: 0,
    texture: { vinyl: 0.35, rain: 0, crickets: 0 },
    tone: { lowpass: 3300, lfoDepth: 250, wowCents: 9, drive: 1.3, reverb: 0.25 },
    trimDb: -7.1,
  },
]

/**
 * Keys are typed as plain strings, so an id from outside can be looked up without a cast; an
 * unknown one gives undefined. Iteration follows the order of the list.
 */
export const lofiTracksById: ReadonlyMap<string, LofiTrack> = new Map(
  lofiTracks.map((track) => [track.id, track]),
)
