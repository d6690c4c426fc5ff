import { expect, test } from 'vitest'
import { newAccount, ownCloud } from '../cloud.ts'
import { openPc, seen, signIn } from './cloudPc.ts'
import { patience } from './eventually.ts'
import type { RunningApp } from './launchApp.ts'

const query = ({ page }: RunningApp, sql: string) =>
  page.evaluate((text) => window.AppBridge!.dbQuery(text), sql) as Promise<Record<string, unknown>[]>
const status = ({ page }: RunningApp) => page.evaluate(() => window.AppBridge!.sync.status())

test(
  'on a cloud that lacks a migration everything else syncs, and what has waited comes with the migration',
  { timeout: 10 * patience },
  async () => {
    const cloud = await ownCloud()
    const table = cloud.sql`SELECT string_agg(format('%I %s', attname, atttypid::regtype), ', ') AS columns
      FROM pg_attribute WHERE attrelid = 'public.labels'::regclass AND attnum > 0
      AND attname NOT IN ('user_id', 'updated_at', 'synced_at', 'deleted_at')`
    const [{ columns } = {}] = await table
    await cloud.sql`DELETE FROM private.synced_tables WHERE name = 'labels'`
    await cloud.sql`DROP TABLE public.labels`

    const { email, password } = await newAccount(cloud)
    const env = { PELLMORA_CLOUD_URL: cloud.url, PELLMORA_CLOUD_KEY: cloud.key }
    const [old, fresh] = [await openPc({ env }), await openPc({ env })]
    const add = (pc: RunningApp, name: string) =>
      query(pc, `INSERT INTO labels (id, name) VALUES ('${name}', '${name}')`)
    const has = (pc: RunningApp) =>
      query(
        pc,
        "SELECT title AS name FROM tasks WHERE id = 'task' UNION ALL SELECT name FROM labels ORDER BY name",
      ).then((rows) => rows.map(({ name }) => name))
    const meetUntil = (holds: () => Promise<void>) =>
      expect
        .poll(
          async () => {
            for (const { page } of [old, fresh]) await page.evaluate(() => window.AppBridge!.sync.now())
            await holds()
            return true
          },
          { timeout: 2 * patience, interval: 500 },
        )
        .toBe(true)

    await add(old, 'before the account')
    await signIn(old, email, password)
    await signIn(fresh, email, password)
    await add(old, 'since')
    await add(fresh, 'elsewhere')
    await query(old, "INSERT INTO tasks (id, title, created_at) VALUES ('task', 'Tea', '2026')")
    await meetUntil(async () => expect(await has(fresh)).toEqual(['Tea', 'elsewhere']))
    expect(await status(fresh)).toMatchObject({ error: null, pending: 1 })
    await fresh.page.locator('[aria-label^="Cloud sync"]').click()
    await seen(fresh, 'Your cloud still needs 0001_sync.sql.')

    await cloud.sql.begin(async (owner) => {
      await owner`SET LOCAL ROLE postgres`
      await owner.unsafe(`CREATE TABLE public.labels (${columns})`)
      await owner`CALL private.add_synced_table('labels', '{id}')`
    })
    await meetUntil(async () => {
      for (const pc of [old, fresh])
        expect(await has(pc)).toEqual(['Tea', 'before the account', 'elsewhere', 'since'])
    })
    expect(await status(old)).toMatchObject({ missingMigrations: [], pending: 0 })
  },
)
