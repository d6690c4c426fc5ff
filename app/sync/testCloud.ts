/*
 * Takes the cloud's place in tests: each method turns its arguments into one `Call`, adds it to
 * `calls` and returns what the test's function answers.
 */
import type { CloudRow } from './syncedTables.ts'
import type { Cursors, PullAnswer, SyncCloud } from './transport.ts'

/**
 * The stamp of `pushSettings` and the limit of `pull` are not noted.
 */
type Call =
  | { readonly name: 'push'; readonly table: string; readonly rows: readonly CloudRow[] }
  | { readonly name: 'del'; readonly table: string; readonly keys: readonly CloudRow[]; readonly at: string }
  | { readonly name: 'pull'; readonly since: Cursors }
  | { readonly name: 'pushSettings'; readonly data: object }
  | { readonly name: 'purge'; readonly table: string }

/**
 * Notes what it is asked and answers what the test wants. What the real cloud does with rows is tested with the real
 * cloud.
 */
export function scriptedCloud(answer: (call: Call) => unknown = () => undefined) {
  const calls: Call[] = []
  const note = async (call: Call) => {
    // Noted before the answer, so a call that the test lets fail is listed too.
    calls.push(call)
    return answer(call)
  }
  const cloud: SyncCloud = {
    pull: async (since) => ((await note({ name: 'pull', since })) ?? {}) as PullAnswer,
    // No answer means full success: three rows count as three.
    push: async (table, rows) => Number((await note({ name: 'push', table, rows })) ?? rows.length),
    del: async (table, keys, at) => Number((await note({ name: 'del', table, keys, at })) ?? keys.length),
    pushSettings: async (data) => Number((await note({ name: 'pushSettings', data })) ?? 1),
    purge: async (table) => void (await note({ name: 'purge', table })),
  }
  return { cloud, calls }
}
