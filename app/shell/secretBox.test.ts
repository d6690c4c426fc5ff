import { randomBytes } from 'node:crypto'
import { expect, test } from 'vitest'
import { createSecretBox } from './secretBox.ts'

test('a secret opens after a restart, only with its key and only unchanged', () => {
  const key = randomBytes(32)
  const sealed = createSecretBox(key).encrypt('tökén')

  expect(createSecretBox(Buffer.from(key)).decrypt(sealed)).toBe('tökén')
  expect(sealed.includes('tökén')).toBe(false)
  expect(() => createSecretBox(randomBytes(32)).decrypt(sealed)).toThrow()
  const changed = Buffer.from(sealed)
  changed[changed.length - 1]! ^= 1
  expect(() => createSecretBox(key).decrypt(changed)).toThrow()
})
