import type { Row } from '@bridge/appBridge.ts'
import { SyncError } from '../SyncError.ts'
import { DIARY, VAULT, type CloudRow } from '../syncedTables.ts'
import { isSealed, open, seal } from './diaryCrypto.ts'

/** The column that carries the sealed text of a whole row. */
const ENVELOPES: Readonly<Record<string, string>> = { [DIARY]: 'cipher', [VAULT]: 'wrapped_pin' }

/** What the cloud wants filled although it may know nothing of it. */
const FILLED: Readonly<Record<string, Row>> = {
  [DIARY]: { encrypted: 1 },
  [VAULT]: { salt_pin: '', salt_rec: '', wrapped_rec: '' },
}

/** Columns that the cloud itself needs or adds. */
const IN_CLEAR: readonly string[] = ['id', 'updated_at', 'user_id', 'synced_at', 'deleted_at']

const emptied = (row: CloudRow): CloudRow =>
  Object.fromEntries(
    Object.entries(row).map(([column, value]) => [column, IN_CLEAR.includes(column) ? value : null]),
  )

export function sealRow(key: Uint8Array | null, table: string, row: Row): Row {
  const envelope = ENVELOPES[table]
  if (!envelope) return row
  if (!key) throw new SyncError('other', 'Diary passphrase is not set on this device.')
  const { id: _id, updated_at: _stamp, ...secret } = row
  return { ...(emptied(row) as Row), ...FILLED[table], [envelope]: seal(key, JSON.stringify(secret)) }
}

/** Null for what this key has not sealed. */
export function openRow(key: Uint8Array | null, table: string, row: CloudRow): CloudRow | null {
  const envelope = ENVELOPES[table]
  if (!envelope) return row
  if (!key || !isSealed(row[envelope])) return null
  try {
    const secret = JSON.parse(open(key, row[envelope])) as object
    return { ...emptied(row), ...secret, id: row['id'], updated_at: row['updated_at'] }
  } catch {
    return null
  }
}
