/**
 * Plays every built-in track to a meter, at full volume: npm run listen [-- seconds track]
 */
import { openListener } from './openListener.ts'

const [seconds = '600', only = ''] = process.argv.slice(2)
const percent = (share: number) => `${(share * 100).toFixed(1)} %`

const listener = await openListener()
try {
  for (const { id, name } of listener.tracks.filter((track) => track.id.includes(only))) {
    const heard = await listener.listen(id, Number(seconds))
    console.log(
      name.padEnd(15),
      `${heard.loudness.toFixed(1)} LUFS`,
      `on a laptop ${heard.onLaptop.toFixed(1)}`,
      `range ${heard.range.toFixed(1)}`,
      `peak ${heard.peak.toFixed(1)} dB`,
      `step ${heard.step.toFixed(3)}`,
      `silence ${heard.longestSilence} s`,
      `repeats ${heard.repeats.toFixed(2)}`,
      `low to high ${heard.spectrum.map((share) => percent(share)).join(' ')}`,
      `core ${percent(heard.load)}`,
    )
  }
} finally {
  await listener.close()
}
