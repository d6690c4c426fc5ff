/*
 * Pins down how chord symbols and keys are read and which four notes a voicing picks. The last
 * test runs over the chords of all tracks, so a new track is checked by it too.
 */
import { describe, expect, it } from 'vitest'
import { chordTones, parseChord, parseKey, voiceChord } from './chords.ts'
import { lofiTracks } from './lofiTracks.ts'

describe('chord symbols', () => {
  it.each([
    ['Cmaj7', 0, [0, 4, 7, 11]],
    ['Bbm9', 10, [0, 3, 7, 10, 14]],
    ['F#m7b5', 6, [0, 3, 6, 10]],
    ['Eb13sus', 3, [0, 5, 7, 10, 14, 21]],
    ['E7b9', 4, [0, 4, 7, 10, 13]],
    ['Cb', 11, [0, 4, 7]],
  ])('%s', (symbol, root, intervals) => {
    expect(parseChord(symbol)).toMatchObject({ root, intervals })
  })

  // "m7b5" is accepted only as a whole, so a b5 after a plain 7 is refused; "min" is no spelling
  // of minor here.
  it.each(['H7', '', 'Cmin7', 'C7b5'])('refuses "%s"', (symbol) => {
    expect(() => parseChord(symbol)).toThrow(`Bad chord: ${symbol}`)
  })
})

it('reads keys', () => {
  // The order runs up from the tonic and is not sorted by pitch class.
  expect(parseKey('Ab')).toEqual([8, 10, 0, 3, 5])
  expect(parseKey('C# minor')).toEqual([1, 4, 6, 8, 11])
  expect(parseKey('D dorian')).toEqual([2, 5, 7, 9, 0])
  expect(() => parseKey('x minor')).toThrow('Bad key: x minor')
})

describe('voicing', () => {
  // The openings cost 4, 4.7 and 5.2: distance of the mean from 61 plus 0.3 of the span. For the
  // first, the mean is 62 and the span 10, so 1 + 3. Em7 moves its voices by 2, 2, 0 and 0
  // semitones.
  it.each([
    ['Fmaj9', null, 0, [57, 60, 64, 67]],
    ['Fmaj9', null, 1, [55, 57, 60, 64]],
    ['Fmaj9', null, 2, [55, 60, 64, 69]],
    ['Em7', [57, 60, 64, 67], 0, [59, 62, 64, 67]],
  ])('%s after %j, choice %i', (symbol, previous, choice, notes) => {
    expect(voiceChord(symbol, previous, choice)).toEqual(notes)
  })

  it('keeps every chord of every track inside one hand, with four notes of its own', () => {
    const symbols = new Set(lofiTracks.flatMap(({ progressions }) => progressions.flat()))
    for (const symbol of symbols) {
      const notes = voiceChord(symbol, null, 2)
      // A plain triad in a track would fail here: it doubles its root and so has only three pitch
      // classes.
      expect(new Set(notes.map((note) => note % 12)).size).toBe(4)
      expect(notes.every((note) => chordTones(symbol).has(note % 12))).toBe(true)
      expect(notes[0]).toBeGreaterThanOrEqual(48)
      expect(notes[3]! - notes[0]!).toBeLessThanOrEqual(15)
    }
  })
})
