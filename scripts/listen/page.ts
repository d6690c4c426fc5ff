/*
 * Renders a track offline into an audio buffer and keeps the latest one for measuring. The
 * listener goes on window, where the Node side picks it up; play has to finish before measure,
 * which reads what play left behind.
 */
import { builtinTracks } from '../../src/sound/music.ts'
import { createMusicOutput } from '../../src/sound/player/builtinVoice.ts'
import { createSoundscape } from '../../src/sound/soundscapes/soundscape.ts'
import { makeReverbImpulse } from '../../src/sound/synth/noise.ts'
import { measure } from './measure.ts'

const rate = 48_000
const tickSeconds = 0.25

/** Makes the sound of a track much faster than it plays, with its own scheduler on the graph's clock. */
async function render(trackId: string, seconds: number, volume: number): Promise<AudioBuffer> {
  const graph = new OfflineAudioContext(2, seconds * rate, rate)
  let tick = () => undefined as void
  const { setInterval } = window
  // An interval requested while the soundscape is created ends here: its handler is kept, not
  // timed.
  window.setInterval = ((handler: () => void) => {
    tick = handler
    return 0
  }) as typeof window.setInterval
  const output = createMusicOutput(graph)
  output.gain.value = volume * 0.8
  createSoundscape(graph, trackId, output, { makeImpulse: makeReverbImpulse })
  window.setInterval = setInterval
  // The pauses are booked before rendering starts, while their times still lie ahead. One second
  // of sound pauses at 0.25, 0.5 and 0.75.
  for (let time = tickSeconds; time < seconds; time += tickSeconds) {
    void graph.suspend(time).then(() => {
      tick()
      return graph.resume()
    })
  }
  return graph.startRendering()
}

let heard: AudioBuffer | undefined

const listener = {
  tracks: builtinTracks.map(({ id, name }) => ({ id, name })),
  async play(trackId: string, seconds: number, volume: number): Promise<void> {
    heard = await render(trackId, seconds, volume)
  },
  measure: () => measure(heard!),
}
export type Listener = typeof listener

Object.assign(window, { listener })
