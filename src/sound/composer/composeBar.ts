/*
 * Composes one bar of a track from nothing but the track, the bar number and the start cycle. The
 * song form places the bar, chordOf finds its chord, and the players write their events through
 * one shared `add`, which sets the human timing. Then the quietest events beyond a limit go and
 * the rest is sorted by time. No state passes from bar to bar; what must stay the same through a
 * section comes from generators seeded by that section.
 */
import { pitchClassAbove } from '../notes.ts'
import { chordTones, parseChord, parseKey, voiceChord } from './chords.ts'
import type { LofiTrack } from './lofiTracks.ts'
import { hashInts, mulberry32, pick, type Random } from './random.ts'
import { sectionIndex, songSection, type Section, type SectionName } from './songForm.ts'

/**
 * A fill is kept apart from the snare although the band plays both on the same drum.
 */
export type Instrument = 'keys' | 'bass' | 'lead' | 'kick' | 'snare' | 'hat' | 'fill'

export type BarEvent = {
  /** The 16th note of the bar, 0 to 15. */
  readonly step: number
  /** Seconds from the bar's start; a little below 0 when the player comes in early. */
  readonly offset: number
  readonly inst: Instrument
  /** 0 to 1. */
  readonly vel: number
  /** Beats. */
  readonly dur: number
  /** Keys, bass and lead only. */
  readonly midi?: number
  /** A bass note that slides over from the one before. */
  readonly glide?: boolean
}

export type Bar = {
  readonly section: SectionName
  readonly cycle: number
  readonly chord: string
  readonly events: readonly BarEvent[]
}

const mostEvents = 48
const humanSeconds = 0.008
const steps = Array.from({ length: 16 }, (_, step) => step)

/** Seconds from a bar's start to one of its steps. With a generator the player is a human one. */
export function swingOffset(step: number, bpm: number, swing: number, random?: Random): number {
  // A swing of 0.5 is straight, and 1 would push an odd step onto the next one. At 75 bpm and 0.6,
  // step 5 falls on 1.0 + 0.04 s. The generator gives one number a call, which shifts the step by
  // up to 8 ms either way.
  const length = 60 / bpm / 4
  const late = step % 2 === 1 ? (swing - 0.5) * 2 * length : 0
  const human = random ? (random() * 2 - 1) * humanSeconds : 0
  return step * length + late + human
}

/** The lowest octave of the bass: E1 to D#2. */
export const bassNote = (pitchClass: number): number => 28 + pitchClassAbove(pitchClass, -4)

type ChordInForce = {
  readonly symbol: string
  readonly next: string
  readonly isFirstBar: boolean
  /** With this one. */
  readonly barsLeft: number
  /** From the section's first chord to this one. */
  readonly soFar: readonly string[]
}

function chordOf({ section, barInSection, sectionBars }: Section, track: LofiTrack): ChordInForce {
  const [main, alternate] = track.progressions
  const progression = section === 'B' || section === 'breakdown' ? alternate : main
  // Eight bars and four chords give two bars each: bar 5 has index 2, start 4 and one bar left.
  // With three chords the last one also takes the remainder and lasts four bars. With more chords
  // than bars, each gets one bar and the later ones are not reached.
  const barsEach = Math.max(1, Math.floor(sectionBars / progression.length))
  const index = Math.min(progression.length - 1, Math.floor(barInSection / barsEach))
  const start = index * barsEach
  const isLast = index === progression.length - 1
  return {
    symbol: progression[index]!,
    next: progression[(index + 1) % progression.length]!,
    isFirstBar: barInSection === start,
    barsLeft: (isLast ? sectionBars : start + barsEach) - barInSection,
    soFar: progression.slice(0, index + 1),
  }
}

/** Writes one event down; its time takes one number from the bar's generator. */
type Add = (event: Omit<BarEvent, 'offset'>) => void

/** What the players of one bar share. They draw from one generator, so their order is part of every song. */
type Sheet = {
  readonly track: LofiTrack
  readonly place: Section
  readonly chord: ChordInForce
  readonly random: Random
  readonly add: Add
}

function playKeys({ track, place, chord, random, add }: Sheet): void {
  const { section, cycle } = place
  // Seeded by cycle and section but not by bar, so every bar of a section picks the same opening.
  // The 900 keeps this seed apart from those of the bars and of the melody, which starts at 300.
  const opening = mulberry32(hashInts(track.seed, cycle, 900 + sectionIndex(section)))
  const choice = Math.floor(opening() * 3)
  // Voices the line again from the section's first chord, because each voicing depends on the one
  // before. Thus a bar gets the right notes even when no earlier bar has been composed.
  const notes = chord.soFar.reduce<readonly number[] | null>(
    (previous, symbol) => voiceChord(symbol, previous, choice),
    null,
  )!
  const strike = (step: number, vel: number, dur: number) => {
    // Each note takes two numbers: first its velocity, then its time inside `add`.
    for (const midi of notes) add({ inst: 'keys', step, vel: vel + (random() - 0.5) * 0.1, dur, midi })
  }

  if (track.comp === 'whole' || section === 'intro' || section === 'breakdown') {
    // On a chord's first bar, barsLeft is its full length: two bars make 8 beats. Its later bars
    // stay without keys.
    if (chord.isFirstBar) strike(0, 0.5, chord.barsLeft * 4)
  } else if (track.comp === 'push') {
    strike(0, 0.55, 3)
    // Step 14 is beat 3.5, so this stroke rings one beat into the next bar.
    if (random() < 0.8) strike(14, 0.4, 1.5)
  } else {
    strike(0, 0.5, 1.5)
    if (random() < 0.8) strike(6, 0.4, 0.75)
    if (random() < 0.7) strike(10, 0.45, 1)
  }
}

function playBass({ track, chord, random, add }: Sheet): void {
  const root = bassNote(parseChord(chord.symbol).root)
  const note = (step: number, vel: number, dur: number, midi = root) =>
    add({ inst: 'bass', step, vel, dur, midi })

  if (track.bass === 'root') {
    note(0, 0.7, 2.5)
    if (random() < 0.6) note(10, 0.55, 1.5)
  } else if (track.bass === 'rootFifth') {
    note(0, 0.7, 2)
    // The fifth goes below the root when it would rise above 40: from 36 it is 31 and not 43,
    // while from 33 it stays at 40.
    note(8, 0.6, 1.5, root + 7 > 40 ? root - 5 : root + 7)
    if (random() < 0.3) note(14, 0.5, 1)
  } else {
    note(0, 0.7, 3)
    // In the last bar of a chord the bass slides to the next root on the fourth beat, just as the
    // long note ends. After the last chord the next one is the first of the same progression.
    if (chord.barsLeft === 1) {
      const midi = bassNote(parseChord(chord.next).root)
      add({ inst: 'bass', step: 12, vel: 0.55, dur: 1, midi, glide: true })
    }
  }
}

function playDrums({ track, place, random, add }: Sheet): void {
  const { drums } = track
  const { section, barInSection, sectionBars } = place
  const hit = (inst: Instrument, step: number, vel: number, dur: number) => add({ inst, step, vel, dur })
  // B leaves out a quarter more of the hats. From 1 upwards no hat is left, since random() stays
  // below 1.
  const hatSkip = drums.hatSkipProb + (section === 'B' ? 0.25 : 0)

  for (const step of steps) {
    if (drums.kick[step] === 'x') hit('kick', step, 0.85 + (random() - 0.5) * 0.1, 0.5)
    if (drums.snare[step] === 'x') hit('snare', step, 0.8 + (random() - 0.5) * 0.1, 0.5)
    if (drums.hat[step] === 'x' && random() >= hatSkip) {
      hit('hat', step, (step % 4 === 0 ? 0.45 : 0.25) + random() * 0.08, 0.25)
    }
  }
  for (let ghost = 0; ghost < (section === "A'" ? 2 : 1); ghost += 1) {
    if (random() < drums.ghostProb) hit('snare', pick(random, [3, 7, 11, 15]), 0.18, 0.25)
  }
  // The family is asked first, so a sparse track draws no number here.
  if (drums.family !== 'sparse' && random() < drums.ghostProb) hit('kick', pick(random, [10, 15]), 0.35, 0.25)

  // With fillEvery at 4, bars 3 and 7 of a section end in a fill; 0 turns fills off outside the
  // turnaround.
  const endsPhrase =
    section === 'turnaround'
      ? barInSection === sectionBars - 1
      : drums.fillEvery > 0 && (barInSection + 1) % drums.fillEvery === 0
  if (!endsPhrase) return
  for (const index of [0, 1, 2, 3]) hit('fill', 12 + index, 0.3 + index * 0.1 + random() * 0.05, 0.25)
}

type PhraseNote = Pick<BarEvent, 'step' | 'dur' | 'vel'> & { readonly midi: number; readonly half: 0 | 1 }

/** The two-bar phrase that a section repeats; its notes lean towards the chord in force. */
function melodyPhrase({ track, place, chord }: Sheet): PhraseNote[] {
  const { section, cycle } = place
  const key = parseKey(track.key)
  // The scale's notes between 72 and 86; a key of C has seven: 72, 74, 76, 79, 81, 84 and 86.
  const scale = Array.from({ length: 15 }, (_, index) => 72 + index).filter((note) => key.includes(note % 12))
  const tones = chordTones(chord.symbol)
  const isTone = (index: number) => scale[index] !== undefined && tones.has(scale[index] % 12)

  // The same seed for every bar of a section makes the phrase repeat. The chord in force changes
  // only which notes lean.
  const random = mulberry32(hashInts(track.seed, cycle, 300 + sectionIndex(section)))
  const density = track.leadDensity * (section === 'A' ? 0.6 : section === 'breakdown' ? 1.2 : 1)
  // A leadDensity of 0.5 gives round(0.3 * 8) = 2 notes in A. The limit of 6 stays below the seven
  // free steps, so there is one for each note.
  const count = Math.min(6, Math.max(1, Math.round(density * 8)))
  const freeSteps = [0, 3, 6, 8, 10, 12, 14]
  let position = Math.floor(random() * scale.length)

  return Array.from({ length: count }, (_, index): PhraseNote => {
    // Takes the step out of the list, so no two notes of a phrase share one, even across its two
    // bars.
    const [step = 0] = freeSteps.splice(Math.floor(random() * freeSteps.length), 1)
    const moved = position + pick(random, [-2, -1, -1, 0, 1, 1, 2])
    position = Math.min(scale.length - 1, Math.max(0, moved))
    // The number is drawn before the chord is asked; the other way round, a chord change would
    // shift all later draws and break the repetition.
    const leans = random() < 0.7 && !isTone(position)
    // Looks one scale note up, one down, then two up and two down. Without a chord tone there, the
    // note stays. `position` itself does not move, so the line wanders on as if nothing had
    // leaned.
    const nearest = [1, -1, 2, -2].map((shift) => position + shift).find(isTone)
    return {
      half: index < Math.ceil(count / 2) ? 0 : 1,
      step,
      midi: scale[leans ? (nearest ?? position) : position]!,
      dur: pick(random, [0.5, 1, 1.5]),
      vel: 0.35 + random() * 0.2,
    }
  })
}

function playMelody(sheet: Sheet): void {
  for (const { half, ...note } of melodyPhrase(sheet)) {
    // Even bars of a section play the first half and odd bars the second. The bar's own generator
    // leaves out about one note in five, so repeats differ a little.
    if (half === sheet.place.barInSection % 2 && sheet.random() >= 0.2) sheet.add({ inst: 'lead', ...note })
  }
}

function withoutQuietest(events: readonly BarEvent[]): readonly BarEvent[] {
  const quietestFirst = [...events].sort((a, b) => a.vel - b.vel)
  // Of 51 events the three quietest go. Among equals the one written first goes, as the sort is
  // stable.
  const dropped = new Set(quietestFirst.slice(0, Math.max(0, events.length - mostEvents)))
  return events.filter((event) => !dropped.has(event))
}

const drummed: readonly SectionName[] = ['A', "A'", 'B', 'turnaround']
const sung: readonly SectionName[] = ['A', "A'", 'B', 'breakdown']

/** The notes of one bar, counted from 0. The same track, bar and start cycle always give the same notes. */
export function composeBar(track: LofiTrack, bar: number, startCycle = 0): Bar {
  const place = songSection(bar, startCycle)
  const { section, cycle, seedBar } = place
  const chord = chordOf(place, track)
  // Each bar has a seed of its own, so playback can begin at any bar and still give the same
  // notes.
  const random = mulberry32(hashInts(track.seed, cycle, seedBar))
  const events: BarEvent[] = []
  const add: Add = (event) =>
    events.push({
      ...event,
      offset: swingOffset(event.step, track.bpm, track.swing, random),
      vel: Math.min(1, Math.max(0, event.vel)),
    })

  const sheet: Sheet = { track, place, chord, random, add }
  playKeys(sheet)
  if (section !== 'intro' && section !== 'breakdown') playBass(sheet)
  if (drummed.includes(section)) playDrums(sheet)
  // The melody draws last: an extra draw there leaves the other players' notes as they are, while
  // one in playKeys would change everything after it.
  if (track.lead && sung.includes(section)) playMelody(sheet)

  return {
    section,
    cycle,
    chord: chord.symbol,
    events: [...withoutQuietest(events)].sort((a, b) => a.offset - b.offset),
  }
}
