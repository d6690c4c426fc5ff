import { sharedGraph, wakeGraph } from '../audioGraph.ts'
import { nearSilence } from '../synth/levels.ts'
import { makeReverbImpulse } from '../synth/noise.ts'
import { createSoundscape, type Soundscape } from '../soundscapes/soundscape.ts'

type MusicBus = { readonly context: AudioContext; readonly gain: GainNode }

/** The way from a soundscape to the speakers. The gain is the volume. */
export function createMusicOutput(context: BaseAudioContext): GainNode {
  const gain = new GainNode(context, { gain: nearSilence })
  const compressor = new DynamicsCompressorNode(context, {
    threshold: -6,
    knee: 8,
    ratio: 4,
    attack: 0.01,
    release: 0.3,
  })
  gain.connect(compressor).connect(context.destination)
  return gain
}

let bus: MusicBus | null = null
let soundscape: Soundscape | null = null

function musicBus(): MusicBus | null {
  const context = sharedGraph()?.context
  if (!context) return null
  if (bus?.context === context) return bus
  bus = { context, gain: createMusicOutput(context) }
  return bus
}

/** Stops what is scheduled and stays at the present level, from which the next ramp starts. */
function hold({ context, gain }: MusicBus): AudioParam {
  const level = Math.max(nearSilence, gain.gain.value)
  gain.gain.cancelScheduledValues(context.currentTime)
  gain.gain.setValueAtTime(level, context.currentTime)
  return gain.gain
}

/** The live-made tracks, on the shared audio graph. Levels are gains, times seconds. */
export const builtinVoice = {
  /** Fades a track in, or back in when it has not stopped yet. False when it cannot sound. */
  start(trackId: string, level: number, fade: number): boolean {
    const output = musicBus()
    if (!output) return false
    const { context, gain } = output
    wakeGraph(context)
    if (!soundscape) {
      gain.gain.cancelScheduledValues(context.currentTime)
      gain.gain.setValueAtTime(nearSilence, context.currentTime)
      soundscape = createSoundscape(context, trackId, gain, { makeImpulse: makeReverbImpulse })
    }
    hold(output).linearRampToValueAtTime(level, context.currentTime + fade)
    return true
  },

  fadeOut(fade: number): void {
    if (bus) hold(bus).linearRampToValueAtTime(nearSilence, bus.context.currentTime + fade)
  },

  setLevel(level: number): void {
    if (bus) hold(bus).setTargetAtTime(level, bus.context.currentTime, 0.08)
  },

  stop(fade: number): void {
    const ending = soundscape
    soundscape = null
    if (!ending) return
    if (bus && fade > 0) {
      this.fadeOut(fade)
      ending.stop(bus.context.currentTime + fade)
    } else {
      ending.stop()
    }
  },
}
