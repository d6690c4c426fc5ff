import type { DatabaseManager } from '../../database/DatabaseManager.ts'
import { DIARY, VAULT, type CloudRow, type DiaryCodec } from '../syncedTables.ts'
import type { PullAnswer, SyncCloud } from '../transport.ts'
import { hasLockedEntries, isSameKey } from './vaults.ts'

export const rowsOf = (answer: PullAnswer, table: string): readonly CloudRow[] =>
  (Array.isArray(answer[table]) ? answer[table] : []) as readonly CloudRow[]

/** Every row that the cloud has of a table, tombstones too, whatever this PC has pulled before. */
export async function* everyCloudRow(cloud: SyncCloud, table: string): AsyncGenerator<CloudRow> {
  for (let since: string | null = null; ;) {
    const rows = rowsOf(await cloud.pull({ [table]: since }, 1000), table)
    yield* rows
    const last = rows.at(-1)?.['synced_at']
    if (typeof last !== 'string' || last === since) return
    since = last
  }
}

/** The rows of this PC's diary that the cloud could not give back: missing there, older, or sealed with another key. */
export async function missingInCloud(
  store: DatabaseManager,
  cloud: SyncCloud,
  codec: DiaryCodec,
): Promise<readonly { readonly table: string; readonly id: unknown }[]> {
  const stamps = new Map<unknown, string>()
  for await (const row of everyCloudRow(cloud, DIARY))
    if (row['deleted_at'] || codec.open(DIARY, row)) stamps.set(row['id'], String(row['updated_at']))
  let cloudVault: CloudRow | null = null
  for await (const row of everyCloudRow(cloud, VAULT)) cloudVault ??= codec.open(VAULT, row)

  const entries = store
    ._all<{ id: string; updated_at: string }>(`SELECT id, updated_at FROM ${DIARY}`)
    .filter(({ id, updated_at }) => updated_at > (stamps.get(id) ?? ''))
  const vaults = (hasLockedEntries(store) ? store.changes.allRows(VAULT) : []).filter(
    (vault) => !cloudVault || !isSameKey(vault, cloudVault),
  )
  return [
    ...vaults.map(({ id }) => ({ table: VAULT, id })),
    ...entries.map(({ id }) => ({ table: DIARY, id })),
  ]
}
