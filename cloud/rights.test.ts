/** Nobody reaches what is another's: not through a table, not through a procedure, not by its name. */
import { readFileSync } from 'node:fs'
import type { SupabaseClient } from '@supabase/supabase-js'
import postgres, { type TransactionSql } from 'postgres'
import { beforeAll, expect, it } from 'vitest'
import { newAccount, newClient, theCloud, type TestAccount } from '../tests/cloud.ts'
import { smallPicture } from '../tests/pictures.ts'

// Its start counts for no test.
beforeAll(theCloud, 120_000)

const AT = '2026-03-01T08:15:42.120Z'
const NOBODY = '00000000-0000-4000-8000-000000000000'

const publicTables = async (): Promise<readonly string[]> => {
  const { sql } = await theCloud()
  const rows =
    await sql`SELECT relname FROM pg_class WHERE relnamespace = 'public'::regnamespace AND relkind = 'r'`
  return rows.map(({ relname }) => relname)
}

/** Every row that names an account, by table. */
async function everything(userId: string) {
  const { sql } = await theCloud()
  const all: Record<string, readonly string[]> = {}
  for (const table of await publicTables()) {
    const rows = await sql`SELECT to_jsonb(t)::text AS row FROM ${sql(table)} t ORDER BY 1`
    all[table] = rows.map(({ row }) => String(row)).filter((row) => row.includes(userId))
  }
  return all
}

/** An account with something in every corner: rows, settings, a card, a friend, a leaf and a shared goal. */
async function richAccount(): Promise<{ readonly ada: TestAccount; readonly friend: TestAccount }> {
  const [ada, friend] = [await newAccount(), await newAccount()]
  const call = async ({ client }: TestAccount, procedure: string, args?: object) => {
    const { error } = await client.rpc(procedure, args)
    if (error) throw error
  }
  const { sql } = await theCloud()
  const tables = await sql`SELECT name, key FROM private.sync_tables()`
  await Promise.all(
    tables.map(({ name, key }) => {
      const keys = Object.fromEntries(key.map((column: string) => [column, '7']))
      return call(ada, 'sync_push', { tbl: name, rows: [{ ...keys, updated_at: AT }] })
    }),
  )
  await call(ada, 'sync_push_settings', { d: { theme: 'dark' }, at: AT })
  for (const person of [ada, friend])
    await call(person, 'social_ensure_me', { p_name: 'A person', p_avatar: null })
  await call(ada, 'social_request_follow', { p_target: friend.userId })
  await call(friend, 'social_respond_follow', { p_follower: ada.userId, p_accept: true })
  await call(friend, 'social_request_follow', { p_target: ada.userId })
  await call(ada, 'social_respond_follow', { p_follower: friend.userId, p_accept: true })
  await call(friend, 'social_send_leaf', {
    p_to: ada.userId,
    p_kind: 'profile',
    p_target: 'me',
    p_word: 'nice',
  })
  await call(ada, 'social_block', { p_target: (await newAccount()).userId })
  const { error } = await ada.client
    .from('social_snapshots')
    .upsert({ user_id: ada.userId, data: { level: 3 }, updated_at: AT })
  if (error) throw error
  const item = ada.userId
  await call(ada, 'shared_create', { p_id: item, p_kind: 'goal', p_title: 'Read', p_data: {} })
  await call(ada, 'shared_invite', { p_item: item, p_user: friend.userId })
  for (const tbl of ['goal_phases', 'goal_steps', 'goal_activity', 'habit_checkins']) {
    const row = { id: `${item}-${tbl}`, item_id: item, day: '2026-03-01', kind: 'done', updated_at: AT }
    await call(ada, 'shared_push', { p_tbl: tbl, p_rows: [row] })
  }
  return { ada, friend }
}

it('no stranger reads or changes a row of any table', async () => {
  const { ada } = await richAccount()
  const before = await everything(ada.userId)
  for (const [table, rows] of Object.entries(before)) expect(rows, table).not.toEqual([])

  const stranger = await newAccount()
  await stranger.client.rpc('social_ensure_me', { p_name: 'A stranger', p_avatar: null })
  const tryAll = (client: SupabaseClient) =>
    Object.entries(before).map(async ([table, rows]) => {
      const row: Record<string, unknown> = JSON.parse(rows[0]!)
      const owner = Object.keys(row).find((column) => row[column] === ada.userId)!
      const mine = client.from(table)
      expect((await mine.select(owner).eq(owner, ada.userId)).data ?? [], table).toEqual([])
      await mine.update({ [owner]: stranger.userId }).eq(owner, ada.userId)
      await mine.delete().eq(owner, ada.userId)
      const forged = { ...row, id: 'new', key: 'new', code: 'new', day: '2026-03-09' }
      const columns = Object.entries(forged).filter(([column]) => column in row)
      expect((await mine.insert(Object.fromEntries(columns))).error, table).not.toBeNull()
    })
  await Promise.all([stranger.client, await newClient()].flatMap(tryAll))
  expect(await everything(ada.userId)).toEqual(before)
})

it('no stranger gets or changes anything through a procedure', async () => {
  const { ada } = await richAccount()
  const before = await everything(ada.userId)
  const stranger = await newAccount()
  const item = ada.userId
  const tables = (await publicTables()).filter((table) => !/^(social|shared)_/.test(table))
  const calls: readonly (readonly [procedure: string, args?: object])[] = [
    ['sync_pull', { since: Object.fromEntries(tables.map((table) => [table, null])), lim: 500 }],
    [
      'shared_delete',
      (request) =>
        request`SELECT shared_delete('goal_steps', ${`[${Array(200).fill('1e131071').join()}]`}::text::jsonb, ${AT})`,
    ],
    [
      'sync_push',
      { tbl: 'tasks', rows: [{ id: '7', user_id: ada.userId, title: 'Mine', updated_at: '2027' }] },
    ],
    ['sync_delete', { tbl: 'tasks', keys: [{ id: '7', user_id: ada.userId }], at: '2027' }],
    ['sync_push_settings', { d: { theme: 'light' }, at: '2027' }],
    ['social_rotate_code'],
    ['social_respond_follow', { p_follower: ada.userId, p_accept: true }],
    ['social_send_leaf', { p_to: ada.userId, p_kind: 'profile', p_target: 'me', p_word: 'nice' }],
    ['social_grove'],
    ['social_person', { p_user: ada.userId }],
    ['social_inbox', { p_since: null }],
    ['shared_create', { p_id: item, p_kind: 'goal', p_title: 'Mine', p_data: {} }],
    ['shared_invite', { p_item: item, p_user: stranger.userId }],
    ['shared_respond', { p_item: item, p_accept: true }],
    ['shared_leave', { p_item: item }],
    ['shared_remove_member', { p_item: item, p_user: ada.userId }],
    ['shared_end', { p_item: item }],
    ['shared_pull', { p_since: {}, p_lim: 500, p_item: item }],
    ['shared_pull', { p_since: {}, p_lim: 500, p_item: null }],
    ['shared_push', { p_tbl: 'items', p_rows: [{ item_id: item, title: 'Mine', updated_at: '2027-01-01' }] }],
    ['shared_delete', { p_tbl: 'goal_steps', p_ids: [`${item}-goal_steps`], p_at: '2027-01-01' }],
    ['social_forget_me'],
  ]
  const anonymous = await newClient()
  for (const [procedure, args] of calls) {
    const { data } = await stranger.client.rpc(procedure, args)
    expect(JSON.stringify(data), procedure).not.toContain(ada.userId)
    expect((await anonymous.rpc(procedure, args)).error, procedure).not.toBeNull()
  }
  expect(await everything(ada.userId)).toEqual(before)
})

it('a forged table name gets nothing', async () => {
  const { client } = await newAccount()
  for (const tbl of [
    'user_settings',
    'social_profiles',
    'auth.users',
    'private.sync_clock',
    'tasks; drop table tasks',
    'tasks" where true --',
    'TASKS',
    '',
  ]) {
    const calls: readonly (readonly [string, object])[] = [
      ['sync_push', { tbl, rows: [{ user_id: NOBODY }] }],
      ['sync_delete', { tbl, keys: [{ user_id: NOBODY }], at: AT }],
      ['shared_push', { p_tbl: tbl, p_rows: [] }],
      ['shared_delete', { p_tbl: tbl, p_ids: [], p_at: AT }],
      ...(tbl === 'user_settings' ? [] : [['sync_pull', { since: { [tbl]: null }, lim: 9 }] as const]),
    ]
    for (const [procedure, args] of calls)
      expect((await client.rpc(procedure, args)).error, `${procedure} ${tbl}`).not.toBeNull()
  }
})

it('a card and a snapshot hold nothing but what they may', async () => {
  const { client, userId } = await newAccount()
  await client.rpc('social_ensure_me', { p_name: 'Ada', p_avatar: null })
  const save = async (patch: object) =>
    (await client.from('social_profiles').update(patch).eq('user_id', userId)).error === null
  const publish = async (data: object) =>
    (await client.from('social_snapshots').upsert({ user_id: userId, data, updated_at: AT })).error === null

  expect(await save({ avatar: smallPicture, about: null })).toBe(true)
  for (const patch of [
    { avatar: 'https://example.test/seen.webp' },
    { avatar: 'data:image/svg+xml;base64,PHN2Zz4=' },
    { avatar: `${smallPicture}") url(https://example.test` },
    { avatar: 'mascot:../fox' },
    { avatar: `${smallPicture}${'A'.repeat(60_000)}` },
    { display_name: '' },
    { display_name: 'x'.repeat(41) },
    { about: 'x'.repeat(141) },
    { leaves_from: 'everyone' },
    { created_at: AT },
    { updated_at: 'x'.repeat(41) },
  ])
    expect(await save(patch), JSON.stringify(patch).slice(0, 80)).toBe(false)

  const whole = {
    showUpWeek: [true, false, true, false, true, false, true],
    shelf: ['early-bird'],
    focusWeekMinutes: 90,
    level: 3,
    identity: [],
    habitsWeek: 12,
    since: '2026-03',
  }
  expect(await publish(whole)).toBe(true)
  // The time that it was sent with is that of the sender's clock.
  const { data: person } = await client.rpc('social_person', { p_user: userId })
  expect(Date.parse(person.snapshotAt)).toBeGreaterThan(Date.parse(AT))
  for (const data of [
    { diary: 'Dear diary' },
    { identity: 'a reader' },
    { shelf: [{ name: 'x' }] },
    { shelf: ['x'.repeat(41)] },
    { showUpWeek: [true] },
    { showUpWeek: ['a', 'b', 'c', 'd', 'e', 'f', 'g'] },
    { level: 1000 },
    { level: '3' },
    { since: 'last March' },
    [],
  ])
    expect(await publish(data), JSON.stringify(data)).toBe(false)
})

/** The most memory that the work has taken of a server process of its own, in MB. */
async function memoryOf(
  userId: string,
  work: (request: TransactionSql) => Promise<unknown>,
): Promise<number> {
  const sql = postgres((await theCloud()).database, { max: 1, onnotice: () => {} })
  try {
    const [server] = await sql`SELECT pg_backend_pid() AS id`
    await sql
      .begin(async (request) => {
        await request`SELECT set_config('request.jwt.claim.sub', ${userId}, true), set_config('role', 'authenticated', true)`
        await work(request)
      })
      .catch(() => {})
    return Number(/VmHWM:\s+(\d+)/.exec(readFileSync(`/proc/${server!.id}/status`, 'utf8'))?.[1]) / 1024
  } finally {
    await sql.end()
  }
}

it.runIf(process.platform === 'linux')(
  'numbers that are short in a request stay short on the server',
  async () => {
    const { client, userId } = await newAccount()
    await client.rpc('social_ensure_me', { p_name: 'Eve', p_avatar: null })
    await client.rpc('shared_create', { p_id: userId, p_kind: 'goal', p_title: 'Mine', p_data: {} })
    const numbers = Array(3000).fill('1e131071').join()
    const tiny = Array(3000).fill('1e-16383').join()
    const row = (list: string) =>
      `[{"id": "a", "item_id": "${userId}", "title": [${list}], "payload": {"x": [${list}]}}]`
    const requests: readonly (readonly [string, (request: TransactionSql) => Promise<unknown>])[] = [
      [
        'shared_push',
        (request) => request`SELECT shared_push('goal_activity', ${row(numbers)}::text::jsonb)`,
      ],
      [
        'shared_push, tiny',
        (request) => request`SELECT shared_push('goal_activity', ${row(tiny)}::text::jsonb)`,
      ],
      [
        'shared_create',
        (request) =>
          request`SELECT shared_create('another-goal', 'goal', 'Big', ${`{"x": [${numbers}]}`}::text::jsonb)`,
      ],
      ['sync_push', (request) => request`SELECT sync_push('tasks', ${row(numbers)}::text::jsonb)`],
      ['sync_delete', (request) => request`SELECT sync_delete('tasks', ${row(numbers)}::text::jsonb, ${AT})`],
      [
        'a snapshot',
        (request) =>
          request`INSERT INTO social_snapshots VALUES (${userId}, ${`{"x": [${numbers}]}`}::text::jsonb)`,
      ],
    ]
    for (const [name, request] of requests) expect(await memoryOf(userId, request), name).toBeLessThan(60)
  },
)

it('whatever an account may write straight into a table has a limit', async () => {
  const { sql } = await theCloud()
  expect(
    await sql`SELECT relname, attname FROM pg_class c JOIN pg_attribute ON attrelid = c.oid
      WHERE relkind = 'r' AND relnamespace = 'public'::regnamespace AND attnum > 0 AND attlen < 0
        AND has_column_privilege('authenticated', c.oid, attnum, 'INSERT, UPDATE')
        AND NOT EXISTS (SELECT FROM pg_trigger WHERE tgrelid = c.oid AND tgname = 'limit_row')
        AND NOT EXISTS (SELECT FROM pg_constraint WHERE conrelid = c.oid AND contype = 'c' AND attnum = ANY (conkey))`,
  ).toEqual([])
})

it('a deleted account takes everything along, and hands on what it shared', async () => {
  const { ada, friend } = await richAccount()
  const { sql } = await theCloud()
  await friend.client.rpc('shared_respond', { p_item: ada.userId, p_accept: true })
  await sql`DELETE FROM auth.users WHERE id = ${ada.userId}`

  const [item] = await sql`SELECT owner_id, deleted_at FROM shared_items WHERE id = ${ada.userId}`
  expect(item).toEqual({ owner_id: friend.userId, deleted_at: null })
  const left = Object.entries(await everything(ada.userId)).filter(([, rows]) => rows.length > 0)
  // The goal stays with its members, who still see who made which change.
  expect(left.map(([table]) => table).filter((table) => !table.startsWith('shared_'))).toEqual([])
})

it('grants nothing to the anonymous, forces the rules of every table, and pins what its functions mean', async () => {
  const { sql } = await theCloud()
  const ours = sql`('public'::regnamespace, 'private'::regnamespace)`
  expect(
    await sql`SELECT relname FROM pg_class WHERE relkind = 'r' AND relnamespace IN ${ours}
      AND NOT (relrowsecurity AND relforcerowsecurity)`,
  ).toHaveLength(0)
  expect(
    await sql`SELECT relname FROM pg_class WHERE relkind IN ('r', 'v', 'm', 'S') AND relnamespace IN ${ours}
      AND has_table_privilege('anon', oid, 'SELECT, INSERT, UPDATE, DELETE, TRUNCATE, REFERENCES, TRIGGER')`,
  ).toHaveLength(0)
  expect(
    await sql`SELECT proname FROM pg_proc WHERE pronamespace IN ${ours}
      AND (has_function_privilege('anon', oid, 'EXECUTE') OR proconfig IS NULL
        OR NOT proconfig::text LIKE '%search_path=%')`,
  ).toHaveLength(0)
})
