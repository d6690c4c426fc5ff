import { randomBytes } from 'node:crypto'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { testFolder } from '../../database/testStore.ts'
import { createSecretBox } from '../../shell/secretBox.ts'
import { createKeyStorage } from './keyStorage.ts'

const held = { userId: 'ada', key: 'a2V5', salt: 'c2FsdA==' }

test('the key outlasts a restart, and nothing of it a sign-out', async () => {
  const folder = testFolder()
  const box = createSecretBox(randomBytes(32))
  const storage = createKeyStorage(folder, async () => box)
  await storage.save(held)
  expect(await createKeyStorage(folder, async () => box).load()).toEqual(held)
  // Without the system's encryption, or with another user's, the passphrase is asked again.
  expect(await createKeyStorage(folder, async () => null).load()).toBeNull()
  expect(await createKeyStorage(folder, async () => createSecretBox(randomBytes(32))).load()).toBeNull()

  void storage.save(held)
  await storage.clear()
  expect(await storage.load()).toBeNull()
})

test('nothing is written that the system cannot encrypt, and what stands there still goes', async () => {
  const folder = testFolder()
  const storage = createKeyStorage(folder, async () => null)
  await storage.save(held)
  const box = createSecretBox(randomBytes(32))
  const readable = createKeyStorage(folder, async () => box)
  expect(await readable.load()).toBeNull()
  writeFileSync(join(folder, 'diary-sync-key.bin'), box.encrypt(JSON.stringify(held)))
  await storage.clear()
  expect(await readable.load()).toBeNull()
})
