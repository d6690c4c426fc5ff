import { randomUUID } from 'node:crypto'
import { DatabaseManager } from '../../app/database/DatabaseManager.ts'
import { dayKey } from '../../src/dates/dates.ts'

export type SampleRow = Readonly<Record<string, string | number | null>>
/** Taken once: two stores may be filled side by side. */
const { log } = console

export type SampleRows = Readonly<Record<string, readonly SampleRow[]>>

/** A row with one of these needs no id. */
const ownKeys = ['id', 'key', 'label_id', 'patch_id', 'species', 'article_id']

/** Writes rows into the store of a data folder, as the application would find them at its next start. */
export async function fillStore(folder: string, tables: SampleRows): Promise<void> {
  const store = new DatabaseManager({ folder })
  // A new file logs every column that it gets.
  console.log = () => undefined
  await store.init().finally(() => (console.log = log))
  store._transaction(() => {
    for (const [table, rows] of Object.entries(tables))
      for (const row of rows) {
        const full: SampleRow = ownKeys.some((key) => key in row) ? row : { id: randomUUID(), ...row }
        const columns = Object.keys(full)
        store._run(
          `INSERT OR REPLACE INTO ${table} (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})`,
          Object.values(full),
        )
      }
  })
  store.close()
}

/** A value that the pages keep in their synced state. */
export const stateRow = (key: string, value: unknown): SampleRow => ({
  key: `state:${key}`,
  value: typeof value === 'string' ? value : JSON.stringify(value),
  updated_at: new Date().toISOString(),
})

/** The user was welcomed earlier that day: no welcome, no tour, and no start-of-day screen either. */
export const greeted = (day: Date): SampleRow => ({
  key: 'onboarding',
  value: JSON.stringify({ welcomed: dayKey(day), tour: 'done' }),
})
