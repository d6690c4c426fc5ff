import { closeSync, openSync } from 'node:fs'
import { join } from 'node:path'
import type {
  BackupAnswer,
  BackupRequest,
  Recovery,
  RestoreAnswer,
  RestoreRequest,
  Song,
} from '@bridge/appBridge.ts'
import { Backup, textOf, writeBackup } from './backupFormat.ts'
import type { ImportResult } from './database/backup.ts'
import type { DatabaseManager } from './database/DatabaseManager.ts'
import { RefusedBackup } from './database/refusedBackup.ts'
import { readSafetyCopy } from './database/safetyCopies.ts'
import { documentsFolder } from './documents.ts'
import type { AppWindow, Shell } from './shell/Shell.ts'
import { NewFile, whyNotWritten } from './wholeFile.ts'

const filters = [{ name: 'Pellmora backup', extensions: ['json'] }]

/** Asks for the bytes of each song by its id. */
export async function* backupData(
  shell: Shell,
  store: DatabaseManager,
  parent: AppWindow | null,
  appVersion: string,
  { local = {} }: Partial<BackupRequest> = {},
): AsyncGenerator<string, BackupAnswer, string | null> {
  const createdAt = new Date().toISOString()
  let file: NewFile | null = null
  try {
    const filePath = await shell.saveDialog(parent, {
      defaultPath: join(documentsFolder(), `pellmora-backup-${createdAt.slice(0, 10)}.json`),
      filters,
    })
    if (!filePath) return { saved: false }
    file = new NewFile(filePath)
    const written = yield* writeBackup(file, store, { appVersion, createdAt, local })
    await file.finish()
    return { saved: true, filePath, ...written }
  } catch (error) {
    console.error('The backup was not written:', error)
    return { saved: false, error: whyNotWritten(error) }
  } finally {
    file?.discard()
  }
}

const total = (counts: Readonly<Record<string, number>>): number =>
  Object.values(counts).reduce((sum, count) => sum + count, 0)

/**
 * The songs come first and are only added to those of the page. Then the rows are replaced in one transaction, and with
 * them stands what the page has still to take. So a restore that fails or is killed has happened as a whole or not at all.
 */
export async function* restoreData(
  shell: Shell,
  store: DatabaseManager,
  parent: AppWindow | null,
  { local: pageValuesBefore, copy }: RestoreRequest = {},
): AsyncGenerator<Song, RestoreAnswer, boolean> {
  const wasClosed = store.trouble !== null
  /** Whoever wants a backup in place of closed data has not given up open ones, nor the cloud's copy of them. */
  const opensAgain = async () => wasClosed && store.hasFile() && (await store.opens())
  try {
    if (await opensAgain()) return { restored: false, opened: true }
    if (copy !== undefined) {
      const { tables, pageValues } = readSafetyCopy(store.storageInfo().folder, copy)
      return restored(await store.restore(tables, { pageValues, pageValuesBefore }), pageValues)
    }
    const path = await shell
      .openDialog(parent, { folder: documentsFolder(), filters })
      .catch((cause: Error) => Promise.reject(new RefusedBackup(cause.message, { cause })))
    if (!path) return { restored: false }
    // It stays open, so that what was checked is also what is restored.
    const file = openSync(path, 'r')
    try {
      const backup = new Backup(() => textOf(file))
      const { pageValues, earlierTables } = yield* backup.check()
      const options = { pageValues, pageValuesBefore, earlierTables }
      if (await opensAgain()) return { restored: false, opened: true }
      return restored(await store.restore(backup.tables(), options), pageValues)
    } finally {
      closeSync(file)
    }
  } catch (error) {
    console.error('The backup was not restored:', error)
    return { restored: false, error: reasonOf(error) }
  }
}

const restored = (
  { counts, safetyCopy }: ImportResult,
  local: RestoreRequest['local'] | null,
): RestoreAnswer => ({
  restored: true,
  rows: total(counts),
  safetyCopy,
  local: local ?? null,
})

function reasonOf(error: unknown): string {
  if (error instanceof RefusedBackup) return error.message
  const isUnreadable =
    error instanceof SyntaxError || /^E[A-Z]+$/.test(String((error as { code?: unknown }).code))
  return isUnreadable
    ? 'That file could not be read as a backup.'
    : 'Restore failed. Your data was not changed.'
}

/** For data that could not be opened: one more try, and then a new database with what the damaged file still gives. */
export async function recoverStore(store: DatabaseManager, anew: boolean): Promise<Recovery> {
  try {
    const opened = await store.opens()
    if (opened || !anew) return { opened, rows: 0, keptAs: null }
    const { counts, keptAs } = await store.startAnew()
    return { opened: true, rows: total(counts), keptAs }
  } catch (error) {
    console.error('The data could not be recovered:', error)
    return { opened: false }
  }
}
