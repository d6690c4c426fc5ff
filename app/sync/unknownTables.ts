import { SyncError } from './SyncError.ts'
import type { SyncCloud } from './transport.ts'

/** A table that is not there, in PostgreSQL's words and in those of the service before it. */
const NO_TABLE: readonly string[] = ['42P01', 'PGRST205']
/** Later than every stamp, so that no row comes with the answer. */
const FAR_AHEAD = '9999'

/**
 * Those of the tables that the cloud does not know, because its owner has not run their migration yet. It refuses a whole
 * request for one of them without a name, so they are looked for by halves.
 */
export async function unknownTo(cloud: SyncCloud, tables: readonly string[]): Promise<readonly string[]> {
  try {
    await cloud.pull(Object.fromEntries(tables.map((table) => [table, FAR_AHEAD])), 1)
    return []
  } catch (error) {
    if (!(error instanceof SyncError) || !NO_TABLE.includes(error.backendCode)) throw error
    if (tables.length === 1) return tables
    const middle = Math.ceil(tables.length / 2)
    return [
      ...(await unknownTo(cloud, tables.slice(0, middle))),
      ...(await unknownTo(cloud, tables.slice(middle))),
    ]
  }
}
