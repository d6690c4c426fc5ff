/**
 * What the costly paths take beside the same work without this application's code, and the screens with years of data
 * beside the same with next to none. Words choose among the screens' rows by their names: `npm run bench -- "open tasks"`.
 */
import { step } from '../steps.ts'
import { benchScreens } from './screens.ts'
import { benchShell, type TimedMeasure } from './shell.ts'
import { benchStore } from './store.ts'

const isTooSlow = ({ value, ratio, limit = Infinity, longest = Infinity, unnoticed = 0 }: TimedMeasure) =>
  (ratio > limit && value > unnoticed) || value > longest

function bound({ unit, limit, longest, unnoticed }: TimedMeasure): string {
  const ofRatio = limit && `${limit} ×${unnoticed ? ` (above ${unnoticed} ${unit})` : ''}`
  return [ofRatio, longest && `${longest} ${unit}`].filter(Boolean).join(' and ')
}

const words = process.argv.slice(2).map((word) => word.toLowerCase())
await step('Building', ['scripts/build.mjs', '--out', 'dist-bench'])
process.env.PELLMORA_BUILD = 'dist-bench'
console.log('\n▸ Measuring')
const measures: readonly TimedMeasure[] = [
  ...(words.length > 0 ? [] : [...(await benchStore()), ...(await benchShell())]),
  ...(await benchScreens(words)),
]
console.table(
  Object.fromEntries(
    measures.map((measure) => [
      measure.name,
      {
        here: `${measure.value.toFixed(2)} ${measure.unit}`,
        against: `${measure.other.toFixed(2)} ${measure.unit}`,
        'which is': measure.otherIs,
        'new memory': measure.newMemory ? `${measure.newMemory.toFixed(1)} ms` : '',
        work: measure.cpu === undefined ? '' : `${measure.cpu.toFixed(1)} ms`,
        'work against': measure.otherCpu === undefined ? '' : `${measure.otherCpu.toFixed(1)} ms`,
        ratio: `${measure.ratio.toFixed(2)} ×`,
        'at most': bound(measure),
        '': isTooSlow(measure) ? 'TOO SLOW' : '',
      },
    ]),
  ),
)
if (measures.some(isTooSlow)) process.exitCode = 1
