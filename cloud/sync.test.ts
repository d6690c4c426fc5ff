import { expect, it } from 'vitest'
import { SHARED_LOCAL_COLUMNS, SYNC_TABLES, isSharedTable } from '../app/database/tables.ts'
import { openStore } from '../app/database/testStore.ts'
import { newAccount, theCloud } from '../tests/cloud.ts'

it('has every synced table with its columns and its key', async () => {
  const [store, { sql }] = [await openStore(), await theCloud()]
  const local = SYNC_TABLES.map(({ name, key }) => {
    const homely: readonly string[] = isSharedTable(name) ? SHARED_LOCAL_COLUMNS[name] : []
    const columns = store._cols(name).filter((column) => !homely.includes(column))
    return {
      name,
      key: ['user_id', ...key],
      columns: [...columns, 'user_id', 'synced_at', 'deleted_at'].sort(),
    }
  })
  const cloud = await Promise.all(
    SYNC_TABLES.map(async ({ name }) => ({
      name,
      key: await sql`
        SELECT attname FROM pg_index, unnest(indkey) WITH ORDINALITY place (attnum, n) JOIN pg_attribute USING (attnum)
        WHERE indrelid = ${name}::regclass AND attrelid = indrelid AND indisprimary ORDER BY n`.then((rows) =>
        rows.map((row) => row.attname),
      ),
      columns: await sql`
        SELECT attname FROM pg_attribute WHERE attrelid = ${name}::regclass AND attnum > 0 AND NOT attisdropped`.then(
        (rows) => rows.map((row) => row.attname).sort(),
      ),
    })),
  )
  expect(cloud).toEqual(local)
})

it('gives rows back as they came', async () => {
  const { client } = await newAccount()
  const row = { id: 'a', title: 'Tea', priority: 2, updated_at: '2026-03-01T08:15:42.120Z' }
  expect((await client.rpc('sync_push', { tbl: 'tasks', rows: [row] })).data).toBe(1)
  const { data } = await client.rpc('sync_pull', { since: { tasks: null, notes: null }, lim: 500 })
  expect(data).toEqual({ tasks: [expect.objectContaining({ ...row, deleted_at: null })] })
})
