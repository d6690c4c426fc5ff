import { expect, test } from 'vitest'
import { seededRandom } from '@/random/seeded.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { htmlToPlainText } from './noteText.ts'
import { notesService } from './notesService.ts'
import { htmlOfBlocks, textBlock, type TextBlock } from './textBlocks.ts'

const picture = textBlock(
  `<figure><img alt="a &amp; b" src="data:image/png;base64,${'Ab9+'.repeat(8000)}"></figure>`,
)

test('a long text that is saved in parts is the text that was typed, to the character', async () => {
  const database = await openPageDatabase()
  const random = seededRandom(5)
  const roll = (sides: number) => Math.floor(random() * sides)
  const words = [
    '<p>leaf</p>',
    '<p>🌿 gr\u00fcn</p>',
    '<h2>\u{1F469}\u200D\u{1F33E}</h2>',
    '<p></p>',
    '<ul><li>&lt;x&gt;</li></ul>',
  ]
  let blocks: readonly TextBlock[] = [picture]
  await notesService.create({ title: 'Long', content: picture.html }, 'a')
  let last: Parameters<typeof notesService.saveText>[3] = null
  for (let step = 0; step < 300; step += 1) {
    const at = roll(blocks.length + 1)
    const isStranger = roll(20) === 0
    if (isStranger) await notesService.update('a', { content: `<p>${'from afar '.repeat(4000)}</p>` })
    blocks = blocks.toSpliced(
      at,
      roll(3),
      ...Array.from({ length: roll(3) }, () => textBlock(words[roll(5)]!)),
    )
    if (!blocks.includes(picture)) blocks = blocks.toSpliced(at, 0, picture)
    await new Promise((resolve) => setTimeout(resolve, 2))
    last = { stamp: await notesService.saveText('a', blocks, {}, last), blocks }
    const [row] = await database.query<{ content: string; plain_text: string; title: string }>(
      'SELECT content, plain_text, title FROM notes',
    )
    const content = htmlOfBlocks(blocks)
    expect(row).toEqual({ content, plain_text: htmlToPlainText(content), title: 'Long' })
  }
  const whole = database.statements.filter((sql) => sql.startsWith('UPDATE notes SET content = ?'))
  const parts = database.statements.filter((sql) => sql.includes('substr(content'))
  expect([parts.length > 250, whole.length < 50]).toEqual([true, true])
})
