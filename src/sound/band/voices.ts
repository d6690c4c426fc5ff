import { cueVoices, type CueVoiceName } from '../cues/cueTables.ts'
import { midiToHz } from '../notes.ts'
import { nearSilence } from '../synth/levels.ts'
import type { SoundKit } from '../synth/soundKit.ts'
import { richSine, triangle } from '../synth/waves.ts'
import type { Wow } from './wow.ts'

/** A note of the keys or the bass. Times in seconds, `start` on the graph's clock. */
export type BandNote = {
  readonly midi: number
  readonly vel: number
  readonly start: number
  readonly length: number
}

type Play = (note: BandNote) => void

type Envelope = {
  readonly start: number
  readonly end: number
  readonly peak: number
  readonly attack: number
  readonly decay: number
  /** Level after the decay, as a share of the peak. */
  readonly sustain: number
  readonly release: number
}

/** Shapes a level like a struck string that is held and let go; answers when its sound has ended. */
function shape(level: AudioParam, { start, end, peak, attack, decay, sustain, release }: Envelope): number {
  const top = start + attack
  const letGo = Math.max(end, top + 0.03)
  const settled = Math.min(top + decay, letGo)
  level.setValueAtTime(nearSilence, start)
  level.linearRampToValueAtTime(peak, top)
  const held = Math.max(0.0002, peak * sustain ** ((settled - top) / decay))
  level.exponentialRampToValueAtTime(held, settled)
  level.setValueAtTime(held, letGo)
  level.exponentialRampToValueAtTime(nearSilence, letGo + release)
  return letGo + release + 0.05
}

/** Starts an oscillator that stops by itself. */
function sound(
  { ctx }: SoundKit,
  wow: Wow,
  to: AudioNode,
  { start, stop, ...options }: OscillatorOptions & { readonly start: number; readonly stop: number },
): OscillatorNode {
  const oscillator = new OscillatorNode(ctx, options)
  wow(oscillator)
  oscillator.connect(to)
  oscillator.start(start)
  oscillator.stop(stop)
  return oscillator
}

/** A felt piano: one soft tone and a breath of its octave. */
export function createFelt(kit: SoundKit, wow: Wow, out: AudioNode): Play {
  const periodicWave = richSine(kit.ctx, new Map([[2, 0.25]]))
  return ({ midi, vel, start, length }) => {
    const level = kit.gain(0)
    level.connect(out)
    const stop = shape(level.gain, {
      start,
      end: start + length,
      peak: 0.2 * vel,
      attack: 0.02,
      decay: 1.2,
      sustain: 0.3,
      release: 0.4,
    })
    sound(kit, wow, level, { periodicWave, frequency: midiToHz(midi), start, stop })
  }
}

/** An electric piano: a tone that another one of the same pitch rings into, and the tick of its hammer. */
export const createRhodes =
  (kit: SoundKit, wow: Wow, out: AudioNode): Play =>
  ({ midi, vel, start, length }) => {
    const frequency = midiToHz(midi)
    const level = kit.gain(0)
    level.connect(out)
    const stop = shape(level.gain, {
      start,
      end: start + length,
      peak: 0.16 * vel,
      attack: 0.006,
      decay: 1.8,
      sustain: 0.35,
      release: 0.4,
    })
    const carrier = sound(kit, wow, level, { frequency, start, stop })
    const ring = kit.gain(0)
    ring.gain.setValueAtTime(frequency * 1.6, start)
    ring.gain.exponentialRampToValueAtTime(frequency * 0.25, start + 0.7)
    ring.connect(carrier.frequency)
    // Or the browser keeps every note of the day, and the music takes more of the processor by the minute.
    carrier.addEventListener('ended', () => ring.disconnect(), { once: true })
    sound(kit, wow, ring, { frequency, start, stop })

    const hammer = kit.gain(0)
    hammer.gain.setValueAtTime(0.04, start)
    hammer.gain.exponentialRampToValueAtTime(nearSilence, start + 0.15)
    hammer.connect(level)
    sound(kit, wow, hammer, { frequency: frequency * 4, start, stop: start + 0.2 })
  }

/** A bass note may slide over from the one before. */
export function createBass(kit: SoundKit, wow: Wow, out: AudioNode) {
  const periodicWave = richSine(kit.ctx, triangle(0.18))
  let before: number | undefined
  return ({ midi, vel, start, length }: BandNote, slides = false): void => {
    const level = kit.gain(0)
    level.connect(out)
    const stop = shape(level.gain, {
      start,
      end: start + length * 0.9,
      peak: 0.1 * vel,
      attack: 0.008,
      decay: 2,
      sustain: 0.7,
      release: 0.12,
    })
    const frequency = midiToHz(midi)
    const tone = sound(kit, wow, level, { periodicWave, frequency, start, stop })
    if (slides && before !== undefined) {
      tone.frequency.setValueAtTime(before, start)
      tone.frequency.exponentialRampToValueAtTime(frequency, start + 0.12)
    }
    before = frequency
  }
}

/** A plucked note in one of the voices of the cues, so that music and cues are of one family. */
export const createLead =
  (kit: SoundKit, wow: Wow, out: AudioNode, name: CueVoiceName): Play =>
  ({ midi, vel, start, length }) => {
    const voice = cueVoices[name]
    const frequency = midiToHz(midi)
    const ring = Math.max(0.6, length * 1.4)
    let to = out
    if (voice.filter) {
      const [from, down] = voice.filter
      const tone = kit.filter('lowpass', from, 0.7)
      tone.frequency.setValueAtTime(from, start)
      tone.frequency.exponentialRampToValueAtTime(down, start + voice.attack + 0.6 * ring)
      tone.connect(out)
      to = tone
    }
    voice.partials.forEach(({ r, g, d }, index) => {
      const isFundamental = index === 0
      const end = start + voice.attack + Math.max(0.05, ring * d)
      const level = kit.gain(0)
      level.gain.setValueAtTime(nearSilence, start)
      level.gain.linearRampToValueAtTime(0.12 * vel * g * (isFundamental ? 0.6 : 1), start + voice.attack)
      level.gain.exponentialRampToValueAtTime(nearSilence, end)
      level.connect(to)
      for (const detune of isFundamental ? [-voice.det, voice.det] : [0]) {
        sound(kit, wow, level, {
          type: voice.type ?? 'sine',
          frequency: frequency * r,
          detune,
          start,
          stop: end + 0.05,
        })
      }
    })
  }
