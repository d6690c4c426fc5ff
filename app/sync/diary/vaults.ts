import type { Row } from '@bridge/appBridge.ts'
import type { DatabaseManager } from '../../database/DatabaseManager.ts'
import { REPLACED_VAULTS } from '../../database/trackingTriggers.ts'
import { DIARY, VAULT, type CloudRow } from '../syncedTables.ts'
import { keepState, parsedState } from '../syncState.ts'
import { open, seal } from './diaryCrypto.ts'

export const VAULT_COLS = ['salt_pin', 'wrapped_pin', 'salt_rec', 'wrapped_rec', 'auto_lock_min'] as const
export type VaultValues = Readonly<Record<(typeof VAULT_COLS)[number], string | number | null>>

/** This PC's vault, offered to PCs whose diary has another PIN. */
type DiaryVaultOffer = {
  readonly device_id: string
  readonly offered_at: string
  readonly vault: VaultValues
}

export const OFFER_PREFIX = 'diary_vault_offer:'

export const valuesOf = (vault: CloudRow): VaultValues =>
  Object.fromEntries(VAULT_COLS.map((column) => [column, vault[column] ?? null])) as VaultValues

/** A PIN change rewrites only the PIN's pair: the recovery pair tells which data key a vault holds. */
const fingerprint = (vault: CloudRow): string => JSON.stringify([vault['salt_rec'], vault['wrapped_rec']])
export const isSameKey = (one: CloudRow, other: CloudRow): boolean => fingerprint(one) === fingerprint(other)

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')

/** What a vault in the cloud means for this PC, whose locked entries open with their own vault alone. */
export type Verdict =
  /** The normal rules hold. */
  | 'apply'
  /** This PC's vault was taken over from another PC and replaces the older one in the cloud. */
  | 'mine'
  /**
   * The cloud still holds a vault that the user has replaced on this PC. This PC's goes up, but after the pull: only then
   * is it known that no entry of another PC needs the old one.
   */
  | 'replaced'
  /** Nothing here is locked: the vault of the user's other PCs is taken whatever the clocks say. */
  | 'force'
  /** Two diaries with two PINs: the user has to enter the other one. */
  | 'conflict'

export const hasLockedEntries = (store: DatabaseManager): boolean =>
  store._get(`SELECT 1 FROM diary_entries WHERE encrypted <> 0 AND cipher <> '' LIMIT 1`) !== null

export function createVaults(store: DatabaseManager, heldKey: () => Uint8Array | null) {
  const localVault = (): Row | null => store._get(`SELECT * FROM ${VAULT} LIMIT 1`)
  const ownOfferKey = (): string => OFFER_PREFIX + store.getSyncState('device_id')

  const replaced = (): readonly string[] =>
    (parsedState<readonly unknown[]>(store, REPLACED_VAULTS) ?? []).map((pair) => JSON.stringify(pair))

  function openOffer(value: unknown): DiaryVaultOffer | null {
    const key = heldKey()
    if (!key) return null
    try {
      const offer = JSON.parse(open(key, value)) as DiaryVaultOffer
      const { salt_rec, wrapped_rec, salt_pin, wrapped_pin } = offer.vault
      return salt_rec && wrapped_rec && salt_pin && wrapped_pin ? offer : null
    } catch {
      return null
    }
  }

  const vaults = {
    judgeVault(row: CloudRow): Verdict {
      const local = store.changes.getRow(VAULT, { id: row['id'] as string })
      if (!local || isSameKey(local, row)) return 'apply'
      const isOlder = textOf(row['updated_at']) <= textOf(local['updated_at'])
      if (isOlder && store.getSyncState('vault_local_wins') === fingerprint(local)) return 'mine'
      if (isOlder && replaced().includes(fingerprint(row))) return 'replaced'
      return hasLockedEntries(store) ? 'conflict' : 'force'
    },

    conflict: (): CloudRow | null => parsedState<CloudRow>(store, 'vault_conflict'),
    remember: (vault: CloudRow): void => keepState(store, 'vault_conflict', vault),
    forgetConflict: (): void => keepState(store, 'vault_conflict', null),

    /** The cloud has this PC's key now, so nothing has to be defended any more. */
    settle(cloudVault: CloudRow): void {
      const local = localVault()
      if (!local || !isSameKey(local, cloudVault)) return
      keepState(store, 'vault_local_wins', null)
      keepState(store, REPLACED_VAULTS, null)
    },
    /** An entry that another PC has locked since needs the vault that was replaced here: the user has to decide. */
    noteEntry(entry: CloudRow): void {
      if (!entry['encrypted'] || !entry['cipher'] || replaced().length === 0) return
      const local = store.changes.getRow(DIARY, { id: entry['id'] as string })
      const isNew = local?.['cipher'] !== entry['cipher']
      if (isNew && textOf(entry['updated_at']) >= textOf(local?.['updated_at']))
        keepState(store, REPLACED_VAULTS, null)
    },
    adopted(): void {
      const local = localVault()
      if (local) keepState(store, 'vault_local_wins', fingerprint(local))
    },
    forgetAdoption: (): void => keepState(store, 'vault_local_wins', null),

    publishOffer(): void {
      const key = heldKey()
      const device = store.getSyncState('device_id')
      const local = localVault()
      if (!key || !device || !local) return
      const vault = valuesOf(local)
      const present = openOffer(store.changes.getRow('app_meta', { key: ownOfferKey() })?.['value'])
      if (present && VAULT_COLS.every((column) => present.vault[column] === vault[column])) return
      const offer: DiaryVaultOffer = { device_id: device, offered_at: store._isoNow(), vault }
      store._run(
        `INSERT INTO app_meta (key, value) VALUES (?, ?)
         ON CONFLICT (key) DO UPDATE SET value = excluded.value`,
        [ownOfferKey(), seal(key, JSON.stringify(offer))],
      )
    },
    dropOffer: (): void => void store._run('DELETE FROM app_meta WHERE key = ?', [ownOfferKey()]),

    /** The newest vault that another PC offers and that would be new here. */
    bestOffer(): VaultValues | null {
      const local = localVault()
      if (!heldKey() || !local) return null
      const offers = store
        ._all<{ value: string }>(
          'SELECT value FROM app_meta WHERE substr(key, 1, ?) = ? AND key <> ? ORDER BY key',
          [OFFER_PREFIX.length, OFFER_PREFIX, ownOfferKey()],
        )
        .map(({ value }) => openOffer(value))
        .filter((offer) => offer !== null && !isSameKey(offer.vault, local))
      const newest = offers.reduce(
        (best, offer) => (best && textOf(offer?.offered_at) <= textOf(best.offered_at) ? best : offer),
        null,
      )
      return newest && valuesOf(newest.vault)
    },
  }
  return vaults
}
