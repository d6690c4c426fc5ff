/*
 * Builds the ambient tracks from live audio nodes: sources run through filters and slow modulation
 * into the bus of a sound kit. `createSoundscape` finds a track by its id, sets the trim on that
 * bus, calls `play` and then starts the kit. The functions here return nothing to stop; the caller
 * ends the sound through the bus and the kit.
 */
import { noteFrequency } from '../notes.ts'
import { nearSilence } from '../synth/levels.ts'
import { between, type SoundKit } from '../synth/soundKit.ts'
import { richSine, triangle } from '../synth/waves.ts'
import { rain, vinyl } from '../synth/textures.ts'

function brownNoise({ bus, filter, gain, lfo, loopSource }: SoundKit): void {
  const tone = filter('lowpass', 500)
  lfo(0.03, 60, tone.frequency)
  loopSource('brown').connect(tone).connect(gain(0.45)).connect(bus)
}

/** Hz of each partial, how fast it comes and goes, and its level: a small speaker plays only the highest. */
const dronePartials = [
  [73.42, 0.05, 0.015],
  [110, 0.07, 0.018],
  [146.83, 0.09, 0.024],
  [220, 0.11, 0.045],
] as const

function drone({ ctx, bus, addLong, filter, gain, lfo, reverbSend }: SoundKit): void {
  const tone = filter('lowpass', 700)
  lfo(0.04, 200, tone.frequency)
  tone.connect(bus)
  tone.connect(reverbSend(2.5, 0.25))
  const periodicWave = richSine(ctx, triangle(0.2))
  const sum = gain()
  sum.connect(tone)
  for (const [frequency, rate, level] of dronePartials) {
    const partial = gain(level)
    // The depth follows the level, so that loud and quiet partials swell in the same proportion.
    lfo(rate, level / 2, partial.gain)
    partial.connect(sum)
    // Two voices 8 cents apart beat slowly against each other, about once a second at 220 Hz.
    for (const detune of [-4, 4]) {
      const voice = addLong(new OscillatorNode(ctx, { periodicWave, frequency, detune }))
      voice.connect(partial)
      voice.start()
    }
  }
}

const padChords = [
  ['F3', 'A3', 'C4', 'E4', 'G4'],
  ['E3', 'G3', 'B3', 'D4'],
  ['D3', 'F3', 'A3', 'C4', 'E4'],
  ['C3', 'E3', 'G3', 'B3'],
] as const
const padSeconds = 6

function pad(kit: SoundKit): void {
  const { ctx, bus, addLong, filter, gain, reverbSend, repeat } = kit
  const tone = filter('lowpass', 1100)
  const out = gain()
  tone.connect(out)
  out.connect(bus)
  out.connect(reverbSend(2.2, 0.2))

  const vibrato = gain(6)
  const wave = addLong(new OscillatorNode(ctx, { frequency: 0.3 }))
  wave.connect(vibrato)
  wave.start()

  // Notes of a chord may start up to 0.08 s apart but end together. A chord at 0 s holds until 6
  // and fades until 7.5, under the rise of the next one.
  const playNote = (name: string, start: number, chordStart: number) => {
    const end = chordStart + padSeconds
    const level = gain(0)
    level.gain.setValueAtTime(nearSilence, start)
    level.gain.linearRampToValueAtTime(0.035, start + 1.2)
    // Pins the level until the chord ends; without it the next ramp would begin at the end of the
    // attack.
    level.gain.setValueAtTime(0.035, end)
    level.gain.linearRampToValueAtTime(nearSilence, end + 1.5)
    level.connect(tone)
    const frequency = noteFrequency(name)
    const octaveBelow = gain(0.5)
    octaveBelow.connect(level)
    const voices = [
      [new OscillatorNode(ctx, { type: 'triangle', frequency }), level],
      [new OscillatorNode(ctx, { frequency: frequency / 2 }), octaveBelow],
    ] as const
    for (const [oscillator, to] of voices) {
      vibrato.connect(oscillator.detune)
      // The vibrato outlives the notes, so each finished voice is unhooked; otherwise connections
      // would pile up, ten for a five-note chord.
      oscillator.onended = () => vibrato.disconnect(oscillator.detune)
      oscillator.connect(to)
      oscillator.start(start)
      oscillator.stop(end + 1.6)
    }
  }

  let played = 0
  repeat(0.05, (time) => {
    for (const name of padChords[played % padChords.length]!) playNote(name, time + between(0, 0.08), time)
    played += 1
    return padSeconds
  })
  vinyl(kit)
}

type AmbientSound = {
  readonly play: (kit: SoundKit) => void
  /** Brings the sounds to one loudness. */
  readonly trimDb: number
}

/** By the id of their track. */
export const ambientSounds: ReadonlyMap<string, AmbientSound> = new Map([
  ['builtin:rain', { play: rain, trimDb: 0 }],
  ['builtin:brown', { play: brownNoise, trimDb: -1.4 }],
  ['builtin:drone', { play: drone, trimDb: -0.6 }],
  ['builtin:lofi', { play: pad, trimDb: 2.2 }],
])
