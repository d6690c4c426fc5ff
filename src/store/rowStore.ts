import { createStore, type StoreApi } from 'zustand/vanilla'
import type { Row } from '@bridge/appBridge.ts'
import { onDataChanged } from '@/platform/index.ts'
import { keepSame } from './keepSame.ts'

/** Lists of rows by name. */
export type Lists = { readonly [name: string]: readonly object[] }

export type Loaded<Rows> = {
  /** What is on disk, with the changes that are still on their way laid over it. */
  readonly rows: Rows
  /** Until the first read has ended, well or badly. */
  readonly loading: boolean
  /** Of the last read, when it failed; the rows then stay as they were. */
  readonly error: unknown
}

/** How a change looks before it is on disk. It may run again over rows that already have it. */
export type Draft<Rows> = (rows: Rows) => Rows

export type RowStore<Rows extends Lists> = {
  readonly state: Pick<StoreApi<Loaded<Rows>>, 'getState' | 'getInitialState' | 'subscribe'>
  /** What is shown now. */
  readonly rows: () => Rows
  /** Reads the rows anew. Never rejects. */
  readonly reload: () => Promise<void>
  /**
   * Shows the draft at once and writes behind. Changes reach the disk in the order in which they were made. When the
   * write fails the draft is taken back, `onFailed` is told, and the answer rejects. `write` gets the rows as they are
   * on disk when its turn has come; it must not wait for another change of the same store.
   */
  readonly change: <T>(draft: Draft<Rows>, write: (saved: Rows) => Promise<T>) => Promise<T>
  /** Reads the rows now and after every change of their tables, until the answer is called. */
  readonly open: () => () => void
}

type RowStoreOptions<Rows extends Lists> = {
  /** Whose changes, from whatever window or PC, make the store read again. */
  readonly tables: readonly string[]
  /** A long list may show its first rows meanwhile; until the rest is there the store says that it is loading. */
  readonly read: (showFirst: (rows: Rows) => void) => Promise<Rows>
  readonly empty: Rows
  readonly onFailed?: (error: unknown) => void
}

/** A reload that brings nothing new answers the same objects, so that nothing is drawn again. */
function keepSameLists<Rows extends Lists>(before: Rows, read: Rows): Rows {
  const kept = Object.fromEntries(
    Object.entries(read).map(([name, rows]) => [
      name,
      keepSame((before[name] ?? []) as readonly Row[], rows as readonly Row[]),
    ]),
  ) as Rows
  return Object.keys(kept).every((name) => kept[name] === before[name]) ? before : kept
}

/** The rows of one feature as the pages show them, with optimistic updates: a change is seen before it is on disk. */
export function createRowStore<Rows extends Lists>({
  tables,
  read,
  empty,
  onFailed,
}: RowStoreOptions<Rows>): RowStore<Rows> {
  const state = createStore<Loaded<Rows>>(() => ({ rows: empty, loading: true, error: null }))
  let saved = empty
  let drafts: readonly Draft<Rows>[] = []
  /** Counts finished writes: rows that were read before one of them are out of date. */
  let writes = 0
  let lastWrite: Promise<unknown> = Promise.resolve()
  let reading: Promise<void> | null = null
  let again = false
  let users = 0
  let stopListening = () => {}

  function show(change: Partial<Loaded<Rows>> = {}): void {
    const before = state.getState()
    const rows = keepSameLists(
      before.rows,
      drafts.reduce((shown, draft) => draft(shown), saved),
    )
    const next = { ...before, ...change, rows }
    if (next.rows !== before.rows || next.loading !== before.loading || next.error !== before.error)
      state.setState(next, true)
  }

  async function readUntilCurrent(): Promise<void> {
    do {
      again = false
      const seen = writes
      const showFirst = (rows: Rows) => {
        if (seen !== writes) return
        saved = keepSameLists(saved, rows)
        show()
      }
      try {
        const rows = await read(showFirst)
        if (seen !== writes) again = true
        else {
          saved = keepSameLists(saved, rows)
          show({ loading: false, error: null })
        }
      } catch (error) {
        show({ loading: false, error })
      }
    } while (again)
  }

  /** Who asks while a read runs waits for one more: the running one may have missed what they ask for. */
  function reload(): Promise<void> {
    if (reading) again = true
    // It begins a moment later, so that all who ask in one turn are served by one read.
    reading ??= Promise.resolve()
      .then(readUntilCurrent)
      .finally(() => {
        reading = null
      })
    return reading
  }

  function change<T>(draft: Draft<Rows>, write: (saved: Rows) => Promise<T>): Promise<T> {
    drafts = [...drafts, draft]
    show()
    const outcome = lastWrite.then(async () => {
      try {
        const answer = await write(saved)
        writes += 1
        saved = draft(saved)
        return answer
      } catch (error) {
        onFailed?.(error)
        throw error
      } finally {
        drafts = drafts.filter((entry) => entry !== draft)
        show()
      }
    })
    // A caller that has nothing to add to what `onFailed` says needs no handler of its own.
    lastWrite = outcome.catch(() => undefined)
    return outcome
  }

  return {
    state,
    rows: () => state.getState().rows,
    reload,
    change,
    open() {
      users += 1
      if (users === 1) {
        stopListening = onDataChanged((changed) => {
          if (changed.some((table) => tables.includes(table))) void reload()
        })
        void reload()
      }
      let open = true
      return () => {
        if (!open) return
        open = false
        users -= 1
        if (users === 0) stopListening()
      }
    },
  }
}
