/** What an ear and a meter would say about a piece of sound. Levels are dB of full scale. */
export type Measures = {
  /** Loudness as broadcasters measure it (ITU-R BS.1770, gated), in LUFS. */
  readonly loudness: number
  /** The same without what lies below 200 Hz, which the speakers of a laptop don't play. */
  readonly onLaptop: number
  /** Between the quietest and the loudest tenth of all three seconds, in LU. */
  readonly range: number
  readonly peak: number
  /** The largest step from one sample to the next, from 0 to 2. A click is one of these. */
  readonly step: number
  /** Seconds. */
  readonly longestSilence: number
  /** 0 to 1: how much the sound repeats itself after eight seconds, the length of the noise loops. */
  readonly repeats: number
  /** Share of the power below 150 Hz, up to 2 kHz, up to 6 kHz and above. */
  readonly spectrum: readonly number[]
}

const dB = (power: number): number => 10 * Math.log10(Math.max(power, 1e-12))
const mean = (values: readonly number[]): number =>
  values.reduce((sum, value) => sum + value, 0) / Math.max(1, values.length)

/** The head's shadow and the ear's deafness to lows. */
const ear: readonly BiquadFilterOptions[] = [
  { type: 'highshelf', frequency: 1682, gain: 4 },
  { type: 'highpass', frequency: 38, Q: -6 },
]
/** Two of them fall by 24 dB an octave. */
const smallSpeaker: BiquadFilterOptions = { type: 'highpass', frequency: 200, Q: -3 }

async function filtered(sound: AudioBuffer, filters: readonly BiquadFilterOptions[]): Promise<AudioBuffer> {
  const graph = new OfflineAudioContext(2, sound.length, sound.sampleRate)
  const source = new AudioBufferSourceNode(graph, { buffer: sound })
  filters
    .reduce<AudioNode>((node, options) => node.connect(new BiquadFilterNode(graph, options)), source)
    .connect(graph.destination)
  source.start()
  return graph.startRendering()
}

/** Power of both channels in each tenth of a second. */
function tenths(sound: AudioBuffer): number[] {
  const size = Math.round(sound.sampleRate / 10)
  const channels = [sound.getChannelData(0), sound.getChannelData(1)]
  return Array.from({ length: Math.floor(sound.length / size) }, (_, index) => {
    let power = 0
    for (const samples of channels)
      for (let frame = index * size; frame < (index + 1) * size; frame += 1) power += samples[frame]! ** 2
    return power / size
  })
}

const sliding = (powers: readonly number[], width: number): number[] =>
  powers.slice(width - 1).map((_, index) => mean(powers.slice(index, index + width)))

const lufs = (power: number): number => dB(power) - 0.691

function gated(powers: readonly number[]): number {
  const audible = sliding(powers, 4).filter((power) => lufs(power) > -70)
  const threshold = lufs(mean(audible)) - 10
  return lufs(mean(audible.filter((power) => lufs(power) > threshold)))
}

function extremes(sound: AudioBuffer): { peak: number; step: number } {
  let peak = 0
  let step = 0
  for (const channel of [0, 1]) {
    let before = 0
    for (const sample of sound.getChannelData(channel)) {
      peak = Math.max(peak, Math.abs(sample))
      step = Math.max(step, Math.abs(sample - before))
      before = sample
    }
  }
  return { peak, step }
}

function longestRun(values: readonly boolean[]): number {
  let longest = 0
  let run = 0
  for (const value of values) {
    run = value ? run + 1 : 0
    longest = Math.max(longest, run)
  }
  return longest
}

function likeness(sound: AudioBuffer, seconds: number): number {
  const samples = sound.getChannelData(0)
  const shift = Math.round(seconds * sound.sampleRate)
  let [product, first, second] = [0, 0, 0]
  for (let frame = 0; frame + shift < samples.length; frame += 1) {
    const [now, later] = [samples[frame]!, samples[frame + shift]!]
    product += now * later
    first += now * now
    second += later * later
  }
  return Math.max(0, product / Math.sqrt(first * second || 1))
}

export async function measure(sound: AudioBuffer): Promise<Measures> {
  const heard = tenths(await filtered(sound, ear))
  const heardOnLaptop = tenths(await filtered(sound, [...ear, smallSpeaker, smallSpeaker]))
  const moments = sliding(heard, 30)
    .map(lufs)
    .sort((a, b) => a - b)
  const below = async (frequency: number) =>
    mean(tenths(await filtered(sound, [{ type: 'lowpass', frequency, Q: -3 }])))
  const plain = tenths(sound)
  const total = mean(plain)
  const bounds = [0, await below(150), await below(2000), await below(6000), total]
  const { peak, step } = extremes(sound)
  return {
    loudness: gated(heard),
    onLaptop: gated(heardOnLaptop),
    range: moments[Math.floor(moments.length * 0.9)]! - moments[Math.floor(moments.length * 0.1)]!,
    peak: dB(peak ** 2),
    step,
    longestSilence: longestRun(plain.map((power) => dB(power) < -65)) / 10,
    repeats: likeness(sound, 8),
    spectrum: bounds.slice(1).map((bound, index) => Math.max(0, bound - bounds[index]!) / total),
  }
}
