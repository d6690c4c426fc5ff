/*
 * Plays a cue by laying out oscillators and gain envelopes on an audio graph. The caller first
 * builds a bus for that graph, then hands it over with a cue and a start time; each event becomes
 * either a pitch sweep or a note made of partials. Every sound leaves through an outlet that feeds
 * the dry path and the cue's reverb send, and both meet again before the compressor. No state is
 * kept here between calls, so overlapping cues add up in the bus.
 */
import { noteFrequency } from '../notes.ts'
import { nearSilence } from '../synth/levels.ts'
import { makeReverbImpulse } from '../synth/noise.ts'
import { cueVoices, type CueNote, type CueSweep, type SoundCue } from './cueTables.ts'

export const cueLevel = (volume: number): number => volume * 0.9

export type CueBus = {
  readonly dry: AudioNode
  readonly wetIn: AudioNode
  readonly master: GainNode
}

export function createCueBus(graph: BaseAudioContext, volume: number): CueBus {
  const compressor = new DynamicsCompressorNode(graph, {
    threshold: -16,
    knee: 14,
    ratio: 6,
    attack: 0.002,
    release: 0.25,
  })
  // Comes after the compressor, so the volume does not change how hard the cues are compressed.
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
  // A gain node defaults to 1; starting from 0 keeps the outlet silent until its envelope begins.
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
    const decay = Math.max(0.05, note.d * partial.d)
    // Two oscillators sound on the fundamental.
    const peak = 0.34 * note.v * partial.g * (isFundamental ? 0.6 : 1)
    const gain = outlet(graph, bus, send)
    gain.gain.setValueAtTime(nearSilence, start)
    gain.gain.linearRampToValueAtTime(peak, start + voice.attack)
    gain.gain.exponentialRampToValueAtTime(nearSilence, start + voice.attack + decay)
    for (const detune of isFundamental ? [-voice.det, voice.det] : [0]) {
      const pitch = frequency * partial.r
      const oscillator = new OscillatorNode(graph, { type: 'sine', frequency: pitch, detune })
      // With a glide of 2 the fundamental starts at half the note's frequency and reaches its
      // pitch in 70 ms, while the upper partials hold theirs throughout. A missing or zero glide
      // skips this.
      if (note.glide && isFundamental) {
        oscillator.frequency.setValueAtTime(frequency / note.glide, start)
        oscillator.frequency.exponentialRampToValueAtTime(pitch, start + 0.07)
      }
      oscillator.connect(gain)
      oscillator.start(start)
      // Runs 50 ms past the envelope, so that the cut falls where the gain is already near
      // silence.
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
  // Pitch keeps its own time: a pop arrives after 70 ms and then holds, however long d is. The
  // target must not be 0, which an exponential ramp rejects.
  oscillator.frequency.exponentialRampToValueAtTime(to, start + (sweepSeconds[shape] ?? 0.08))

  const gain = outlet(graph, bus, send)
  gain.gain.setValueAtTime(nearSilence, start)
  if (shape === 'rise') {
    gain.gain.linearRampToValueAtTime(peak, start + d)
    gain.gain.linearRampToValueAtTime(nearSilence, start + d + 0.025)
  } else {
    gain.gain.linearRampToValueAtTime(peak, start + (shape === 'thud' ? 0.008 : 0.004))
    // The fade is timed from the start, not from the peak, so d has to be longer than the attack
    // of 4 or 8 ms.
    gain.gain.exponentialRampToValueAtTime(nearSilence, start + d)
  }
  oscillator.connect(gain)
  oscillator.start(start)
  oscillator.stop(start + d + 0.06)
}

/** Schedules every sound of a cue; `start` is on the graph's clock. */
export function playCueEvents(graph: BaseAudioContext, bus: CueBus, cue: SoundCue, start: number): void {
  // Made anew for each cue because the wet level belongs to the cue; the bus input is shared.
  const send = new GainNode(graph, { gain: cue.wet })
  send.connect(bus.wetIn)
  for (const event of cue.events) {
    if ('sweep' in event) playCueSweep(graph, bus, send, event, start)
    else playCueNote(graph, bus, send, event, start)
  }
}
