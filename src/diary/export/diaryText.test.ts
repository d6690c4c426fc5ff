// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import type { DiaryEntryView } from '../diaryEntry.ts'
import { buildDiaryHtml, buildDiaryMarkdown } from './diaryText.ts'
import { entriesOf } from './exportDiary.ts'
import { htmlToMarkdown } from './markdown.ts'

const task = (isDone: boolean, inside: string) =>
  `<li data-checked="${isDone}"><label><input type="checkbox"></label><div>${inside}</div></li>`

test.each([
  ['<h2>Day</h2><p>a <strong>b</strong> <em>c</em></p>', '### Day\n\na **b** *c*'],
  ['<ol><li><p>x</p></li><li><p>y</p></li></ol>', '1. x\n\n2. y'],
  ['<ol start="9"><li>x</li><li>y</li></ol>', '9. x\n10. y'],
  ['<ul><li data-checked="true"><label><input></label><div><p>done</p></div></li></ul>', '- [x] done'],
  ['<blockquote><p>a</p><p>b</p></blockquote>', '> a  b'],
  ['<p><a target="_blank" href="https://x.example">site</a></p>', '[site](https://x.example)'],
  ['<figure data-sketch="1"><img src="data:,"></figure><img src="data:,">', '*[sketch]*\n\n*[image]*'],
  [
    '<pre><code class="ts">a &lt; b &amp;&amp; c\n\n\n\n$&amp; $1 <b>x</b></code></pre>',
    '```\na < b && c\n\n\n\n$& $1 x\n```',
  ],
  [
    '<ul><li><p>a</p><ul><li><p>b</p><ol><li><p>c</p></li></ol></li></ul></li><li><p>d</p></li></ul>',
    '- a\n\n  - b\n\n    1. c\n\n- d',
  ],
  ['<ol><li>one<ol><li>x</li></ol></li><li>two</li></ol>', '1. one\n   1. x\n2. two'],
  [
    `<ul>${task(false, `<p>trip</p><ul>${task(true, '<p>tickets</p>')}</ul>`)}${task(true, '<p>gift</p>')}</ul>`,
    '- [ ] trip\n\n  - [x] tickets\n\n- [x] gift',
  ],
  ['<p><strong>bold </strong>and plain</p>', '**bold** and plain'],
  ['<p>costs $&amp; or $1</p>', 'costs $& or $1'],
  ['<p>O rose</p><p></p><p>The worm</p><p> </p>', 'O rose\n\n\u00a0\n\nThe worm'],
  [
    '<p>\tO  rose, </p>\n  <p>Rent\t80</p>\n',
    '\u00a0\u00a0\u00a0\u00a0O\u00a0\u00a0rose,\n\nRent\u00a0\u00a0\u00a0\u00a080',
  ],
])('%s as Markdown', (html, markdown) => expect(htmlToMarkdown(html)).toBe(markdown))

const entry = (more: Partial<DiaryEntryView>) =>
  ({
    id: 'a',
    entry_date: '2026-12-21',
    entry_type: 'free',
    mood_score: 4,
    title: '',
    prompt: '',
    emotions: [],
    tags: [],
    stickers: [],
    content: '',
    locked: false,
    ...more,
  }) as DiaryEntryView

test('entries stand in the order of their days', () => {
  const text = buildDiaryMarkdown([
    entry({ title: 'Later', tags: ['rest'], emotions: ['calm', 'proud'] }),
    entry({ entry_date: '2026-12-03', content: '<p>first</p>' }),
  ])
  expect(text).toMatch(/\. 2 entries\.\n\n\n---\n\n## Thursday, 3 December 2026 · 🙂 Good\n/)
  expect(text.indexOf('first')).toBeLessThan(
    text.indexOf('*Free write · Feelings: calm, proud · Tags: #rest*'),
  )
})

test('a web page holds the text as written, without what could run', () => {
  const page = buildDiaryHtml([
    entry({ title: '<b>', content: '<p onclick="x()">a</p><script>x()</script>' }),
    entry({ content: '<p>b &nbsp; c</p><a href="java&#10;script:x()">link</a><textarea>open' }),
    entry({ content: '<p>last</p>' }),
  ])
  expect(page).toContain('<h3>&lt;b&gt;</h3>')
  expect(page).toContain('<div class="body" dir="auto"><p>a</p></div>')
  expect(page).toContain('<p>b &nbsp; c</p>')
  expect(page).toContain('open</textarea></div></article>')
  expect(page).not.toMatch(/x\(\)/)
})

test('a range has both its ends; what is locked stays', () => {
  const entries = [
    entry({ id: 'a', entry_date: '2026-12-01' }),
    entry({ id: 'b', entry_date: '2026-12-10' }),
    entry({ id: 'c', entry_date: '2026-12-11' }),
    entry({ id: 'd', entry_date: '2026-12-05', locked: true }),
  ]
  const range = { scope: 'range', from: '2026-12-01', to: '2026-12-10' } as const
  expect(entriesOf(entries, range, '2026-12-21').map(({ id }) => id)).toEqual(['a', 'b'])
})
