import type { SoundKit } from '../synth/soundKit.ts'

/** The unsteady turning of an old tape: every pitch of the band drifts together. */
export type Wow = (oscillator: OscillatorNode) => void

export function createWow({ ctx, addLong, gain }: SoundKit, cents: number): Wow {
  const depth = gain(cents)
  const share = gain(0.6)
  share.connect(depth)
  for (const [frequency, to] of [
    [0.45, depth],
    [0.07, share],
  ] as const) {
    const wave = addLong(new OscillatorNode(ctx, { frequency }))
    wave.connect(to)
    wave.start()
  }
  return (oscillator) => {
    // So slow a drift needs no value of its own for every sample, which would cost a tenth of the band.
    oscillator.detune.automationRate = 'k-rate'
    depth.connect(oscillator.detune)
    oscillator.addEventListener('ended', () => depth.disconnect(oscillator.detune), { once: true })
  }
}
