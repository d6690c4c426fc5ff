/*
 * Pins down the conversions between HTML and plain text and the split of captured text into title
 * and body.
 */
import { expect, test } from 'vitest'
import { htmlToPlainText, plainTextToHtml, splitCaptureText } from './noteText.ts'

// In the second row six closing tags give six line breaks, which shrink to two. An entity outside
// the table, such as &copy;, stays as written.
test.each([
  ['<h2>Plan</h2><ul><li><p>Tea &amp; cake</p></li></ul>', 'Plan\nTea & cake'],
  ['<p>a</p><p></p><p></p><p></p><p></p><p></p><p>b</p>', 'a\n\nb'],
  ['one<br/>two<BR class="x">three &copy; <b>four</b>', 'one\ntwo\nthree &copy; four'],
  [null, ''],
])('%s reads as plain text', (html, text) => {
  expect(htmlToPlainText(html)).toBe(text)
})

test('each line becomes a paragraph with nothing in it that could be markup', () => {
  expect(plainTextToHtml('a < b\n\n\nc & d')).toBe('<p>a &lt; b</p><p>c &amp; d</p>')
})

// Eighty letters still fit. A hundred are cut to 77 plus an ellipsis, and the whole line opens the
// body.
test.each([
  ['  Call mum \n\n at six ', { title: 'Call mum', content: '<p>at six</p>' }],
  ['x'.repeat(80), { title: 'x'.repeat(80), content: '' }],
  ['x'.repeat(100), { title: `${'x'.repeat(77)}…`, content: `<p>${'x'.repeat(100)}</p>` }],
  [' \n ', { title: '', content: '' }],
])('captured text %j', (text, note) => {
  expect(splitCaptureText(text)).toEqual(note)
})
