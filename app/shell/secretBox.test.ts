import { mkdtempSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { createSecretBox } from './secretBox.ts'

test('a secret opens after a restart, only with its key and only unchanged', () => {
  const folder = mkdtempSync(join(tmpdir(), 'pellmora-secret-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  const keyFile = join(folder, 'state', 'secret.key')
  const sealed = createSecretBox(keyFile).encrypt('tökén')

  expect(createSecretBox(keyFile).decrypt(sealed)).toBe('tökén')
  expect(() => createSecretBox(join(folder, 'other.key')).decrypt(sealed)).toThrow()
  const changed = Buffer.from(sealed, 'base64')
  changed[changed.length - 1]! ^= 1
  expect(() => createSecretBox(keyFile).decrypt(changed.toString('base64'))).toThrow()
  expect(statSync(keyFile).mode & 0o077).toBe(0)
})
