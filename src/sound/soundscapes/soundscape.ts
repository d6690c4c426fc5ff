import { lofiTracksById } from '../composer/lofiTracks.ts'
import { renderLofiBand } from '../band/band.ts'
import { dbToGain } from '../synth/levels.ts'
import { createSoundKit, type MakeImpulse } from '../synth/soundKit.ts'
import { ambientSounds } from './ambientSounds.ts'

/** A built-in track while it sounds. */
export type Soundscape = {
  /** Ends it at a time on the graph's clock, or now. */
  stop(at?: number): void
}

/** Song cycles from which a playback may start, so that two of them rarely sound alike. */
const startCycles = 64
/** Lifts the band, which leaves itself room, to the loudness of the ambient sounds. */
const bandDb = 9

/** Starts a built-in track into the music output. An id that names none makes no sound. */
export function createSoundscape(
  context: BaseAudioContext,
  trackId: string,
  destination: AudioNode,
  { makeImpulse }: { readonly makeImpulse?: MakeImpulse } = {},
): Soundscape {
  const track = lofiTracksById.get(trackId)
  const ambient = ambientSounds.get(trackId)
  const bus = new GainNode(context, { gain: dbToGain(track ? bandDb : (ambient?.trimDb ?? 0)) })
  bus.connect(destination)
  const kit = createSoundKit(context, bus, makeImpulse)
  if (track) renderLofiBand(kit, track, { startCycle: Math.floor(Math.random() * startCycles) })
  else ambient?.play(kit)
  kit.start()

  let isStopped = false
  return {
    stop(at = 0) {
      if (isStopped) return
      isStopped = true
      const end = Math.max(context.currentTime, at)
      bus.gain.cancelScheduledValues(end)
      bus.gain.setTargetAtTime(0, end, 0.015)
      kit.stop(end + 0.1)
      // Notes that are scheduled beyond the end run on, unheard.
      setTimeout(() => bus.disconnect(), (end - context.currentTime) * 1000 + 600)
    },
  }
}
