/*
 * Lays out documents for paper in a real browser and checks the pages that come of it. HTML from
 * the builders goes into a page of the app's browser, `print` waits until the document has divided
 * itself, and the tests then read its `.pg-in` boxes. The words are numbered from one shared
 * `count`, so a word that is lost, doubled or out of place shows up in the series. Tests that
 * check the words set the count to 0 before they make any.
 */
import { Window } from 'happy-dom'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { DiaryEntryView } from '@/diary/diaryEntry.ts'
import { buildDiaryPdfHtml } from '@/diary/export/diaryPdf.ts'
import { buildNotePdfHtml } from '@/notes/pdf/notePdf.ts'
import { buildPdfDocument, loadPdfFonts } from '@/notes/pdf/pdfDocument.ts'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp
let page: Page

beforeAll(async () => {
  app = await launchApp()
  page = await app.browser.newPage()
})
afterAll(() => app?.close())

let count = 0
/**
 * From a count of 0, `words(3)` gives "w0q w1q w2q". The closing letter keeps w1q from being found
 * inside w10q.
 */
const words = (many: number): string => Array.from({ length: many }, () => `w${count++}q`).join(' ')
/**
 * `make` is called anew for each part, so the numbers of the words go on. Repeating one finished
 * string would bring the same words again.
 */
const repeat = (many: number, make: () => string): string => Array.from({ length: many }, make).join('')
const item = (many: number) => `<li><p>${words(many)}</p></li>`

/**
 * A text area of known size: 250 mm are about 945 px, which holds 31 lines of 30 px.
 */
const css = '.pg-in{left:20mm;top:20mm;width:170mm;height:250mm;font-size:14px;line-height:30px}'

/**
 * Gives back what the document's own `__pdfReady` resolves to, which the test of the page numbers
 * takes as the count of pages.
 */
async function print(html: string): Promise<number> {
  await page.setContent(html)
  return page.evaluate(() => (window as unknown as { __pdfReady: () => Promise<number> }).__pdfReady())
}
/**
 * `more` is spread last, so a test can add options or replace the ones given here.
 */
const layOut = async (sections: string, more = {}) =>
  print(buildPdfDocument({ title: 'Test', css, sections, fontCss: await loadPdfFonts(), ...more }))

/** The marked words in the order in which they can be read: what a page cuts off is not among them. */
const readable = () =>
  page.evaluate(() => {
    const found: string[] = []
    for (const box of document.querySelectorAll('.pg-in')) {
      // The box stands for what paper shows. A word counts when its lower and right edges lie
      // within it, with two pixels of tolerance.
      const frame = box.getBoundingClientRect()
      const walker = document.createTreeWalker(box, NodeFilter.SHOW_TEXT)
      while (walker.nextNode()) {
        const node = walker.currentNode as Text
        for (const match of node.data.matchAll(/w\d+q/g)) {
          const range = document.createRange()
          range.setStart(node, match.index)
          range.setEnd(node, match.index + match[0].length)
          const { bottom, right } = range.getBoundingClientRect()
          if (bottom <= frame.bottom + 2 && right <= frame.right + 2) found.push(match[0])
        }
      }
    }
    return found
  })

test('every word is on a page, whatever holds it', async () => {
  count = 0
  // The bodies are made once, before the loop, so both grids are held to the same series of words.
  const bodies = [
    `<p>${words(1500)}</p>`,
    `<p>${words(300)} <strong>${words(300)} <em>${words(300)}</em></strong></p>`,
    `<ul><li><p>${words(5)}</p><ul>${repeat(70, () => item(12))}</ul></li></ul>`,
    `<ol>${repeat(60, () => item(20))}</ol>`,
    `<blockquote><p>${words(900)}</p></blockquote>`,
    `<ul data-type="taskList"><li class="task"><span class="cb on"></span><div><p>${words(900)}</p></div></li></ul>`,
    `<table><tbody>${repeat(60, () => `<tr><td>${words(2)}</td><td>${words(2)}</td></tr>`)}</tbody></table>`,
    `<p>${'🌊'.repeat(4000)} ${words(3)}</p>`,
    `<pre><code>${repeat(90, () => `${words(4)}\n`)}</code></pre>`,
    `loose ${words(4)}<p>${words(4)}</p>`,
  ]
  for (const grid of [0, 30]) {
    await layOut(
      bodies
        .map(
          (body) =>
            `<section data-page="entry"><div class="fl-head">Day</div><div class="fl-body">${body}</div></section>`,
        )
        .join(''),
      { grid, rules: '#ccd' },
    )
    // Equal lists mean that no word is missing, none comes twice, and the order is kept.
    expect(await readable()).toEqual(Array.from({ length: count }, (_, index) => `w${index}q`))
  }
})

test('a numbered list goes on with its numbers, and pages are counted without the cover', async () => {
  count = 0
  // The cover is one of these pages but carries no number. With four pages the expected texts are
  // "", "1 / 3", "2 / 3" and "3 / 3".
  const pages = await layOut(
    `<section data-nopno="1"><div class="fl-head">Cover</div></section>
     <section><div class="fl-body"><ol>${repeat(50, () => item(20))}</ol></div></section>`,
    { pno: 'of' },
  )
  const { numbers, lists } = await page.evaluate(() => ({
    numbers: [...document.querySelectorAll('.pg-no')].map((number) => number.textContent),
    // The number that the browser draws before each item, without the rests of an item from the page before.
    lists: [...document.querySelectorAll('ol')].flatMap((list) =>
      [...list.children].flatMap((child, index) => (child.matches('.continued') ? [] : [list.start + index])),
    ),
  }))
  expect(numbers).toEqual(['', ...Array.from({ length: pages - 1 }, (_, n) => `${n + 1} / ${pages - 1}`)])
  // A list that begins at 12 gives 12, 13, 14 and so on. Joined over the pages, the lists must run
  // from 1 to 50 without a gap or a repeat.
  expect(lists).toEqual(Array.from({ length: 50 }, (_, index) => index + 1))
})

const times = { created_at: '2026-03-01', edited_at: '2026-03-01' }
const day = { entry_date: '2026-03-01', title: '', emotions: [], tags: [], stickers: [] }
test.each([
  ['note', (content: string) => buildNotePdfHtml({ title: '', content, ...times })],
  [
    'diary',
    (content: string) => buildDiaryPdfHtml({ entries: [{ ...day, content } as unknown as DiaryEntryView] }),
  ],
])('the numbers of a long list are whole on the paper of a %s', async (_, build) => {
  // The builders run in Node, which has no DOMParser of its own, so the one of happy-dom is put in
  // its place.
  vi.stubGlobal('DOMParser', new Window().DOMParser)
  await print(await build(`<ol>${repeat(100, () => item(1))}</ol>`))
  // Measures the space to the left of the last item, from the edge of the page box to its text,
  // less the width of "100." in the item's own font. With 40 px of space and a number of 33 px, 7
  // remain; zero or less would mean that the number is cut.
  const room = await page.$$eval('li p', (lines) => {
    const last = lines.at(-1)!
    const start = last.getBoundingClientRect().left - last.closest('.pg-in')!.getBoundingClientRect().left
    last.innerHTML = '<span>100.&nbsp;</span>'
    return start - last.firstElementChild!.getBoundingClientRect().width
  })
  expect(room).toBeGreaterThan(0)
})

// The second gap is an empty paragraph. It must not pass for the text that the heading belongs to.
test.each(['', '<p></p>'])('a heading goes to the page of what it heads, also over "%s"', async (gap) => {
  count = 0
  const parts = repeat(60, () => `<h2>${words(3)}</h2>${gap}<p>${words(70)}</p><ul>${item(30)}</ul>`)
  await layOut(`<section><div class="fl-body">${parts}</div></section>`)
  expect(await readable()).toHaveLength(count)
  // Takes the last block with text on each page. Empty ones are passed over, so a heading followed
  // by nothing but an empty paragraph is still found.
  const lasts = await page.$$eval('.pg-in', (boxes) =>
    boxes.map((box) => [...box.children].findLast((block) => block.textContent)?.localName),
  )
  // Enough page breaks for the check below to mean something.
  expect(lasts.length).toBeGreaterThan(10)
  expect(lasts).not.toContain('h2')
})
