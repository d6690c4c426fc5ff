import { readFile, rm } from 'node:fs/promises'
import { join } from 'node:path'
import type { SecretBox } from '../../shell/Shell.ts'
import { writeWholeFile } from '../../wholeFile.ts'

/** The key that a passphrase gave, never the passphrase itself. */
export type StoredKey = {
  readonly userId: string
  /** Base64, as the salt of the params that it was derived under. */
  readonly key: string
  readonly salt: string
}

export type KeyStorage = {
  readonly load: () => Promise<StoredKey | null>
  readonly save: (key: StoredKey) => Promise<void>
  readonly clear: () => Promise<void>
}

/**
 * Keeps the key between runs, encrypted by the system; without its encryption the key lives in memory only. The system may
 * ask the user for a password, so it is asked only when there is a key.
 */
export function createKeyStorage(folder: string, encryption: () => Promise<SecretBox | null>): KeyStorage {
  const path = join(folder, 'diary-sync-key.bin')
  // One after the other: a key that is still being written must not outlast the `clear` that follows it.
  let last: Promise<void> = Promise.resolve()
  const inTurn = (work: () => Promise<void>): Promise<void> => (last = last.then(work))

  return {
    load: async () => {
      try {
        const sealed = await readFile(path)
        const secrets = await encryption()
        return secrets && (JSON.parse(secrets.decrypt(sealed)) as StoredKey | null)
      } catch {
        return null
      }
    },
    save: (key) =>
      inTurn(async () => {
        try {
          const secrets = await encryption()
          if (secrets) await writeWholeFile(path, secrets.encrypt(JSON.stringify(key)))
        } catch (error) {
          console.warn('[sync] could not save the diary key:', error instanceof Error ? error.message : error)
        }
      }),
    clear: () => inTurn(() => rm(path, { force: true }).catch(() => {})),
  }
}

export function createMemoryStorage(first: StoredKey | null = null): KeyStorage {
  let kept = first
  return {
    load: async () => kept,
    save: async (key) => void (kept = key),
    clear: async () => void (kept = null),
  }
}
