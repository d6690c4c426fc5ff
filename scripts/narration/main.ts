/**
 * Records the articles of the Wellness library and writes the table of clips: npm run narration
 *
 * Needs the Debian packages festival, festvox-us-slt-hts and ffmpeg. Building the application needs none of them: the
 * recordings are part of the repository. Only blocks whose text has changed are spoken again; --all speaks every block.
 */
import { execFile, spawn } from 'node:child_process'
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { availableParallelism, tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { format, resolveConfig } from 'prettier'
import { articleBlocks } from '../../src/wellness/articles/article.ts'
import { wellnessArticles } from '../../src/wellness/articles/articles.ts'
import { recordedText } from './clipFile.ts'

const folder = 'public/narration'
const table = 'src/wellness/articles/reader/narrationClips.ts'
const voice = 'cmu_us_slt_arctic_hts'
/** A little slower than the voice would speak by itself. */
const PACE = 0.92
const LOUDNESS_LUFS = -19
const HIGHEST_PEAK_DB = -1.5

/** Words that the voice would say wrongly: "read" as in yesterday, "close" as in nearby. */
const respelled: readonly (readonly [RegExp, string])[] = [
  [/\bread\b/gi, 'reed'],
  [/\bclose (?=what|the|it)/gi, 'cloze '],
  [/\buse (?=what|one)/gi, 'yooz '],
  [/\bkilometres\b/gi, 'kilometers'],
  [/"/g, ''],
]
const asSpoken = (text: string) =>
  respelled.reduce((spoken, [written, said]) => spoken.replace(written, said), text)

const run = promisify(execFile)

async function speak(text: string, wave: string): Promise<void> {
  const pace = `(set! hts_engine_params (append hts_engine_params '(("-r" ${PACE}))))`
  const speaker = spawn('text2wave', ['-eval', `(voice_${voice})`, '-eval', pace, '-o', wave], {
    stdio: ['pipe', 'ignore', 'inherit'],
  })
  speaker.stdin.end(asSpoken(text))
  const code = await new Promise((resolve, reject) => speaker.on('error', reject).on('close', resolve))
  if (code !== 0) throw new Error(`The voice failed at "${text}".`)
}

/** Takes the silence off both ends; the reader sets the pauses between blocks. */
const fromStart = 'silenceremove=start_periods=1:start_threshold=-55dB:start_silence=0.05'
const trim = `${fromStart},areverse,${fromStart},areverse`
/** The voice grows loud and faint within a paragraph; this evens it out over a second or so. */
const prepared = `${trim},dynaudnorm=framelen=150:gausssize=5:peak=0.5`

async function measure(wave: string): Promise<{ readonly loudness: number; readonly peak: number }> {
  const { stderr } = await run(
    'ffmpeg',
    `-hide_banner -i ${wave} -af ${prepared},ebur128=peak=true -f null -`.split(' '),
  )
  const summary = stderr.slice(stderr.lastIndexOf('Summary:'))
  const figure = (pattern: RegExp) => Number(pattern.exec(summary)?.[1])
  return { loudness: figure(/I:\s+(-?[\d.]+) LUFS/), peak: figure(/Peak:\s+(-?[\d.]+) dBFS/) }
}

/** Without the date and the encoder's name, the same text gives the same file. */
const asClip =
  '-c:a libopus -application voip -b:a 24k -ac 1 -map_metadata -1 -fflags +bitexact -flags:a +bitexact'

async function record(text: string, clip: string, wave: string): Promise<void> {
  await speak(text, wave)
  const { loudness, peak } = await measure(wave)
  const gain = Math.min(LOUDNESS_LUFS - loudness, HIGHEST_PEAK_DB - peak)
  const levelled = `${prepared},volume=${gain.toFixed(2)}dB`
  const args = `-loglevel error -y -i ${wave} -af ${levelled} ${asClip}`.split(' ')
  await run('ffmpeg', [...args, '-metadata', `title=${text}`, clip])
}

const clips = wellnessArticles.flatMap(({ id, content }) =>
  articleBlocks(content).map(({ text }, index) => ({ id, text, file: `${id}-${index}.ogg` })),
)

mkdirSync(folder, { recursive: true })
const known = new Set(clips.map((clip) => clip.file))
for (const file of readdirSync(folder)) if (!known.has(file)) rmSync(join(folder, file))

const again = process.argv.includes('--all')
const isCurrent = (path: string, text: string) =>
  !again && existsSync(path) && recordedText(readFileSync(path)) === text
const waiting = clips.filter((clip) => !isCurrent(join(folder, clip.file), clip.text))

const scratch = mkdtempSync(join(tmpdir(), 'narration-'))
const queue = waiting.values()
await Promise.all(
  Array.from({ length: availableParallelism() }, async (_, worker) => {
    for (const { text, file } of queue) {
      await record(text, join(scratch, file), join(scratch, `${worker}.wav`))
      copyFileSync(join(scratch, file), join(folder, file))
    }
  }),
)
rmSync(scratch, { recursive: true })

const entries = wellnessArticles.map(
  ({ id }) =>
    `${id}: [${clips
      .filter((clip) => clip.id === id)
      .map(({ text }) => text.length)
      .join()}]`,
)
const source = `// Written by scripts/narration.

type NarrationClips = {
  readonly voice: string
  /** For each block of an article: its recording, and the length of the text that was read. */
  readonly clips: Readonly<Record<string, readonly (readonly [file: string, length: number])[]>>
}

/** By article, block after block. */
const lengths = { ${entries.join(', ')} }

export const narrationClips: NarrationClips = {
  voice: '${voice}',
  clips: Object.fromEntries(
    Object.entries(lengths).map(([id, own]) => [
      id,
      own.map((length, block) => [\`\${id}-\${block}.ogg\`, length] as const),
    ]),
  ),
}
`
writeFileSync(table, await format(source, { ...(await resolveConfig(table)), parser: 'typescript' }))
console.log(`${waiting.length} of ${clips.length} blocks recorded.`)
