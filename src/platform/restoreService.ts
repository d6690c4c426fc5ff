import type { Row, SqlValue } from '@bridge/appBridge.ts'
import { runQuery } from './bridge.ts'
import { stampAfter } from './stamps.ts'
import { syncApi } from './syncApi.ts'

export type CaptureSpec = readonly [table: string, condition: string, params?: readonly SqlValue[]]
export type CapturedGroup = { readonly table: string; readonly rows: readonly Row[] }
export type CapturedRows = readonly CapturedGroup[]

type Written = { readonly table: string; readonly row: Row; readonly replaced: Row | null }

/** Names go into the statement's text, where no parameter can stand. */
function checkName(name: string): string {
  if (!/^[a-z_][a-z0-9_]*$/.test(name)) throw new Error(`restoreService: bad name "${name}"`)
  return name
}

function insertRow(table: string, row: Row): Promise<unknown> {
  const columns = Object.keys(row)
  const slots = columns.map(() => '?').join(', ')
  return runQuery(
    `INSERT OR REPLACE INTO ${table} (${columns.join(', ')}) VALUES (${slots})`,
    columns.map((column) => row[column] ?? null),
  )
}

/** The row by its id; the rows of link tables have none and are known by the two ids that they join. */
function whereRow(row: Row): { readonly condition: string; readonly params: SqlValue[] } {
  const names = Object.keys(row)
  const ids = names.filter((name) => name.endsWith('_id'))
  const keys = 'id' in row ? ['id'] : ids.length > 0 ? ids : names
  return {
    condition: keys.map((key) => `${key} IS ?`).join(' AND '),
    params: keys.map((key) => row[key] ?? null),
  }
}

async function takeBack(written: readonly Written[]): Promise<void> {
  for (const { table, row, replaced } of written.toReversed()) {
    const { condition, params } = whereRow(row)
    if (replaced) await insertRow(table, replaced)
    else await runQuery(`DELETE FROM ${table} WHERE ${condition}`, params)
  }
}

/**
 * The deletion may have reached the cloud already; a row that came back with its old stamp would lose against it and
 * vanish again with the next pull.
 */
async function stampForSync(): Promise<(row: Row) => Row> {
  if ((await syncApi.status()).state === 'off') return (row) => row
  return (row) =>
    'updated_at' in row ? { ...row, updated_at: stampAfter(String(row.updated_at ?? '')) } : row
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

  /** All or nothing: when a row cannot be written, those before it are taken back and the error is passed on. */
  async restoreRows(captured: CapturedRows): Promise<void> {
    const stamped = await stampForSync()
    const written: Written[] = []
    try {
      for (const { table, rows } of captured) {
        checkName(table)
        for (const original of rows) {
          const names = Object.keys(original)
          names.forEach(checkName)
          if (names.length === 0) continue
          const row = stamped(original)
          const { condition, params } = whereRow(row)
          const [replaced = null] = await runQuery(`SELECT * FROM ${table} WHERE ${condition}`, params)
          await insertRow(table, row)
          written.push({ table, row, replaced })
        }
      }
    } catch (error) {
      await takeBack(written).catch(() => undefined)
      throw error
    }
  },
}
