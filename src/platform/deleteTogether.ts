import { runQuery } from './bridge.ts'
import { restoreService } from './restoreService.ts'

export type RowsOf = { readonly table: string; readonly column: string; readonly value: string }

/**
 * Deletes rows of several tables in the given order. There is no transaction across the calls of a page, so when one
 * of them fails, what the earlier ones removed is put back before the error goes on.
 */
export async function deleteTogether(rows: readonly RowsOf[]): Promise<void> {
  const captured = await restoreService.captureRows(
    rows.map(({ table, column, value }) => [table, `${column} = ?`, [value]]),
  )
  for (const [index, { table, column, value }] of rows.entries()) {
    try {
      await runQuery(`DELETE FROM ${table} WHERE ${column} = ?`, [value])
    } catch (error) {
      await restoreService.restoreRows(captured.slice(0, index)).catch(() => undefined)
      throw error
    }
  }
}
