import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { BackupAnswer, Recovery, RestoreAnswer } from '@bridge/appBridge.ts'
import type { DatabaseManager } from './database/DatabaseManager.ts'
import { RefusedBackup } from './database/refusedBackup.ts'
import { BACKUP_TABLES } from './database/tables.ts'
import { documentsFolder } from './documents.ts'
import type { AppWindow, Shell } from './shell/Shell.ts'
import { writeWholeFile } from './wholeFile.ts'

const BACKUP_FORMAT = 1
const filters = [{ name: 'Pellmora backup', extensions: ['json'] }]

type Local = Readonly<Record<string, string>>

export async function backupData(
  shell: Shell,
  store: DatabaseManager,
  parent: AppWindow | null,
  appVersion: string,
  local: Local = {},
): Promise<BackupAnswer> {
  const createdAt = new Date().toISOString()
  const filePath = await shell.saveDialog(parent, {
    defaultPath: join(documentsFolder(), `pellmora-backup-${createdAt.slice(0, 10)}.json`),
    filters,
  })
  if (!filePath) return { saved: false }
  const tables = await store.exportAll()
  const file = { app: 'pellmora', format: BACKUP_FORMAT, appVersion, createdAt, tables, local }
  await writeWholeFile(filePath, JSON.stringify(file))
  return {
    saved: true,
    filePath,
    rows: Object.values(tables).reduce((sum, rows) => sum + rows.length, 0),
    missing: BACKUP_TABLES.filter((table) => !Object.hasOwn(tables, table)),
  }
}

const total = (counts: Readonly<Record<string, number>>): number =>
  Object.values(counts).reduce((sum, count) => sum + count, 0)

export async function restoreData(
  shell: Shell,
  store: DatabaseManager,
  parent: AppWindow | null,
): Promise<RestoreAnswer> {
  const path = await shell.openDialog(parent, { folder: documentsFolder(), filters })
  if (!path) return { restored: false }
  let file: unknown
  try {
    file = JSON.parse(await readFile(path, 'utf8'))
  } catch {
    return { restored: false, error: 'That file could not be read as a backup.' }
  }
  // The first backups were the bare tables.
  const { tables = file, local = null } = (file ?? {}) as { tables?: unknown; local?: Local | null }
  try {
    const { counts, safetyCopy } = await store.restore(tables || file)
    return {
      restored: true,
      rows: total(counts),
      safetyCopy,
      local,
    }
  } catch (error) {
    console.error('The backup was not restored:', error)
    const reason =
      error instanceof RefusedBackup ? error.message : 'Restore failed. Your data was not changed.'
    return { restored: false, error: reason }
  }
}

/** For data that could not be opened: one more try, or a new database with what the damaged file still gives. */
export async function recoverStore(store: DatabaseManager, anew: boolean): Promise<Recovery> {
  try {
    if (anew && store.trouble) {
      const { counts, keptAs } = await store.startAnew()
      return { opened: true, rows: total(counts), keptAs }
    }
    if (store.trouble) await store.reopen()
    return { opened: true, rows: 0, keptAs: null }
  } catch (error) {
    console.error('The data could not be recovered:', error)
    return { opened: false }
  }
}
