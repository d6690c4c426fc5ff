import { readFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import type { SecretBox } from '../shell/Shell.ts'
import { writeWholeFile } from '../wholeFile.ts'

/** Small texts that survive a restart. A change counts at once; its promise settles when it is on disk. */
export type SessionStorage = {
  /** False where nothing does. */
  readonly survives: boolean
  getItem(key: string): string | null
  setItem(key: string, value: string): Promise<void>
  removeItem(key: string): Promise<void>
  clear(): Promise<void>
}

/** Tokens never lie on disk in the clear: without the system's encryption the session lasts until the program ends. */
export function makeStorage(folder: string, secrets: SecretBox | null): SessionStorage {
  const path = join(folder, 'auth-session.bin')
  const items = secrets ? readItems(path, secrets) : new Map<string, string>()
  if (!secrets)
    console.warn('[auth] this system offers no encryption: the session is lost when Pellmora closes.')

  const write = async () => {
    if (!secrets) return
    try {
      if (items.size === 0) await rm(path, { force: true })
      else await writeWholeFile(path, secrets.encrypt(JSON.stringify(Object.fromEntries(items))))
    } catch (error) {
      console.warn('[auth] could not save the session:', error instanceof Error ? error.message : error)
    }
  }
  // One after the other, each with what stands by then: an old session never overwrites a newer one.
  let last = Promise.resolve()
  const save = () => (last = last.then(write))

  return {
    survives: secrets !== null,
    getItem: (key) => items.get(key) ?? null,
    setItem: (key, value) => {
      items.set(key, value)
      return save()
    },
    removeItem: (key) => {
      items.delete(key)
      return save()
    },
    clear: () => {
      items.clear()
      return save()
    },
  }
}

/** A file that another user or another PC has sealed reads as none, and the next session replaces it. */
function readItems(path: string, secrets: SecretBox): Map<string, string> {
  try {
    const stored = JSON.parse(secrets.decrypt(readFileSync(path))) as Record<string, string> | null
    return new Map(Object.entries(stored ?? {}))
  } catch {
    return new Map()
  }
}
