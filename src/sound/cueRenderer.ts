/*
 * Turns a sound cue into scheduled Web Audio nodes and builds the bus they play into. The bus
 * mixes a dry path and a reverberated one into a compressor, followed by a master gain. Each cue
 * gets its own send into the reverb, and each note partial or sweep gets its own gain envelope
 * that feeds both the send and the dry path. Times are absolute on the graph's clock: cue start
 * plus event offset. Every oscillator is given its stop time when it is scheduled.
 */
import { cueVoices, type CueNote, type CueSweep, type SoundCue } from './cueTables.ts'

/** Exponential ramps cannot reach zero; this is silence to the ear. */
export const nearSilence = 0.0001
export const cueLevel = (volume: number): number => volume * 0.9

export type CueBus = {
  readonly dry: AudioNode
  readonly wetIn: AudioNode
  readonly master: GainNode
}

const semitones: Readonly<Record<string, number>> = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 }

/** Hz of a note name such as "C5" or "F#4"; any other text gives 440. */
export function noteFrequency(name: string): number {
  // Takes one octave digit with an optional minus, so "C10" does not match and falls back to 440.
  const match = /^([A-G])([#b]?)(-?\d)$/.exec(name)
  if (!match) return 440
  const [, letter = 'A', accidental, octave] = match
  const shift = accidental === '#' ? 1 : accidental === 'b' ? -1 : 0
  // A4 gives 12 * 5 + 9 = 69 and so 440 Hz; F#4 gives 60 + 5 + 1 = 66, about 370 Hz. B#4 needs no
  // special case: 60 + 11 + 1 = 72, the same as C5.
  const midi = 12 * (Number(octave) + 1) + semitones[letter]! + shift
  return 440 * 2 ** ((midi - 69) / 12)
}

/** Seeded noise that dies away, so that the room sounds the same on every start. */
export function makeReverbImpulse(graph: BaseAudioContext, seconds = 1.1): AudioBuffer {
  const rate = graph.sampleRate
  const frames = Math.floor(rate * seconds)
  const buffer = graph.createBuffer(2, frames, rate)
  // Declared outside the channel loop, so the second channel continues the sequence where the
  // first stopped and the two sides differ.
  let seed = 20_240_607
  const nextValue = () => {
    seed = (Math.imul(seed, 1_664_525) + 1_013_904_223) >>> 0
    return (seed / 2 ** 32) * 2 - 1
  }
  for (let channel = 0; channel < 2; channel += 1) {
    const samples = buffer.getChannelData(channel)
    let smoothed = 0
    for (let frame = 0; frame < frames; frame += 1) {
      // A simple low-pass: each sample moves 40 percent of the way towards the new noise value,
      // which dulls the hiss.
      smoothed += (nextValue() - smoothed) * 0.4
      // The decay is down to about 0.004 after one second. The last factor fades the first 8 ms in
      // from 0, so the noise does not begin with a jump.
      samples[frame] = smoothed * Math.exp((-5.5 * frame) / rate) * Math.min(1, frame / (rate * 0.008))
    }
  }
  return buffer
}

export function createCueBus(graph: BaseAudioContext, volume: number): CueBus {
  const compressor = new DynamicsCompressorNode(graph, {
    threshold: -16,
    knee: 14,
    ratio: 6,
    attack: 0.002,
    release: 0.25,
  })
  const master = new GainNode(graph, { gain: cueLevel(volume) })
  const dry = new GainNode(graph)
  const wetIn = new GainNode(graph)
  const room = new ConvolverNode(graph, { buffer: makeReverbImpulse(graph) })
  dry.connect(compressor)
  wetIn.connect(room).connect(compressor)
  compressor.connect(master).connect(graph.destination)
  return { dry, wetIn, master }
}

function outlet(graph: BaseAudioContext, bus: CueBus, send: AudioNode): GainNode {
  const gain = new GainNode(graph, { gain: 0 })
  gain.connect(bus.dry)
  gain.connect(send)
  return gain
}

export function playCueNote(
  graph: BaseAudioContext,
  bus: CueBus,
  send: AudioNode,
  note: CueNote,
  cueStart: number,
): void {
  const voice = cueVoices[note.voice] ?? cueVoices.kalimba
  const frequency = noteFrequency(note.n)
  const start = cueStart + note.t
  voice.partials.forEach((partial, index) => {
    const isFundamental = index === 0
    // Keeps very short partials audible: a note of 0.1 s with a partial factor of 0.3 would last
    // 0.03 s and is raised to 0.05 s.
    const decay = Math.max(0.05, note.d * partial.d)
    // Two oscillators sound on the fundamental.
    const peak = 0.34 * note.v * partial.g * (isFundamental ? 0.6 : 1)
    const gain = outlet(graph, bus, send)
    gain.gain.setValueAtTime(nearSilence, start)
    gain.gain.linearRampToValueAtTime(peak, start + voice.attack)
    gain.gain.exponentialRampToValueAtTime(nearSilence, start + voice.attack + decay)
    // The fundamental is a pair of sines, one tuned as many cents down as the other is up, which
    // makes them beat slowly. At 0.6 each they add up to at most 1.2 times the level of a single
    // one.
    for (const detune of isFundamental ? [-voice.det, voice.det] : [0]) {
      const pitch = frequency * partial.r
      const oscillator = new OscillatorNode(graph, { type: 'sine', frequency: pitch, detune })
      if (note.glide && isFundamental) {
        oscillator.frequency.setValueAtTime(frequency / note.glide, start)
        oscillator.frequency.exponentialRampToValueAtTime(pitch, start + 0.07)
      }
      oscillator.connect(gain)
      oscillator.start(start)
      oscillator.stop(start + voice.attack + decay + 0.05)
    }
  })
}

const sweepSeconds: Readonly<Record<CueSweep['shape'], number>> = { pop: 0.07, rise: 0.11, thud: 0.25 }

export function playCueSweep(
  graph: BaseAudioContext,
  bus: CueBus,
  send: AudioNode,
  { sweep: [from, to], shape, t, d, v }: CueSweep,
  cueStart: number,
): void {
  const start = cueStart + t
  const peak = 0.5 * v
  const oscillator = new OscillatorNode(graph, { type: 'sine', frequency: from })
  oscillator.frequency.setValueAtTime(from, start)
  oscillator.frequency.exponentialRampToValueAtTime(to, start + (sweepSeconds[shape] ?? 0.08))

  const gain = outlet(graph, bus, send)
  gain.gain.setValueAtTime(nearSilence, start)
  // A rise swells over all of d and then closes within 25 ms; the other shapes hit their peak at
  // once and fade until d.
  if (shape === 'rise') {
    gain.gain.linearRampToValueAtTime(peak, start + d)
    gain.gain.linearRampToValueAtTime(nearSilence, start + d + 0.025)
  } else {
    gain.gain.linearRampToValueAtTime(peak, start + (shape === 'thud' ? 0.008 : 0.004))
    gain.gain.exponentialRampToValueAtTime(nearSilence, start + d)
  }
  oscillator.connect(gain)
  oscillator.start(start)
  oscillator.stop(start + d + 0.06)
}

/** Schedules every sound of a cue; `start` is on the graph's clock. */
export function playCueEvents(graph: BaseAudioContext, bus: CueBus, cue: SoundCue, start: number): void {
  const send = new GainNode(graph, { gain: cue.wet })
  send.connect(bus.wetIn)
  for (const event of cue.events) {
    if ('sweep' in event) playCueSweep(graph, bus, send, event, start)
    else playCueNote(graph, bus, send, event, start)
  }
}
