import { randomBytes } from 'node:crypto'
import { expect, test } from 'vitest'
import { deriveKey, keyFromParams, makeParams, open, seal } from './diaryCrypto.ts'

const key = randomBytes(32)

test('what is sealed opens with its key alone, unchanged, and never looks the same twice', () => {
  const [first, second] = [seal(key, 'Dear diary \u{1F331}'), seal(key, 'Dear diary \u{1F331}')]
  expect(first).not.toBe(second)
  expect([open(key, first), open(key, second)]).toEqual(['Dear diary \u{1F331}', 'Dear diary \u{1F331}'])
  expect(() => open(randomBytes(32), first)).toThrow()

  const [vector = '', body = ''] = first.slice('enc:v1:'.length).split(':')
  const bytes = Buffer.from(body, 'base64')
  for (const at of [0, bytes.length - 1]) {
    const changed = Buffer.from(bytes)
    changed[at]! ^= 1
    expect(() => open(key, `enc:v1:${vector}:${changed.toString('base64')}`)).toThrow()
  }
})

test.each([
  ['plain text', 'not sealed'],
  [undefined, 'not sealed'],
  [`enc:v1:${randomBytes(11).toString('base64')}:${randomBytes(40).toString('base64')}`, 'bad envelope'],
  [`enc:v1:${randomBytes(13).toString('base64')}:${randomBytes(40).toString('base64')}`, 'bad envelope'],
  [`enc:v1:${randomBytes(12).toString('base64')}:${randomBytes(15).toString('base64')}`, 'bad envelope'],
  ['enc:v1:', 'bad envelope'],
])('%s is refused', (value, why) => {
  expect(() => open(key, value)).toThrow(why)
})

test('a passphrase is checked against the params, however weak or heavy they claim to be', async () => {
  const { params, key: made } = await makeParams('a walk by the sea')
  expect(await keyFromParams('a walk by the sea', params)).toEqual(made)
  expect(await keyFromParams('a walk by the lake', params)).toBeNull()
  expect(await keyFromParams('a walk by the sea', { ...params, check: '' })).toBeNull()
  expect(await keyFromParams('a walk by the sea', { ...params, iter: 1e12 })).toBeNull()

  const weak = await deriveKey('a walk by the sea', Buffer.from(params.salt, 'base64'), 100_000)
  const check = seal(weak, open(made, params.check))
  expect(await keyFromParams('a walk by the sea', { ...params, iter: 100_000, check })).toBeNull()
})
