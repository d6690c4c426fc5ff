export const noiseKinds = ['white', 'pink', 'brown'] as const
export type NoiseKind = (typeof noiseKinds)[number]

const loopSeconds = 8
const seamSeconds = 0.04
/** Every kind is equally strong. */
const noiseRms = 0.2

const seeds: Readonly<Record<NoiseKind, number>> = { white: 15_485_863, pink: 7919, brown: 104_729 }

// Plain loops over one array: a session waits for them, and each kind has three quarters of a million samples.

/** Fills the samples with seeded noise from -1 to 1 and answers the state from which it can go on. */
function fillWhite(samples: Float32Array, seed: number): number {
  let state = seed
  for (let frame = 0; frame < samples.length; frame += 1) {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) | 0
    samples[frame] = (state >>> 0) / 2 ** 31 - 1
  }
  return state
}

/** Paul Kellet's refined filter: white noise that loses 3 dB an octave. */
function turnPink(samples: Float32Array): void {
  let b0 = 0
  let b1 = 0
  let b2 = 0
  let b3 = 0
  let b4 = 0
  let b5 = 0
  let b6 = 0
  for (let frame = 0; frame < samples.length; frame += 1) {
    const white = samples[frame]!
    b0 = 0.99886 * b0 + white * 0.0555179
    b1 = 0.99332 * b1 + white * 0.0750759
    b2 = 0.969 * b2 + white * 0.153852
    b3 = 0.8665 * b3 + white * 0.3104856
    b4 = 0.55 * b4 + white * 0.5329522
    b5 = -0.7616 * b5 - white * 0.016898
    samples[frame] = b0 + b1 + b2 + b3 + b4 + b5 + b6 + white * 0.5362
    b6 = white * 0.115926
  }
}

/** 6 dB an octave. */
function turnBrown(samples: Float32Array): void {
  let level = 0
  for (let frame = 0; frame < samples.length; frame += 1) {
    level = (level + 0.02 * samples[frame]!) / 1.02
    samples[frame] = 3.5 * level
  }
}

const colours = { white: () => undefined, pink: turnPink, brown: turnBrown }

/** Eight seconds whose end flows into their start. */
export function makeNoiseBuffer(graph: BaseAudioContext, kind: NoiseKind): AudioBuffer {
  const frames = Math.floor(graph.sampleRate * loopSeconds)
  const seam = Math.floor(graph.sampleRate * seamSeconds)
  const buffer = graph.createBuffer(2, frames, graph.sampleRate)
  const made = new Float32Array(frames + seam)
  for (const channel of [0, 1]) {
    fillWhite(made, seeds[kind] + 977 * channel)
    colours[kind](made)
    let power = 0
    for (let frame = 0; frame < frames; frame += 1) power += made[frame]! * made[frame]!
    const scale = noiseRms / Math.max(0.000001, Math.sqrt(power / frames))
    for (let frame = 0; frame < seam; frame += 1) {
      const turn = (frame / seam) * (Math.PI / 2)
      made[frame] = made[frame]! * Math.sin(turn) + made[frames + frame]! * Math.cos(turn)
    }
    const samples = buffer.getChannelData(channel)
    for (let frame = 0; frame < frames; frame += 1) samples[frame] = made[frame]! * scale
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
  let state = 20_240_607
  for (const channel of [0, 1]) {
    const samples = buffer.getChannelData(channel)
    state = fillWhite(samples, state)
    let smoothed = 0
    for (let frame = 0; frame < frames; frame += 1) {
      smoothed += (samples[frame]! - smoothed) * 0.4
      samples[frame] = smoothed * Math.exp((-5.5 * frame) / rate) * Math.min(1, frame / (rate * 0.008))
    }
  }
  return buffer
}
