import type { Row, SqlValue, Statement } from '@bridge/appBridge.ts'
import { runQuery, runTogether } from '@/platform/bridge.ts'
import { justAfter, stampAfter } from '@bridge/stamps.ts'
import { syncApi } from '@/platform/syncApi.ts'
import { insertStatement } from '@/platform/writeRows.ts'

export type CaptureSpec = readonly [table: string, condition: string, params?: readonly SqlValue[]]
export type CapturedGroup = { readonly table: string; readonly rows: readonly Row[] }
export type CapturedRows = readonly CapturedGroup[]

/** Names go into the statement's text, where no parameter can stand. */
function checkName(name: string): string {
  if (!/^[a-z_][a-z0-9_]*$/.test(name)) throw new Error(`restoreService: bad name "${name}"`)
  return name
}

/**
 * The deletion may have reached the cloud already; a row that came back with its old stamp would lose against it and
 * vanish again with the next pull. Where the row came from a clock that is ahead, the deletion stands just after it.
 */
async function stampForSync(): Promise<(row: Row) => Row> {
  const isSynced = (await syncApi.status()).state !== 'off'
  return (row) =>
    'updated_at' in row && (isSynced || row.shared_id)
      ? { ...row, updated_at: stampAfter(justAfter(String(row.updated_at ?? ''))) }
      : row
}

/** Reads rows before a delete and writes them back on Undo. */
export const restoreService = {
  async captureRows(specs: readonly CaptureSpec[]): Promise<CapturedGroup[]> {
    const captured: CapturedGroup[] = []
    for (const [table, condition, params = []] of specs) {
      const rows: unknown = await runQuery(`SELECT * FROM ${checkName(table)} WHERE ${condition}`, params)
      captured.push({ table, rows: Array.isArray(rows) ? (rows as Row[]) : [] })
    }
    return captured
  },

  /** All or nothing, `alongside` included. A row that has come back by other means is replaced. */
  async restoreRows(captured: CapturedRows, alongside: readonly Statement[] = []): Promise<void> {
    for (const { table, rows } of captured) [table, ...rows.flatMap(Object.keys)].forEach(checkName)
    const stamped = await stampForSync()
    const inserts = captured.flatMap(({ table, rows }) =>
      rows
        .filter((row) => Object.keys(row).length > 0)
        .map((row) => {
          const { sql, params } = insertStatement(table, stamped(row))
          return { sql: sql.replace('INSERT', 'INSERT OR REPLACE'), params }
        }),
    )
    await runTogether([...inserts, ...alongside])
  },
}
