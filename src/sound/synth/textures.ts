/*
 * Builds background textures by wiring nodes of the given kit towards a destination. Endless noise
 * loops sound by themselves, while short bursts are handed to the kit's repeat, whose callback
 * answers the seconds until the next one. Those bursts are scheduled only once the kit is started.
 */
import { between, type SoundKit } from './soundKit.ts'

/** Hiss and crackle of an old record. */
export function vinyl(kit: SoundKit, level = 1, destination: AudioNode = kit.bus): void {
  const { filter, gain, loopSource, burst, repeat } = kit
  loopSource('pink')
    .connect(filter('bandpass', 3000, 0.7))
    .connect(gain(0.012 * level))
    .connect(destination)
  repeat(0.5, (time) => {
    const peak = between(0.02, 0.05) * level
    const pan = between(-0.4, 0.4)
    burst(time, { dur: 0.006, freq: 2500, q: 0.8, peak, pan, type: 'highpass', dest: destination })
    return between(0.15, 0.6)
  })
}

/** A steady fall that swells a little, its rumble, and single drops. */
export function rain(kit: SoundKit, level = 1, destination: AudioNode = kit.bus): void {
  const { filter, gain, lfo, loopSource, burst, repeat } = kit
  const fall = gain(0.3 * level)
  // The depth scales with the level as the gain does, so the swell keeps its proportion: at level
  // 1 the gain moves between 0.24 and 0.36, once in 20 seconds.
  lfo(0.05, 0.06 * level, fall.gain)
  loopSource('pink').connect(filter('highpass', 400)).connect(filter('lowpass', 6500)).connect(fall)
  fall.connect(destination)
  loopSource('brown')
    .connect(filter('lowpass', 300))
    .connect(gain(0.22 * level))
    .connect(destination)
  repeat(0.05, (time) => {
    const peak = between(0.015, 0.05) * level
    const pan = between(-0.7, 0.7)
    burst(time, {
      dur: between(0.01, 0.025),
      freq: between(2000, 5000),
      q: 6,
      peak,
      pan,
      dest: destination,
    })
    return between(0.07, 0.2)
  })
}

/** Three short chirps from one side, a few seconds apart. */
export function crickets(kit: SoundKit, level: number, destination: AudioNode): void {
  const pause = () => between(4, 9)
  kit.repeat(pause(), (time) => {
    // Drawn once for the whole group, so that its three chirps come from the same side.
    const chirp = {
      dur: 0.05,
      freq: 4600,
      q: 8,
      peak: 0.02 * level,
      pan: between(-0.7, 0.7),
      dest: destination,
    }
    // Starts at 0, 0.09 and 0.18 seconds; with 0.05 seconds of sound each, a gap of 0.04 stays
    // between them.
    for (const index of [0, 1, 2]) kit.burst(time + index * 0.09, chirp)
    return pause()
  })
}
