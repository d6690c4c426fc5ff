import type { SqlValue } from '@bridge/appBridge.ts'
import { getBridge, runQuery } from '@/platform/index.ts'
import { unlessChanged } from './unlessChanged.ts'

/** Rows that lie beside each other in the file and are read together. */
const blockSize = 250
/** How many blocks cross at once: many take the main process too long, few wait too often. */
const blocksAtOnce = 4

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

  const unpacked = (rows: string): readonly T[] =>
    (JSON.parse(rows) as SqlValue[][]).map(
      (row) => Object.fromEntries(names.map((name, index) => [name, row[index]])) as T,
    )

  /** The rows of blocks that follow each other. */
  async function readBlocks(first: number, last: number): Promise<ReadonlyMap<number, readonly T[]>> {
    const packed = await runQuery<{ block: number; rows: string }>(
      `SELECT rowid / ${blockSize} AS block, json_group_array(json_array(${values})) AS rows FROM ${table}
       WHERE rowid >= ? AND rowid < ? AND ${where} GROUP BY block`,
      [first * blockSize, (last + 1) * blockSize],
    )
    return new Map(packed.map(({ block, rows }) => [block, unpacked(rows)]))
  }

  async function readChanged(): Promise<readonly T[]> {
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
    const next = new Map(marks.map(({ block, mark }) => [block, { mark, rows: [] as readonly T[] }]))
    const stale: BlockMark[] = []
    for (const mark of marks) {
      const known = blocks.get(mark.block)
      if (known?.mark === mark.mark) next.set(mark.block, known)
      else stale.push(mark)
    }
    while (stale[0]) {
      const first = stale[0].block
      const end = stale.findIndex(({ block }, index) => block !== first + index || index === blocksAtOnce)
      const together = stale.splice(0, end < 0 ? stale.length : end)
      const read = await readBlocks(first, together.at(-1)!.block)
      for (const { block, mark } of together) next.set(block, { mark, rows: read.get(block) ?? [] })
    }
    const isSame = blocks.size === next.size && [...next].every(([block, rows]) => blocks.get(block) === rows)
    blocks = next
    if (!isSame) all = [...next.values()].flatMap(({ rows }) => rows)
    return all
  }

  return { read: unlessChanged([table], readChanged) }
}
