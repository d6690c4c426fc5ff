import { expect, test } from 'vitest'
import { JsonPieces } from './jsonPieces.ts'

const content = {
  app: 'x',
  rows: [{ id: 1, text: 'a "quoted" \\ {brace] \u{1f331} \u0001\n' }, {}, [], -1.5, null, 'end\\'],
  passed: { over: ['}', '"'] },
  long: JSON.stringify({ inner: ['ä"\\"', 2], last: true }),
  last: false,
}

/** In pieces of this size. */
const cut = (text: string, size: number) =>
  Array.from({ length: Math.ceil(text.length / size) }, (_, place) =>
    text.slice(place * size, (place + 1) * size),
  )

const texts = [
  JSON.stringify(content),
  JSON.stringify(content, null, 2),
  // Everything but ASCII as an escape.
  JSON.stringify(content).replace(
    /[^ -~]/g,
    (one) => `\\u${one.charCodeAt(0).toString(16).padStart(4, '0')}`,
  ),
]

test.each([1, 2, 3, 5, 7, 64, 10_000])(
  'a text that comes in pieces of %i characters reads the same',
  (size) => {
    for (const text of texts) {
      const json = new JsonPieces(cut(text, size))
      const found: Record<string, unknown> = {}
      for (const name of json.members()) {
        if (name === 'rows') found.rows = [...json.entries()]
        else if (name === 'long') {
          const inner = new JsonPieces(json.text())
          found.long = Object.fromEntries([...inner.members()].map((member) => [member, null]))
          inner.end()
        } else if (name !== 'passed') found[name] = json.value()
      }
      json.end()
      expect(found).toEqual({ app: 'x', rows: content.rows, long: { inner: null, last: null }, last: false })
      expect([...new JsonPieces(cut(JSON.stringify(content.long), size)).text()].join('')).toBe(content.long)
    }
  },
)

test.each([
  '',
  '{',
  '{"a"',
  '{"a":',
  '{"a":1',
  '{"a":"b',
  '{"a":1 "b":2}',
  '{"a":[1,2}',
  '{} {}',
  '{a:1}',
  '[1]',
])('%j is no record', (text) => {
  const read = () => {
    const json = new JsonPieces([text])
    for (const _ of json.members()) if (json.kind() === '[') for (const _entry of json.entries());
    json.end()
  }
  expect(read).toThrow(SyntaxError)
})
