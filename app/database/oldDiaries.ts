import { existsSync, readdirSync, rmSync, statSync, utimesSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import type { OldDiary, Row, SealedDiary } from '@bridge/appBridge.ts'
import { removeCopy, SAFETY_COPY_FILE, SAFETY_COPY_NAME } from './safetyCopies.ts'
import type { StoreEngine } from './StoreEngine.ts'
import { placeholders } from './sqlText.ts'

/**
 * The application keeps copies of the data from before a restore, and files that were damaged. A diary that is
 * protected now must not stand readable in them. Their entries are locked with the present vault, which then lies in
 * the copy too, so the copy loses nothing. Only the page holds the key, so it does the encrypting.
 */

const DAMAGED_NAME = /^productivity\.damaged-[\w-]+\.db$/
const isCopy = (name: string): boolean => SAFETY_COPY_NAME.test(name) || DAMAGED_NAME.test(name)
const READABLE = '(encrypted IS NOT 1 OR cipher IS NULL)'
const PRIVATE_COLUMNS = ['title', 'content', 'prompt', 'emotions', 'tags', 'stickers', 'mood']

const vaultIn = (copy: Database.Database): Row | undefined =>
  copy.prepare<[], Row>('SELECT * FROM diary_vault').get()

/** An own vault with another key stays: in its place the present one would shut its entries for ever. */
const isForeign = (old: Row | undefined, vault: Row): boolean =>
  old !== undefined && old['wrapped_rec'] !== vault['wrapped_rec']

function openCopy(path: string): Database.Database {
  const copy = new Database(path, { fileMustExist: true, timeout: 0 })
  try {
    copy.pragma('journal_mode = TRUNCATE')
    copy.pragma('secure_delete = ON')
    copy.pragma('temp_store = MEMORY')
    return copy
  } catch (error) {
    copy.close()
    throw error
  }
}

function readOldDiary(path: string, vault: Row): Pick<OldDiary, 'entries'> | undefined {
  let copy: Database.Database | undefined
  try {
    copy = openCopy(path)
    const old = vaultIn(copy)
    if (isForeign(old, vault)) return undefined
    const entries = copy.prepare<[], Row>(`SELECT * FROM diary_entries WHERE ${READABLE}`).all()
    // The copy also follows a changed PIN: the old one would still open the key of both.
    const isSealed = entries.length === 0 && (!old || old['wrapped_pin'] === vault['wrapped_pin'])
    return isSealed ? undefined : { entries }
  } catch (error) {
    console.error('Could not read the diary of an old copy:', error)
    return { entries: null }
  } finally {
    copy?.close()
  }
}

const copiesIn = (folder: string): readonly string[] => readdirSync(folder).filter(isCopy)

export const hasOldCopies = (store: StoreEngine): boolean => copiesIn(store.storageInfo().folder).length > 0

/** Whoever has their data removed from this PC leaves no copy of it either. */
export function removeOldCopies(store: StoreEngine): void {
  const { folder } = store.storageInfo()
  for (const name of copiesIn(folder)) removeCopy(folder, name)
}

export function readOldDiaries(store: StoreEngine): OldDiary[] {
  const vault = store._get<Row>('SELECT * FROM diary_vault')
  if (!vault) return []
  const { folder } = store.storageInfo()
  // What a copy that was interrupted has left.
  rmSync(join(folder, `${SAFETY_COPY_FILE}.tmp`), { force: true })
  return copiesIn(folder).flatMap((file) => {
    const found = readOldDiary(join(folder, file), vault)
    return found ? [{ file, ...found }] : []
  })
}

/** All of the copy's entries or none: a failure leaves it as it was, to be tried again. */
export function sealOldDiary(store: StoreEngine, { file, wrappedKey, entries }: SealedDiary): void {
  const path = join(store.storageInfo().folder, file)
  if (!isCopy(file) || !existsSync(path)) throw new Error('There is no such copy.')
  const vault = store._get<Row>('SELECT * FROM diary_vault WHERE wrapped_rec = ?', [wrappedKey])
  if (!vault) throw new Error('The diary has another key by now.')
  const { atime, mtime } = statSync(path)
  const copy = openCopy(path)
  try {
    copy.transaction(() => {
      if (isForeign(vaultIn(copy), vault)) throw new Error('The copy has a vault of its own.')
      const columnsOf = (table: string) =>
        copy.prepare<[string], string>('SELECT name FROM pragma_table_info(?)').pluck().all(table)
      const emptied = columnsOf('diary_entries').filter((name) => PRIVATE_COLUMNS.includes(name))
      const seal = copy.prepare(
        `UPDATE diary_entries SET ${emptied.map((name) => `${name} = NULL, `).join('')}encrypted = 1, cipher = ? WHERE id = ?`,
      )
      for (const { id, cipher } of entries) seal.run(cipher, id)
      if (copy.prepare(`SELECT id FROM diary_entries WHERE ${READABLE}`).get())
        throw new Error('The copy has other entries by now.')
      const columns = columnsOf('diary_vault').filter((name) => name in vault)
      copy.prepare('DELETE FROM diary_vault').run()
      copy
        .prepare(`INSERT INTO diary_vault (${columns.join(', ')}) VALUES (${placeholders(columns.length)})`)
        .run(columns.map((name) => vault[name]))
    })()
    // Pages that were divided may keep old text.
    copy.exec('VACUUM')
  } finally {
    copy.close()
    // The user knows a copy by the day on which it was made.
    utimesSync(path, atime, mtime)
  }
}
