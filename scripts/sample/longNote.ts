import { crc32, deflateSync } from 'node:zlib'
import type { SampleRow } from './fillStore.ts'

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data])
  const frame = Buffer.alloc(8)
  frame.writeUInt32BE(data.length, 0)
  frame.writeUInt32BE(crc32(body), 4)
  return Buffer.concat([frame.subarray(0, 4), body, frame.subarray(4)])
}

/** As large as the picture of a drawing, in hatched grey. */
const drawing = (() => {
  const [width, height] = [800, 500]
  const size = Buffer.alloc(13)
  size.writeUInt32BE(width, 0)
  size.writeUInt32BE(height, 4)
  size[8] = 8
  const rows = Buffer.alloc((width + 1) * height)
  for (let at = 0; at < rows.length; at += 1)
    rows[at] = at % (width + 1) === 0 ? 0 : (at * at * 31 + (at >> 9)) % 9973 < 900 ? 60 : 250
  const parts = [chunk('IHDR', size), chunk('IDAT', deflateSync(rows)), chunk('IEND', Buffer.alloc(0))]
  return Buffer.concat([Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'), ...parts]).toString('base64')
})()
const picture = `<figure data-strokes="[]" data-sketch="" class="nt-sketch"><img src="data:image/png;base64,${drawing}" alt="Sketch"></figure>`

/** A note that was written in last, of so many paragraphs of 50 words with a picture after every fortieth. */
export function writtenNote(title: string, paragraphs: number, now: Date): SampleRow {
  const words = `<p>${title} ${'word '.repeat(48).trim()}</p>`
  const blocks = Array.from({ length: paragraphs }, (_, index) =>
    index % 40 === 39 ? words + picture : words,
  )
  const at = now.toISOString()
  return {
    title,
    content: blocks.join(''),
    plain_text: `${title} word`,
    created_at: at,
    updated_at: at,
  }
}
