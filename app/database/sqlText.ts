/** What the store does with one statement that came in as text. */
export type StatementKind = 'read' | 'write' | 'ignored' | 'refused'

// Everything SQLite skips before the first word of a statement: a comment or a semicolon must not hide that word.
const LEADING_NOISE = /^(?:[\s;]|--[^\n]*(?:\n|$)|\/\*[\s\S]*?(?:\*\/|$))*/

const firstWord = (sql: string): string =>
  /^[a-z]+/i.exec(sql.replace(LEADING_NOISE, ''))?.[0].toLowerCase() ?? ''

/**
 * Callers get rows only from a text that begins with `select`; every other statement answers success.
 *
 * - `refused`: statements that reach files other than the database.
 * - `ignored`: statements that would change how the connection works for everybody. There are no transactions across
 *   calls, so a `begin` opens nothing and a `commit` finds everything committed. A `pragma` takes effect even when it
 *   is only explained.
 */
export function statementKind(sql: string): StatementKind {
  if (sql.trim().toLowerCase().startsWith('select')) return 'read'
  const word = firstWord(sql)
  if (word === 'attach' || word === 'detach') return 'refused'
  if (word === 'vacuum' && /\binto\b/i.test(sql)) return 'refused'
  if (['pragma', 'explain', 'begin', 'commit', 'end', 'savepoint', 'release'].includes(word)) return 'ignored'
  return 'write'
}

/** Statements that only touch rows, after which prepared statements still fit the schema. */
export const touchesOnlyRows = (sql: string): boolean =>
  ['select', 'insert', 'update', 'delete', 'replace', 'with'].includes(firstWord(sql))

const IDENTIFIER = /^[A-Za-z_][A-Za-z0-9_]*$/

export const isIdentifier = (name: string): boolean => IDENTIFIER.test(name)

export const placeholders = (count: number): string => Array.from({ length: count }, () => '?').join(', ')

const WRITTEN_TABLE =
  /\b(?:insert\s+(?:or\s+\w+\s+)?into|replace\s+into|update(?:\s+or\s+\w+)?|delete\s+from)\s+["'`[]?(\w+)/gi

/** The tables that a statement writes itself; those that triggers write beside them are not named. */
export const tablesWritten = (sql: string): readonly string[] => [
  // An upsert ends with "DO UPDATE SET", which names no table.
  ...new Set(
    Array.from(sql.matchAll(WRITTEN_TABLE), ([, name = '']) => name.toLowerCase()).filter(
      (name) => name !== 'set',
    ),
  ),
]
