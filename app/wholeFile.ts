import { closeSync, fsyncSync, openSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

/** Makes a rename outlast a power cut. Windows has no such call and needs none. */
export function flushFolder(folder: string): void {
  if (process.platform === 'win32') return
  const handle = openSync(folder, 'r')
  try {
    fsyncSync(handle)
  } finally {
    closeSync(handle)
  }
}

/** Virus scanners and cloud folders hold a fresh file for a moment; a short retry gets past them. */
const RENAME_RETRIES_MS = [50, 150, 400, 1000]

/** Writes the whole file or leaves the one that stood there. Only this user can read it, wherever it lies. */
export async function writeWholeFile(path: string, content: string | Uint8Array): Promise<void> {
  const partial = `${path}.${process.pid}.tmp`
  try {
    writeFileSync(partial, content, { flush: true, mode: 0o600 })
    await renameWithRetry(partial, path)
    flushFolder(dirname(path))
  } catch (error) {
    rmSync(partial, { force: true })
    throw error
  }
}

async function renameWithRetry(from: string, to: string): Promise<void> {
  for (const delay of RENAME_RETRIES_MS) {
    try {
      return renameSync(from, to)
    } catch (error) {
      const code = (error as NodeJS.ErrnoException).code ?? ''
      if (!['EPERM', 'EACCES', 'EBUSY'].includes(code)) throw error
      await wait(delay)
    }
  }
  renameSync(from, to)
}
