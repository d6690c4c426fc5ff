import type { SqlValue } from '@bridge/appBridge.ts'
import { getBridge, runQuery } from '@/platform/index.ts'
import { unlessChanged } from './unlessChanged.ts'

/** Rows that lie beside each other in the file and are read together. */
const blockSize = 250
/** How many blocks come in one answer: more would hold up the page that passes them on. */
const blocksAtOnce = 8
/** Answers that are waited for together: on a busy machine, the way there and back takes longer than the reading. */
const answersAtOnce = 4

type Block<T> = { readonly mark: string; readonly rows: readonly T[] }
type BlockMark = { readonly block: number; readonly mark: string }

/** Blocks that follow each other, so many that one answer can hold them. */
function runsOf(blocks: readonly BlockMark[]): BlockMark[][] {
  const runs: BlockMark[][] = []
  for (const mark of blocks) {
    const run = runs.at(-1)
    if (run && run.length < blocksAtOnce && run.at(-1)!.block === mark.block - 1) run.push(mark)
    else runs.push([mark])
  }
  return runs
}

export type TableMirror<T> = {
  /** The rows as they are now, in the order in which they were written. The same list when nothing has changed. */
  readonly read: () => Promise<readonly T[]>
}

type MirrorOptions<T> = {
  /** Columns that the table does not hold as such, with the expressions for them. */
  readonly computed?: Readonly<Partial<Record<keyof T & string, string>>>
  /** Columns that may change while `updated_at` stays. */
  readonly unstamped?: readonly (keyof T & string)[]
  readonly where?: string
}

/**
 * A copy of some columns of a long table that is looked through again and again. Only the blocks in which a row was
 * added, changed or removed are read anew, and their rows come as one text: years of history cost the main process and
 * the page a few milliseconds, and never one long pause. A row is known by its id and its time: a goal's copy keeps the
 * times of its rows, and takes the row numbers that have just become free.
 */
export function createTableMirror<T extends Readonly<Record<string, SqlValue>>>(
  table: string,
  columns: readonly (keyof T & string)[],
  { computed, unstamped = [], where = '1' }: MirrorOptions<T> = {},
): TableMirror<T> {
  const names = [...columns, ...Object.keys(computed ?? {})]
  const marked = ['id', 'updated_at', ...unstamped].join(', ')
  const values = [...columns, ...Object.values<string | undefined>(computed ?? {})].join(', ')
  let bridge = getBridge()
  let blocks: ReadonlyMap<number, Block<T>> = new Map()
  let all: readonly T[] = []

  /** Thousands of rows at a start of the application: a loop takes a fifth of the time of `Object.fromEntries`. */
  const unpacked = (rows: string): readonly T[] =>
    (JSON.parse(rows) as SqlValue[][]).map((values) => {
      const row: Record<string, SqlValue> = {}
      for (let column = 0; column < names.length; column++) row[names[column]!] = values[column]!
      return row as T
    })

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
    // Block by block: grouping the whole table would sort it first, which takes longer than all the rest.
    const marks = await runQuery<BlockMark>(
      `SELECT block, (SELECT sha256(group_concat(concat_ws(' ', ${marked}))) FROM ${table}
         WHERE rowid >= block * ${blockSize} AND rowid < (block + 1) * ${blockSize}) AS mark
       FROM (WITH RECURSIVE blocks (block) AS (SELECT min(rowid) / ${blockSize} FROM ${table} UNION ALL
           SELECT (SELECT min(rowid) / ${blockSize} FROM ${table} WHERE rowid >= (block + 1) * ${blockSize})
           FROM blocks WHERE block IS NOT NULL)
         SELECT block FROM blocks WHERE block IS NOT NULL)`,
    )
    const next = new Map(marks.map(({ block, mark }) => [block, { mark, rows: [] as readonly T[] }]))
    const stale: BlockMark[] = []
    for (const mark of marks) {
      const known = blocks.get(mark.block)
      if (known?.mark === mark.mark) next.set(mark.block, known)
      else stale.push(mark)
    }
    const runs = runsOf(stale)
    while (runs.length > 0) {
      const wanted = runs.splice(0, answersAtOnce)
      const read = await Promise.all(wanted.map((run) => readBlocks(run[0]!.block, run.at(-1)!.block)))
      for (const [index, run] of wanted.entries())
        for (const { block, mark } of run) next.set(block, { mark, rows: read[index]!.get(block) ?? [] })
    }
    const isSame = blocks.size === next.size && [...next].every(([block, rows]) => blocks.get(block) === rows)
    blocks = next
    if (!isSame) all = [...next.values()].flatMap(({ rows }) => rows)
    return all
  }

  return { read: unlessChanged([table], readChanged) }
}
