import type { Statement } from '@bridge/appBridge.ts'
import { runQuery, runTogether } from '@/platform/index.ts'
import { currentVaultFingerprint, vaultFingerprint, type VaultRecord } from './vaultCrypto.ts'

export type DiaryVault = VaultRecord & { readonly id: string; readonly auto_lock_min: number | null }

export type NewVault = VaultRecord & { readonly auto_lock_min?: number | null | undefined }

/** The vault on disk is not the one whose key is held: another PC has replaced, brought or removed it. */
export class VaultChangedError extends Error {
  readonly code = 'DIARY_VAULT_CHANGED'
  constructor() {
    super('Your diary PIN changed on another device. Enter that PIN.')
  }
}

export async function readVault(): Promise<DiaryVault | null> {
  const [row] = await runQuery<DiaryVault>('SELECT * FROM diary_vault LIMIT 1')
  return row ?? null
}

/**
 * A statement that fails when the condition holds, and with it everything written together with it: the salts of a
 * vault may not be null.
 */
export const refuseWhen = (condition: string, params: Statement['params'] = []): Statement => ({
  sql: `INSERT INTO diary_vault (id) SELECT 'refused' WHERE ${condition}`,
  params,
})

/** Lets a group of writes through only while the stored vault is the one whose key is held, or there is none. */
function onlyUnder(fingerprint: string | null): Statement {
  if (fingerprint === null) return refuseWhen('EXISTS (SELECT 1 FROM diary_vault)')
  return refuseWhen("NOT EXISTS (SELECT 1 FROM diary_vault WHERE salt_rec || '|' || wrapped_rec = ?)", [
    fingerprint,
  ])
}

/**
 * Writes all or nothing. Private text must neither be written in the clear beside a vault that has just arrived, nor
 * under a key whose vault is gone: nobody could ever read it again.
 */
export async function writeUnderVault(
  fingerprint: string | null,
  statements: readonly Statement[],
): Promise<void> {
  try {
    await runTogether([onlyUnder(fingerprint), ...statements])
  } catch (error) {
    if (vaultFingerprint(await readVault()) !== fingerprint) throw new VaultChangedError()
    throw error
  }
}

/** The one row, whatever ids other rows may have had. */
export const vaultStatements = (vault: NewVault): readonly Statement[] => [
  {
    sql: `INSERT INTO diary_vault
            (id, salt_pin, wrapped_pin, salt_rec, wrapped_rec, auto_lock_min, created_at)
          VALUES ('vault', ?, ?, ?, ?, ?, ?)
          ON CONFLICT (id) DO UPDATE SET salt_pin = excluded.salt_pin, wrapped_pin = excluded.wrapped_pin,
            salt_rec = excluded.salt_rec, wrapped_rec = excluded.wrapped_rec,
            auto_lock_min = excluded.auto_lock_min, created_at = excluded.created_at`,
    params: [
      vault.salt_pin,
      vault.wrapped_pin,
      vault.salt_rec,
      vault.wrapped_rec,
      vault.auto_lock_min ?? 5,
      new Date().toISOString(),
    ],
  },
  { sql: "DELETE FROM diary_vault WHERE id <> 'vault'" },
]

/**
 * Names the vault whose recovery code nobody has confirmed yet; written with the vault, so that a cut between the two
 * cannot happen.
 */
export const unkeptCodeKey = 'local_diary_unkept_code'

export const unkeptCodeStatement = ({ salt_rec }: NewVault): Statement => ({
  sql: 'INSERT OR REPLACE INTO app_meta (key, value) VALUES (?, ?)',
  params: [unkeptCodeKey, JSON.stringify(salt_rec)],
})

const changeable = ['salt_pin', 'wrapped_pin', 'auto_lock_min'] as const

/** A new PIN wraps the held key, so it may only reach the vault of that key. */
export async function updateVault(
  patch: Partial<Pick<DiaryVault, (typeof changeable)[number]>>,
): Promise<void> {
  const columns = changeable.filter((column) => patch[column] !== undefined)
  if (columns.length === 0) return
  const change = {
    sql: `UPDATE diary_vault SET ${columns.map((column) => `${column} = ?`).join(', ')}`,
    params: columns.map((column) => patch[column]!),
  }
  if (patch.wrapped_pin === undefined) await runTogether([change])
  else await writeUnderVault(currentVaultFingerprint(), [change])
}
