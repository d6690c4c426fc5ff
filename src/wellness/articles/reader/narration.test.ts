import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { clipSeconds, recordedText } from '../../../../scripts/narration/clipFile.ts'
import { articleBlocks } from '../article.ts'
import { wellnessArticles } from '../articles.ts'
import { narrationClips } from './narrationClips.ts'
import { narrationClipUrl } from './narrationPlayer.ts'

const folder = 'public/narration'
const blocks = wellnessArticles.flatMap(({ id, content }) =>
  articleBlocks(content).map(({ text }, index) => ({ id, index, text, file: `${id}-${index}.ogg` })),
)

test('every block has its clip in the table, and the folder holds these files and no other', () => {
  expect(blocks).toHaveLength(199)
  expect(Object.values(narrationClips.clips).flat()).toEqual(
    blocks.map(({ file, text }) => [file, text.length]),
  )
  expect(readdirSync(folder).sort()).toEqual(blocks.map(({ file }) => file).sort())
  expect(narrationClips.clips[1]!.slice(0, 5).map(([, length]) => length)).toEqual([18, 324, 249, 34, 96])
})

test('every recording reads the present text, to its end', () => {
  const wrong = blocks.filter(({ file, text }) => {
    const recording = readFileSync(`${folder}/${file}`)
    const pace = text.length / clipSeconds(recording)
    return recordedText(recording) !== text || pace < 8 || pace > 24
  })
  // Run `npm run narration` after changing an article.
  expect(wrong.map(({ file }) => file)).toEqual([])
})

test('a clip is played only for the text it was made from', () => {
  expect(narrationClipUrl(1, 0, ' Why deep\n work pays ')).toBe('./narration/1-0.ogg')
  expect(narrationClipUrl(1, 0, 'Why deep work pays off')).toBeNull()
  expect(narrationClipUrl(1, 19)).toBeNull()
  expect(narrationClipUrl(21, 0)).toBeNull()
})
