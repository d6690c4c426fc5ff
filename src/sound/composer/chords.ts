import { parseNoteName, pitchClassAbove } from '../notes.ts'

export type Chord = {
  readonly root: number
  /** Semitones above the root, ascending. */
  readonly intervals: readonly number[]
  readonly sus: boolean
}

const suffix = /^(maj|m)?(7|9|11|13)?(sus)?(b9|b13)?$/
const extensions: Readonly<Record<string, readonly number[]>> = { 9: [14], 11: [14, 17], 13: [14, 21] }

function baseOf(quality: string | undefined, isExtended: boolean): readonly number[] {
  if (quality === 'maj') return [0, 4, 7, 11]
  const triad = quality === 'm' ? [0, 3, 7] : [0, 4, 7]
  return isExtended ? [...triad, 10] : triad
}

/** Reads symbols such as "Bbmaj9", "F#m7", "Eb13sus" and "E7b9". */
export function parseChord(symbol: string): Chord {
  const name = parseNoteName(symbol)
  const rest = symbol.slice(name?.length)
  if (name && rest === 'm7b5') return { root: name.pitchClass, intervals: [0, 3, 6, 10], sus: false }
  const match = suffix.exec(rest)
  if (!name || !match) throw new Error(`Bad chord: ${symbol}`)

  const [, quality, extension = '', sus, alteration] = match
  const tones = new Set([...baseOf(quality, extension !== ''), ...(extensions[extension] ?? [])])
  const replace = (old: readonly number[], tone: number) => {
    for (const each of old) tones.delete(each)
    tones.add(tone)
  }
  if (sus) replace([3, 4], 5)
  if (alteration === 'b9') replace([14], 13)
  if (alteration === 'b13') replace([21], 20)
  return { root: name.pitchClass, intervals: [...tones].sort((a, b) => a - b), sus: Boolean(sus) }
}

const asChord = (chord: string | Chord): Chord => (typeof chord === 'string' ? parseChord(chord) : chord)

/** The pitch classes of a chord. */
export function chordTones(chord: string | Chord): ReadonlySet<number> {
  const { root, intervals } = asChord(chord)
  return new Set(intervals.map((interval) => pitchClassAbove(root, interval)))
}

const pentatonics = { major: [0, 2, 4, 7, 9], minor: [0, 3, 5, 7, 10] }

/** The five pitch classes on which a melody in this key moves; "D dorian" counts as minor. */
export function parseKey(key: string): readonly number[] {
  const [tonic = '', mode = 'major'] = key.split(' ')
  const name = parseNoteName(tonic)
  if (!name) throw new Error(`Bad key: ${key}`)
  const steps = mode === 'major' ? pentatonics.major : pentatonics.minor
  return steps.map((step) => pitchClassAbove(name.pitchClass, step))
}

const lowest = 48
const highest = 74
const widest = 15
/** A top note that leaps further than this many semitones is heard as a break in the line. */
const topLeap = 7

/** The third and the seventh say what a chord is; the fifth can go. */
function rank(interval: number, sus: boolean): number {
  if (interval === 3 || interval === 4 || (sus && interval === 5)) return 0
  if (interval === 10 || interval === 11) return 1
  return interval > 12 ? 2 : 3
}

function voicedTones({ root, intervals, sus }: Chord): number[] {
  const tones = intervals
    .filter((interval) => interval !== 0)
    .sort((a, b) => rank(a, sus) - rank(b, sus))
    .slice(0, 4)
  // Triads double their root.
  while (tones.length < 4) tones.push(0)
  return tones.map((interval) => pitchClassAbove(root, interval))
}

const register = Array.from({ length: highest - lowest + 1 }, (_, index) => lowest + index)
const span = (notes: readonly number[]): number => notes.at(-1)! - notes[0]!

function positions(chord: Chord): number[][] {
  const combinations = voicedTones(chord).reduce<number[][]>(
    (found, tone) =>
      found.flatMap((notes) =>
        register
          .filter((note) => note % 12 === tone && !notes.includes(note))
          .map((note) => [...notes, note]),
      ),
    [[]],
  )
  return combinations.map((notes) => notes.sort((a, b) => a - b)).filter((notes) => span(notes) <= widest)
}

function cost(notes: readonly number[], previous: readonly number[] | null): number {
  if (!previous) return Math.abs(notes.reduce((sum, note) => sum + note, 0) / 4 - 61) + 0.3 * span(notes)
  const moves = notes.map((note, index) => Math.abs(note - previous[index]!))
  const leap = moves.at(-1)! > topLeap ? 200 : 0
  return moves.reduce((sum, move) => sum + move, 0) + leap + 0.1 * span(notes)
}

/**
 * Four ascending MIDI notes for a chord: those that lie nearest to the previous chord's, or, at the start of a line, one
 * of the three best openings.
 */
export function voiceChord(
  chord: string | Chord,
  previous: readonly number[] | null = null,
  choice = 0,
): readonly number[] {
  const candidates = positions(asChord(chord))
    .map((notes) => ({ notes, cost: cost(notes, previous), name: notes.join() }))
    .sort((a, b) => a.cost - b.cost || (a.name < b.name ? -1 : 1))
  return candidates[previous ? 0 : Math.min(choice, candidates.length - 1)]!.notes
}
