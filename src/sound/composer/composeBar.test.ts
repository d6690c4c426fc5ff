/*
 * Checks the composer from its parts up to whole bars: random numbers, song form, swing, then the
 * notes themselves. Many tests walk through 66 bars, which are the two of the intro and two full
 * cycles of 32. Since composing is repeatable, exact notes can be expected without any mocks.
 */
import { describe, expect, it } from 'vitest'
import { bassNote, composeBar, swingOffset, type BarEvent, type Instrument } from './composeBar.ts'
import { lofiTracks, lofiTracksById, type LofiTrack } from './lofiTracks.ts'
import { hashInts, mulberry32 } from './random.ts'
import { songSection } from './songForm.ts'

const track = (name: string): LofiTrack => lofiTracksById.get(`builtin:lofi-${name}`)!
const played = (events: readonly BarEvent[], inst: Instrument) =>
  events.filter((event) => event.inst === inst)
const bars = (count: number) => Array.from({ length: count }, (_, bar) => bar)

// All songs are seeded through these two functions, so a change in either would rewrite every
// track.
it('draws the published numbers', () => {
  expect(mulberry32(0)()).toBeCloseTo(0.26642920868471265, 15)
  expect(hashInts()).toBe(2_166_136_261)
})

// After the intro a cycle starts at bar 2 and the next one at bar 34. Within a cycle seedBar is
// the bar minus 2; the intro counts from 100, so its seeds differ from those of the bars that
// follow.
describe('song form', () => {
  it.each([
    [0, 'intro', 5, 100, 0],
    [1, 'intro', 5, 101, 1],
    [2, 'A', 5, 0, 0],
    [10, "A'", 5, 8, 0],
    [25, 'B', 5, 23, 7],
    [26, 'breakdown', 5, 24, 0],
    [33, 'turnaround', 5, 31, 3],
    [34, 'A', 6, 0, 0],
  ])('bar %i is in %s', (bar, section, cycle, seedBar, barInSection) => {
    expect(songSection(bar, 5)).toMatchObject({ section, cycle, seedBar, barInSection })
  })
})

it('swings every second step and keeps the bass in its octave', () => {
  // At 75 bpm a 16th lasts 0.2 s. Step 4 is on time at 0.8; step 5 is late by (0.6 - 0.5) * 2 *
  // 0.2 = 0.04 s.
  expect(swingOffset(4, 75, 0.6)).toBeCloseTo(0.8)
  expect(swingOffset(5, 75, 0.6)).toBeCloseTo(1.04)
  // E is the lowest note at 28, D# just below it wraps up to 39, and C lies at 36.
  expect([4, 3, 0].map(bassNote)).toEqual([28, 39, 36])
})

describe('a bar', () => {
  /** Every note of two cycles in one number: what people heard yesterday they hear today. */
  const fingerprint = (name: string) =>
    hashInts(
      ...bars(66).flatMap((bar) =>
        composeBar(track(name), bar, 3).events.flatMap(({ step, midi = 0, vel, offset }) => [
          step,
          midi,
          Math.round(vel * 1000),
          Math.round(offset * 1000),
        ]),
      ),
    )

  // One more or one less random draw, or two draws swapped, is enough to change these numbers. The
  // hash covers step, pitch, velocity and time; length and instrument are not part of it.
  it.each([
    ['dew', 568_475_363],
    ['moss', 2_743_884_121],
    ['window', 3_037_049_770],
    ['lanterns', 3_667_158_190],
    ['orchard', 4_149_787_438],
    ['night', 1_241_440_917],
    ['desk', 940_784_308],
    ['lastlight', 1_763_981_371],
  ])('of "%s" is the same in every run', (name, notes) => {
    expect(fingerprint(name)).toBe(notes)
  })

  it('is another one in another cycle, from the intro on', () => {
    expect(composeBar(track('dew'), 0, 1)).not.toEqual(composeBar(track('dew'), 0, 2))
  })

  it('keeps every instrument in its range and order', () => {
    // The lead's range is the 15 semitones from which its scale is cut; the keys' range is the
    // register of voiceChord.
    const ranges = { keys: [48, 74], bass: [28, 46], lead: [72, 86] } as const
    for (const each of lofiTracks) {
      for (const bar of bars(66)) {
        const { events } = composeBar(each, bar)
        expect(events.length).toBeLessThanOrEqual(48)
        expect(events).toEqual([...events].sort((a, b) => a.offset - b.offset))
        for (const [inst, [low, high]] of Object.entries(ranges)) {
          const notes = played(events, inst as Instrument).map(({ midi }) => midi!)
          expect(notes.filter((midi) => midi < low || midi > high)).toEqual([])
        }
      }
    }
  })

  // The intro has two bars and gives each a chord of its own, held for 4 beats by four voices.
  it('opens with the first two chords alone', () => {
    for (const [bar, chord] of ['Fmaj9', 'Em7'].entries()) {
      const { events, ...rest } = composeBar(track('dew'), bar)
      expect(rest.chord).toBe(chord)
      expect(events.map(({ inst, step, dur }) => [inst, step, dur])).toEqual(
        Array.from({ length: 4 }, () => ['keys', 0, 4]),
      )
    }
  })

  // Bars 18 to 25 are B and 26 to 29 the breakdown, so two chords get four bars each, then two
  // each.
  it.each([
    ['B', 18, ['Fmaj7', 'Fmaj7', 'Fmaj7', 'Fmaj7', 'E7b9', 'E7b9', 'E7b9', 'E7b9']],
    ['breakdown', 26, ['Fmaj7', 'Fmaj7', 'E7b9', 'E7b9']],
  ])('gives two chords an equal share of %s', (_, first, chords) => {
    expect(chords.map((_chord, index) => composeBar(track('lanterns'), first + index).chord)).toEqual(chords)
  })

  it('holds a whole chord for as long as it lasts', () => {
    const lengths = [18, 19, 20, 21].map((bar) =>
      played(composeBar(track('moss'), bar).events, 'keys').map(({ dur }) => dur),
    )
    // Each chord lasts two bars here: its first bar strikes all four notes for 8 beats, its second
    // adds no keys.
    expect(lengths).toEqual([[8, 8, 8, 8], [], [8, 8, 8, 8], []])
  })

  it('leaves the sparse track its fills and nothing between the beats', () => {
    for (const bar of bars(66)) {
      const { events } = composeBar(track('lastlight'), bar)
      expect(played(events, 'hat')).toEqual([])
      // Ghost strokes have a velocity of 0.18 or 0.35, written strokes at least 0.75, so 0.5 tells
      // them apart.
      expect([...played(events, 'kick'), ...played(events, 'snare')].filter(({ vel }) => vel < 0.5)).toEqual(
        [],
      )
    }
    // Bar 33 is the last one of the turnaround, which ends in a fill whatever the track's
    // fillEvery says.
    expect(played(composeBar(track('lastlight'), 33).events, 'fill').map(({ step }) => step)).toEqual([
      12, 13, 14, 15,
    ])
  })
})
