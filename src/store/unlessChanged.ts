import { getBridge, runQuery } from '@/platform/index.ts'
import { createTurns } from './turns.ts'

type LastWrites = Readonly<Partial<Record<string, number>>>

let asked: Promise<LastWrites> | undefined

/** One question for all that ask at the same moment. */
function readLastWrites(): Promise<LastWrites> {
  if (!asked) {
    asked = runQuery<{ writes: string }>('SELECT last_writes() AS writes').then(
      ([row]) => JSON.parse(row?.writes ?? '{}') as LastWrites,
    )
    queueMicrotask(() => (asked = undefined))
  }
  return asked
}

/**
 * Answers what `read` has answered before, as long as nobody has written to its tables. Of several that ask at once the
 * first one reads.
 */
export function unlessChanged<T>(tables: readonly string[], read: () => Promise<T>): () => Promise<T> {
  const inTurn = createTurns()
  let known: { readonly mark: string; readonly value: T } | undefined
  let bridge = getBridge()

  async function readNow(): Promise<T> {
    if (bridge !== getBridge()) known = undefined
    bridge = getBridge()
    const writes = await readLastWrites()
    const mark = tables.map((table) => writes[table] ?? writes['']).join()
    if (known?.mark !== mark || !bridge) known = { mark, value: await read() }
    return known.value
  }
  return () => inTurn(readNow)
}
