import type { SqlValue } from '@bridge/appBridge.ts'
import { runQuery } from './bridge.ts'

type Fields = Readonly<Record<string, SqlValue | undefined>>

/** Writes a new row. The keys are the calling service's own column names. */
export async function insertRow(table: string, row: Readonly<Record<string, SqlValue>>): Promise<void> {
  const columns = Object.keys(row)
  const places = columns.map(() => '?').join(', ')
  await runQuery(`INSERT INTO ${table} (${columns.join(', ')}) VALUES (${places})`, Object.values(row))
}

/**
 * An UPDATE of one row, with `updated_at`. Only names of `columns` reach the SQL text: the fields may come from
 * anywhere. Fields that are undefined are left alone.
 */
export function updateStatement(
  table: string,
  columns: readonly string[],
  id: string,
  fields: Fields,
): { readonly sql: string; readonly params: readonly SqlValue[] } {
  const given = columns.filter((column) => Object.hasOwn(fields, column) && fields[column] !== undefined)
  const sets = [...given, 'updated_at'].map((column) => `${column} = ?`)
  return {
    sql: `UPDATE ${table} SET ${sets.join(', ')} WHERE id = ?`,
    params: [...given.map((column) => fields[column]!), new Date().toISOString(), id],
  }
}
