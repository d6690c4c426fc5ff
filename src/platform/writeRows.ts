import type { SqlValue, Statement } from '@bridge/appBridge.ts'
import { runQuery } from './bridge.ts'

/** Statements for the table and column names of the calling service; values are always bound. */

type Fields = Readonly<Record<string, SqlValue | undefined>>

export function insertStatement(table: string, row: Readonly<Record<string, SqlValue>>): Statement {
  const columns = Object.keys(row)
  const places = columns.map(() => '?').join(', ')
  return {
    sql: `INSERT INTO ${table} (${columns.join(', ')}) VALUES (${places})`,
    params: Object.values(row),
  }
}

/**
 * For a row whose id is made of what it says, so that two PCs which note the same thing make one row of it. It takes the
 * place of the one that may have come from the other PC.
 */
export function putStatement(
  table: string,
  row: Readonly<Record<string, SqlValue>>,
): Required<Pick<Statement, 'sql' | 'params'>> {
  const { sql, params = [] } = insertStatement(table, row)
  const sets = Object.keys(row).map((column) => `${column} = excluded.${column}`)
  return { sql: `${sql} ON CONFLICT (id) DO UPDATE SET ${sets.join(', ')}`, params }
}

export async function insertRow(table: string, row: Readonly<Record<string, SqlValue>>): Promise<void> {
  const { sql, params } = insertStatement(table, row)
  await runQuery(sql, params)
}

/** Now, or just after the row's last stamp: the older change of a PC whose clock is ahead must not win over this one. */
const nextStamp = "max(?, ifnull(strftime('%Y-%m-%dT%H:%M:%fZ', updated_at, '+0.001 seconds'), ''))"

/**
 * An UPDATE of one row, with `updated_at`. Only names of `columns` reach the SQL text: the fields may come from
 * anywhere. Fields that are undefined are left alone.
 */
export function updateStatement(
  table: string,
  columns: readonly string[],
  id: string,
  fields: Fields,
): Required<Pick<Statement, 'sql' | 'params'>> {
  const given = columns.filter((column) => Object.hasOwn(fields, column) && fields[column] !== undefined)
  const sets = [...given.map((column) => `${column} = ?`), `updated_at = ${nextStamp}`]
  return {
    sql: `UPDATE ${table} SET ${sets.join(', ')} WHERE id = ?`,
    params: [...given.map((column) => fields[column]!), new Date().toISOString(), id],
  }
}

/**
 * For a change of a row that another PC may have deleted: the whole write then fails, and what was typed is not called
 * saved. A title must not be missing, so no row comes of this.
 */
export const refuseGone = (table: string, id: string): Statement => ({
  sql: `INSERT INTO ${table} (id, title) SELECT ?, NULL WHERE NOT EXISTS (SELECT 1 FROM ${table} WHERE id = ?)`,
  params: [id, id],
})

/** Every row whose column holds the value. */
export const deleteStatement = (table: string, column: string, value: SqlValue): Statement => ({
  sql: `DELETE FROM ${table} WHERE ${column} = ?`,
  params: [value],
})

/**
 * For a write that no person asked for. Its new row counts as older than any other, its change as made just after the
 * row that it found, its delete as no later than that row.
 */
export const unasked = (statement: Statement): Statement => ({ ...statement, unasked: true })
