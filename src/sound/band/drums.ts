/*
 * Plays single strokes of kick, snare and hat as short-lived nodes. Pitched parts are an
 * oscillator behind a level from `struck`, which shapes the stroke; noisy parts go to the kit's
 * burst. Nothing is kept between strokes, so they may overlap freely.
 */
import type { LofiTrack } from '../composer/lofiTracks.ts'
import { nearSilence } from '../synth/levels.ts'
import { between, type Burst, type SoundKit } from '../synth/soundKit.ts'
import type { Wow } from './wow.ts'

/**
 * Taken from the track's own type, so a new voice there does not compile until the table below has
 * an entry for it.
 */
type SnareVoice = LofiTrack['drums']['snareVoice']

/** The puff of noise and the tick of the skin; peaks are those of the hardest hit. */
const snares: Readonly<
  Record<SnareVoice, { noise: Burst; tick: { freq: number; dur: number; peak: number } }>
> = {
  rim: {
    noise: { dur: 0.05, freq: 1100, q: 1.2, peak: 0.12 },
    tick: { freq: 420, dur: 0.03, peak: 0.08 },
  },
  brush: {
    noise: { dur: 0.28, freq: 1800, q: 0.4, peak: 0.09 },
    tick: { freq: 185, dur: 0.06, peak: 0.03 },
  },
  snare: {
    noise: { dur: 0.16, freq: 1800, q: 0.8, peak: 0.14 },
    tick: { freq: 185, dur: 0.06, peak: 0.1 },
  },
}

/** The drum kit of one track. Times on the graph's clock. */
export function createDrums(
  { ctx, gain, burst }: SoundKit,
  out: AudioNode,
  wow: Wow,
  snareVoice: SnareVoice,
) {
  const struck = (time: number, peak: number, seconds: number): GainNode => {
    const level = gain(0)
    // An exponential ramp can neither start from zero nor reach it, hence nearSilence at both
    // ends. The 2 ms rise avoids a click.
    level.gain.setValueAtTime(nearSilence, time)
    level.gain.linearRampToValueAtTime(peak, time + 0.002)
    level.gain.exponentialRampToValueAtTime(nearSilence, time + seconds)
    level.connect(out)
    return level
  }

  return {
    kick(time: number, vel: number) {
      const peak = 0.14 * vel
      const skin = new OscillatorNode(ctx, { frequency: 115 })
      skin.frequency.setValueAtTime(115, time)
      // The fast drop from 115 to 46 Hz makes the thump; the tone then stays at 46 Hz while its
      // level fades.
      skin.frequency.exponentialRampToValueAtTime(46, time + 0.09)
      skin.connect(struck(time, peak, 0.38))
      wow(skin)
      skin.start(time)
      // Stops 40 ms after the level has faded at 0.38 s, so that the end is not heard. The snare
      // keeps 20 ms for the same reason.
      skin.stop(time + 0.42)
      burst(time, { dur: 0.004, freq: 1200, q: 0.7, peak: peak / 4, type: 'lowpass', dest: out })
    },
    snare(time: number, vel: number) {
      const { noise, tick } = snares[snareVoice]
      burst(time, { ...noise, peak: noise.peak * vel, pan: between(-0.15, 0.15), dest: out })
      const skin = new OscillatorNode(ctx, { type: 'triangle', frequency: tick.freq })
      skin.connect(struck(time, tick.peak * vel, tick.dur))
      wow(skin)
      skin.start(time)
      skin.stop(time + tick.dur + 0.02)
    },
    hat(time: number, vel: number) {
      burst(time, {
        dur: between(0.025, 0.045),
        freq: 7000,
        q: 0.7,
        peak: 0.06 * vel,
        pan: between(-0.3, 0.3),
        type: 'highpass',
        dest: out,
      })
    },
  }
}
