/*
 * Tests the transport against a client that has only `rpc`, whose replies each test writes itself.
 * They cover rows sent again without unknown columns, the reading of failed and empty answers, and
 * the refusals that come before any request.
 */
import type { SupabaseClient } from '@supabase/supabase-js'
import { expect, test } from 'vitest'
import { createTransport } from './transport.ts'

type Reply = { readonly data?: unknown; readonly error?: object | null; readonly status?: number }

/** The client as far as the transport uses it. */
function clientThat(answer: (procedure: string, args: never) => Reply) {
  // The reply is spread last, so a test names only what differs from an empty success.
  const rpc = async (procedure: string, args: never) => ({
    data: null,
    error: null,
    status: 200,
    ...answer(procedure, args),
  })
  return { rpc } as unknown as SupabaseClient
}

test('a cloud that lacks a new column gets the rows without it, from then on at once', async () => {
  const pushed: unknown[] = []
  const client = clientThat((_procedure, { rows }: { rows: readonly object[] }) => {
    pushed.push(...rows)
    return rows.some((row) => 'cover_pos' in row)
      ? { error: { message: 'column "cover_pos" does not exist', code: '42703' }, status: 400 }
      : { data: rows.length }
  })
  const { push } = createTransport(() => client)
  const goal = { id: 'a', cover: 'preset:sea', cover_pos: 50 }
  expect(await push('goals', [goal])).toBe(1)
  expect(await push('goals', [goal])).toBe(1)
  // Three sends for two pushes: the full row fails, goes again without `cover` and `cover_pos`,
  // and the second push leaves both out at once.
  expect(pushed).toEqual([goal, { id: 'a' }, { id: 'a' }])
  // For `tasks` the same error is passed on, with no second try.
  await expect(push('tasks', [goal])).rejects.toMatchObject({ code: 'other', backendCode: '42703' })
})

test('the status of a failed answer counts, and an empty answer is none', async () => {
  const paused = createTransport(() => clientThat(() => ({ error: { message: '' }, status: 503 })))
  await expect(paused.pull({})).rejects.toMatchObject({ code: 'unreachable' })
  const empty = createTransport(() => clientThat(() => ({})))
  expect([await empty.pull({}), await empty.del('tasks', [], ''), await empty.pushSettings({}, '')]).toEqual([
    {},
    0,
    0,
  ])
})

test('nobody signed in asks nothing, and only the diary may be removed for good', async () => {
  const cloud = createTransport(() => null)
  await expect(cloud.pull({})).rejects.toMatchObject({ code: 'auth', message: 'Not signed in.' })
  // The table is checked before the session, or this would say 'Not signed in.' too.
  await expect(cloud.purge('tasks')).rejects.toThrow('Cannot purge tasks.')
  await expect(cloud.purge('app_meta')).rejects.toThrow('Cannot purge app_meta.')
})
