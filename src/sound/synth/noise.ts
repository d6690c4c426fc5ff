export type NoiseKind = 'white' | 'pink' | 'brown'

const loopSeconds = 8
const seamSeconds = 0.04
/** Every kind is equally strong. */
const noiseRms = 0.2

const seeds: Readonly<Record<NoiseKind, number>> = { white: 15_485_863, pink: 7919, brown: 104_729 }

/** Seeded noise from -1 to 1. */
function whiteNoise(seed: number): () => number {
  let state = seed
  return () => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return (state / 2 ** 32) * 2 - 1
  }
}

/** Paul Kellet's refined filter: white noise that loses 3 dB an octave. */
function pinkNoise(white: () => number): () => number {
  let [b0, b1, b2, b3, b4, b5, b6] = [0, 0, 0, 0, 0, 0, 0]
  return () => {
    const value = white()
    b0 = 0.99886 * b0 + value * 0.0555179
    b1 = 0.99332 * b1 + value * 0.0750759
    b2 = 0.969 * b2 + value * 0.153852
    b3 = 0.8665 * b3 + value * 0.3104856
    b4 = 0.55 * b4 + value * 0.5329522
    b5 = -0.7616 * b5 - value * 0.016898
    const sample = b0 + b1 + b2 + b3 + b4 + b5 + b6 + value * 0.5362
    b6 = value * 0.115926
    return sample
  }
}

function brownNoise(white: () => number): () => number {
  let level = 0
  return () => {
    level = (level + 0.02 * white()) / 1.02
    return 3.5 * level
  }
}

const makers = { white: (white: () => number) => white, pink: pinkNoise, brown: brownNoise }

/** Eight seconds whose end flows into their start. */
export function makeNoiseBuffer(graph: BaseAudioContext, kind: NoiseKind): AudioBuffer {
  const frames = Math.floor(graph.sampleRate * loopSeconds)
  const seam = Math.floor(graph.sampleRate * seamSeconds)
  const buffer = graph.createBuffer(2, frames, graph.sampleRate)
  for (const channel of [0, 1]) {
    const next = makers[kind](whiteNoise(seeds[kind] + 977 * channel))
    const made = Float32Array.from({ length: frames + seam }, next)
    let power = 0
    for (let frame = 0; frame < frames; frame += 1) power += made[frame]! ** 2
    const scale = noiseRms / Math.max(0.000001, Math.sqrt(power / frames))
    const samples = buffer.getChannelData(channel)
    for (let frame = 0; frame < frames; frame += 1) samples[frame] = made[frame]! * scale
    for (let frame = 0; frame < seam; frame += 1) {
      const turn = (frame / seam) * (Math.PI / 2)
      samples[frame] = (made[frame]! * Math.sin(turn) + made[frames + frame]! * Math.cos(turn)) * scale
    }
  }
  return buffer
}

const kept = new WeakMap<BaseAudioContext, Map<NoiseKind, AudioBuffer>>()

/** Made once for each graph. */
export function noiseBufferFor(graph: BaseAudioContext, kind: NoiseKind): AudioBuffer {
  const buffers = kept.get(graph) ?? new Map<NoiseKind, AudioBuffer>()
  kept.set(graph, buffers)
  const buffer = buffers.get(kind) ?? makeNoiseBuffer(graph, kind)
  buffers.set(kind, buffer)
  return buffer
}

/** Seeded noise that dies away, so that the room sounds the same on every start. */
export function makeReverbImpulse(graph: BaseAudioContext, seconds = 1.1): AudioBuffer {
  const rate = graph.sampleRate
  const frames = Math.floor(rate * seconds)
  const buffer = graph.createBuffer(2, frames, rate)
  const next = whiteNoise(20_240_607)
  for (const channel of [0, 1]) {
    const samples = buffer.getChannelData(channel)
    let smoothed = 0
    for (let frame = 0; frame < frames; frame += 1) {
      smoothed += (next() - smoothed) * 0.4
      samples[frame] = smoothed * Math.exp((-5.5 * frame) / rate) * Math.min(1, frame / (rate * 0.008))
    }
  }
  return buffer
}
