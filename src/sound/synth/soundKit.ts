import { nearSilence } from './levels.ts'
import { noiseBufferFor, type NoiseKind } from './noise.ts'

/** Seconds of sound that are always scheduled ahead, so that a busy page is not heard. */
const horizon = 2
const tickMs = 250
/** Seconds. What is scheduled for this very moment loses its beginning. */
const soonest = 0.005

export type Burst = {
  /** Seconds. */
  readonly dur: number
  readonly freq: number
  readonly q: number
  readonly peak: number
  /** -1 to 1. */
  readonly pan?: number
  readonly type?: BiquadFilterType
  readonly dest?: AudioNode
}

/** After this the room is 60 dB down: nobody hears it, but every second of it is computed. */
const audibleRoom = 1.3

export type MakeImpulse = (graph: BaseAudioContext, seconds: number) => AudioBuffer

/** What soundscapes and the band are built from. Times are seconds on the graph's clock. */
export type SoundKit = ReturnType<typeof createSoundKit>

/** Chance that is not part of a song: where a drop falls, how hard the vinyl crackles. */
export const between = (low: number, high: number): number => low + Math.random() * (high - low)

export function createSoundKit(ctx: BaseAudioContext, bus: AudioNode, makeImpulse?: MakeImpulse) {
  const longSources: AudioScheduledSourceNode[] = []
  const tickers: (() => void)[] = []
  let clock: ReturnType<typeof setInterval> | undefined

  /** Sounds until the soundscape ends. */
  function addLong<Source extends AudioScheduledSourceNode>(source: Source): Source {
    longSources.push(source)
    return source
  }

  const gain = (value = 1) => new GainNode(ctx, { gain: value })
  const filter = (type: BiquadFilterType, frequency: number, Q = 0.707) =>
    new BiquadFilterNode(ctx, { type, frequency, Q })

  /** Sways a parameter round its own value. */
  function lfo(rate: number, depth: number, target: AudioParam): void {
    const wave = addLong(new OscillatorNode(ctx, { frequency: rate }))
    wave.connect(gain(depth)).connect(target)
    wave.start()
  }

  /**
   * Noise without an end. A second, slower reading of the same buffer keeps the ear from learning its eight seconds by
   * heart.
   */
  function loopSource(kind: NoiseKind): AudioNode {
    const buffer = noiseBufferFor(ctx, kind)
    const sum = gain(Math.SQRT1_2)
    for (const playbackRate of [1, 0.9137]) {
      const source = addLong(new AudioBufferSourceNode(ctx, { buffer, playbackRate, loop: true }))
      source.connect(sum)
      source.start(0, between(0, buffer.duration - 0.5))
    }
    return sum
  }

  /** What goes into the answered node sounds as in a room. */
  function reverbSend(seconds: number, level: number, destination: AudioNode = bus): AudioNode {
    const length = Math.min(seconds, audibleRoom)
    // The node evens out the strength of an impulse over its length.
    const send = gain(level * Math.sqrt(seconds / length))
    const room = new ConvolverNode(ctx, { buffer: makeImpulse?.(ctx, length) ?? null })
    send.connect(room).connect(destination)
    return send
  }

  /** One short puff of filtered noise. */
  function burst(time: number, { dur, freq, q, peak, pan = 0, type = 'bandpass', dest = bus }: Burst): void {
    const buffer = noiseBufferFor(ctx, 'white')
    const source = new AudioBufferSourceNode(ctx, { buffer })
    const level = gain(0)
    level.gain.setValueAtTime(nearSilence, time)
    level.gain.linearRampToValueAtTime(peak, time + Math.min(0.002, dur / 2))
    level.gain.exponentialRampToValueAtTime(nearSilence, time + dur)
    source.connect(filter(type, freq, q)).connect(level)
    if (pan === 0) level.connect(dest)
    else level.connect(new StereoPannerNode(ctx, { pan })).connect(dest)
    source.start(time, between(0, buffer.duration - 0.2), dur + 0.02)
  }

  /**
   * Calls `play` ahead of every time at which something starts; it answers the seconds to the next one. A page that was
   * held up for longer than the horizon goes on from now: what it missed must not sound all at once.
   */
  function repeat(delay: number, play: (time: number) => number): void {
    let next = ctx.currentTime + delay
    tickers.push(() => {
      next = Math.max(next, ctx.currentTime + soonest)
      while (next < ctx.currentTime + horizon) next += play(next)
    })
  }

  function start(): void {
    if (tickers.length === 0) return
    const tick = () => tickers.forEach((ticker) => ticker())
    tick()
    clock = setInterval(tick, tickMs)
  }

  function stop(at: number): void {
    clearInterval(clock)
    for (const source of longSources) source.stop(at)
  }

  return { ctx, bus, addLong, gain, filter, lfo, loopSource, reverbSend, burst, repeat, start, stop }
}
