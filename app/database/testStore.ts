import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { onTestFinished, vi } from 'vitest'
import { DatabaseManager } from './DatabaseManager.ts'

/** A folder of its own for one test, gone afterwards. */
export function testFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'pellmora-store-'))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  return folder
}

/** An open store on a real file, without the lines it logs. */
export async function openStore(folder = testFolder()): Promise<DatabaseManager> {
  vi.spyOn(console, 'log').mockReturnValue()
  const store = new DatabaseManager({ folder })
  onTestFinished(() => store.close())
  await store.init()
  return store
}
