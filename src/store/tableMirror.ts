import type { SqlValue } from '@bridge/appBridge.ts'
import { getBridge, runQuery } from '@/platform/index.ts'

/** Rows that lie beside each other in the file and are read together. */
const blockSize = 1000

type Block<T> = { readonly mark: string; readonly rows: readonly T[] }
type BlockMark = { readonly block: number; readonly mark: string }

export type TableMirror<T> = {
  /** The rows as they are now, in the order in which they were written. The same list when nothing has changed. */
  readonly read: () => Promise<readonly T[]>
}

type MirrorOptions<T> = {
  /** Columns that the table does not hold as such, with the expressions for them. */
  readonly computed?: Readonly<Partial<Record<keyof T & string, string>>>
  readonly where?: string
}

/**
 * A copy of some columns of a long table that is looked through again and again. Only the blocks in which a row was
 * added, changed or removed are read anew, and their rows come as one text: years of history cost the main process and
 * the page a few milliseconds, and never one long pause. The table must stamp its changes in `updated_at`.
 */
export function createTableMirror<T extends Readonly<Record<string, SqlValue>>>(
  table: string,
  columns: readonly (keyof T & string)[],
  { computed, where = '1' }: MirrorOptions<T> = {},
): TableMirror<T> {
  const names = [...columns, ...Object.keys(computed ?? {})]
  const values = [...columns, ...Object.values<string | undefined>(computed ?? {})].join(', ')
  let bridge = getBridge()
  let blocks: ReadonlyMap<number, Block<T>> = new Map()
  let all: readonly T[] = []

  async function readBlock(block: number): Promise<readonly T[]> {
    const [packed] = await runQuery<{ rows: string }>(
      `SELECT json_group_array(json_array(${values})) AS rows FROM ${table}
       WHERE rowid >= ? AND rowid < ? AND ${where}`,
      [block * blockSize, (block + 1) * blockSize],
    )
    const rows = JSON.parse(packed?.rows ?? '[]') as SqlValue[][]
    return rows.map((row) => Object.fromEntries(names.map((name, index) => [name, row[index]])) as T)
  }

  async function read(): Promise<readonly T[]> {
    if (bridge !== getBridge()) {
      bridge = getBridge()
      blocks = new Map()
      all = []
    }
    const marks = await runQuery<BlockMark>(
      `SELECT rowid / ${blockSize} AS block,
         count(*) || ' ' || sum(unixepoch(updated_at, 'subsec') * 1000) AS mark
       FROM ${table} GROUP BY block ORDER BY block`,
    )
    const before = blocks
    const next = new Map<number, Block<T>>()
    for (const { block, mark } of marks) {
      const known = before.get(block)
      next.set(block, known?.mark === mark ? known : { mark, rows: await readBlock(block) })
    }
    blocks = next
    const isSame = before.size === next.size && [...next].every(([block, rows]) => before.get(block) === rows)
    if (!isSame) all = [...next.values()].flatMap(({ rows }) => rows)
    return all
  }

  return { read }
}
