import type { Row, SqlValue, Statement } from '@bridge/appBridge.ts'
import { newId, runQuery, runTogether } from '@/platform/index.ts'
import { deleteStatement, insertStatement, unasked, updateStatement } from '@/platform/writeRows.ts'
import { readChanged } from '@/store/readChanged.ts'
import {
  isProtected,
  openColumnsOf,
  payloadOf,
  toEntryView,
  type DiaryEntryDraft,
  type DiaryEntryView,
} from './diaryEntry.ts'
import {
  currentVaultFingerprint,
  decryptJsonWith,
  encryptEntryPayload,
  encryptJsonWith,
  getVaultKey,
  openSyncedVault,
  setVaultKey,
} from './vaultCrypto.ts'
import {
  refuseWhen,
  unkeptCodeStatement,
  vaultStatements,
  writeUnderVault,
  type NewVault,
} from './vaultRowService.ts'

export const DIARY_LOCKED_ENTRY = 'DIARY_LOCKED_ENTRY'

class LockedEntryError extends Error {
  readonly code = DIARY_LOCKED_ENTRY
  constructor() {
    super("This entry is locked with a PIN this PC doesn't have, so it can't be changed.")
  }
}

const entryColumns = [
  'entry_date',
  'entry_type',
  'mood_score',
  'word_count',
  'encrypted',
  'cipher',
  'title',
  'content',
  'prompt',
  'emotions',
  'tags',
  'stickers',
  'mood',
]

async function viewOf(row: Row): Promise<DiaryEntryView> {
  if (!isProtected(row)) return toEntryView(row, row)
  const key = getVaultKey()
  if (!key) return toEntryView(row, null, 'locked')
  try {
    return toEntryView(row, await decryptJsonWith(key, String(row.cipher)))
  } catch {
    return toEntryView(row, null, 'broken')
  }
}

const rowOf = async (id: string): Promise<Row | undefined> =>
  (await runQuery('SELECT * FROM diary_entries WHERE id = ?', [id]))[0]

async function assertReadable(row: Row | undefined): Promise<void> {
  if (row && (await viewOf(row)).locked) throw new LockedEntryError()
}

/** The columns of an entry as they go to the disk. Of a protected one, no private word is among them. */
async function columnsOf(entry: DiaryEntryDraft, vault: boolean): Promise<Record<string, SqlValue>> {
  const payload = payloadOf(entry)
  if (!vault) return { ...openColumnsOf(entry), ...payload, encrypted: 0, cipher: null }
  const nothing = Object.fromEntries([...Object.keys(payload), 'mood'].map((column) => [column, null]))
  return {
    ...openColumnsOf(entry),
    ...nothing,
    encrypted: 1,
    cipher: await encryptEntryPayload(payload),
  }
}

/** It may have been replaced since it was read: by a newer text, or by one that this PC cannot open. */
const refuseIfReplaced = ({ id, cipher, updated_at }: Row): Statement =>
  refuseWhen(
    'EXISTS (SELECT 1 FROM diary_entries WHERE id = ? AND (cipher IS NOT ? OR updated_at IS NOT ?))',
    [id, cipher, updated_at] as SqlValue[],
  )

/**
 * The same words under another lock, or under none. Nobody has changed them: what another PC has written meanwhile, perhaps
 * without a network, is newer.
 */
const relock = (row: Row, columns: Record<string, SqlValue>): readonly Statement[] => [
  refuseIfReplaced(row),
  unasked(updateStatement('diary_entries', entryColumns, String(row.id), columns)),
]

/**
 * Rewrites the file: pages that were divided may keep copies of what stood in the clear. Deleted text is wiped anyway,
 * so a disk without room for this is no failure of the protection.
 */
const forgetOldPages = () => runQuery('VACUUM').catch(() => undefined)

const atOnce = 100

const after = (a: string, b: string): number => (a === b ? 0 : a < b ? 1 : -1)
export const newestFirst = (a: DiaryEntryView, b: DiaryEntryView): number =>
  after(a.entry_date, b.entry_date) || after(a.created_at, b.created_at)

type Stamp = Pick<DiaryEntryView, 'id' | 'updated_at'>

export const entryOperations = {
  getStamps: () =>
    runQuery<Stamp>('SELECT id, updated_at FROM diary_entries ORDER BY entry_date DESC, created_at DESC'),

  /**
   * Newest day first. Entries that cannot be read are there too, without their texts. `known` holds what has been read
   * with the key at hand. Of a long diary, `onNewest` gets the last pages before the others are opened.
   */
  async getAll(
    known: readonly DiaryEntryView[] = [],
    onNewest?: (newest: readonly DiaryEntryView[]) => void,
    stamps?: readonly Stamp[],
  ): Promise<DiaryEntryView[]> {
    const entries = await readChanged(stamps ?? (await entryOperations.getStamps()), known, async (ids) => {
      const views: DiaryEntryView[] = []
      // In steps, so that the page answers meanwhile.
      for (let from = 0; from < ids.length; from += atOnce) {
        const rows = await runQuery(
          'SELECT * FROM diary_entries WHERE id IN (SELECT value FROM json_each(?))',
          [JSON.stringify(ids.slice(from, from + atOnce))],
        )
        views.push(...(await Promise.all(rows.map(viewOf))))
        if (from === 0 && ids.length > atOnce) onNewest?.(views.toSorted(newestFirst))
      }
      return views
    })
    return entries.sort(newestFirst)
  },

  async getEntry(id: string): Promise<DiaryEntryView | null> {
    const row = await rowOf(id)
    return row ? viewOf(row) : null
  },

  async assertOpenable(id: string): Promise<void> {
    if (id) await assertReadable(await rowOf(id))
  },

  /**
   * `vault` says that the diary is protected: the entry is then never written in the clear. Of an entry that is on disk
   * only `changed` is replaced, when it is given: another PC may have written the rest a moment ago.
   */
  async save(
    entry: DiaryEntryDraft,
    { vault, changed }: { readonly vault: boolean; readonly changed?: DiaryEntryDraft },
  ): Promise<string> {
    const fingerprint = vault ? currentVaultFingerprint() : null
    const row = entry.id ? await rowOf(entry.id) : undefined
    const onDisk = row && (await viewOf(row))
    if (onDisk?.locked) throw new LockedEntryError()
    const id = entry.id || newId()
    const columns = await columnsOf(onDisk && changed ? { ...onDisk, ...changed } : entry, vault)
    const now = new Date().toISOString()
    await writeUnderVault(
      fingerprint,
      row
        ? [refuseIfReplaced(row), updateStatement('diary_entries', entryColumns, id, columns)]
        : [insertStatement('diary_entries', { id, ...columns, created_at: now, updated_at: now })],
    )
    return id
  },

  /** `isUnasked`: it goes only because it is empty here, and stays if it was written in on another PC. */
  async delete(id: string, isUnasked = false): Promise<void> {
    const row = await rowOf(id)
    if (!row) return
    await assertReadable(row)
    const removal = deleteStatement('diary_entries', 'id', id)
    await runTogether([refuseIfReplaced(row), isUnasked ? unasked(removal) : removal])
  },

  /**
   * Encrypts what is still in the clear; with a new vault, stores that vault in the same step. Either all of it is on
   * disk afterwards or nothing has changed. Answers how many entries it encrypted.
   */
  async encryptAll(newVault?: NewVault): Promise<number> {
    const held = currentVaultFingerprint()
    const rows = await runQuery('SELECT * FROM diary_entries WHERE encrypted = 0 OR encrypted IS NULL')
    if (rows.length === 0 && !newVault) return 0
    const updates = await Promise.all(
      rows.map(async (row) => relock(row, await columnsOf(toEntryView(row, row), true))),
    )
    await writeUnderVault(newVault ? null : held, [
      ...updates.flat(),
      // Written by somebody else in the meantime.
      refuseWhen('EXISTS (SELECT 1 FROM diary_entries WHERE encrypted = 0 OR encrypted IS NULL)'),
      ...(newVault ? [...vaultStatements(newVault), unkeptCodeStatement(newVault)] : []),
    ])
    if (rows.length > 0) await forgetOldPages()
    return rows.length
  },

  /** Writes every entry in the clear and removes the vault, all or nothing. */
  async decryptAll(): Promise<void> {
    const rows = await runQuery('SELECT * FROM diary_entries WHERE encrypted = 1')
    const views = await Promise.all(rows.map(viewOf))
    if (views.some((view) => view.locked)) throw new Error('Unlock first')
    const updates = await Promise.all(
      views.map(async (view, index) => relock(rows[index]!, await columnsOf(view, false))),
    )
    await writeUnderVault(currentVaultFingerprint(), [
      ...updates.flat(),
      refuseWhen('EXISTS (SELECT 1 FROM diary_entries WHERE encrypted = 1)'),
      { sql: 'DELETE FROM diary_vault' },
    ])
  },

  /**
   * Takes over the vault of the user's other PCs: what can be read here is encrypted again under its key. Entries that
   * cannot be read are most likely under that key already.
   */
  async adoptSyncedVault(record: NewVault, pin: string): Promise<boolean> {
    const adopted = await openSyncedVault(record, pin)
    const held = getVaultKey()
    if (!adopted || !held) return false
    const rows = await runQuery('SELECT * FROM diary_entries WHERE encrypted = 1 AND cipher IS NOT NULL')
    const updates = await Promise.all(
      rows.map(async (row) => {
        const payload = await decryptJsonWith(held, String(row.cipher)).catch(() => undefined)
        return payload === undefined ? [] : relock(row, { cipher: await encryptJsonWith(adopted, payload) })
      }),
    )
    await writeUnderVault(currentVaultFingerprint(), [
      ...updates.flat(),
      // Protected with the old key in the meantime.
      refuseWhen('(SELECT COUNT(*) FROM diary_entries WHERE encrypted = 1 AND cipher IS NOT NULL) <> ?', [
        rows.length,
      ]),
      ...vaultStatements(record),
    ])
    setVaultKey(adopted, record)
    return true
  },
}
