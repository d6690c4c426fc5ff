import { expect, test } from 'vitest'
import { newAccount } from '../../tests/cloud.ts'
import { createMemoryStorage } from './diary/keyStorage.ts'
import { openPc, type TestPc } from './testPc.ts'

/** What a busy machine leaves comparable: the work itself. A free one needs about this long, or less. */
async function workOf(pc: TestPc): Promise<number> {
  const before = process.cpuUsage()
  expect(await pc.engine.cycle()).toMatchObject({ status: 'ok', refusal: null })
  const { user, system } = process.cpuUsage(before)
  return (user + system) / 1000
}

test('years of data go up, and down to a new PC, without keeping this one busy', async () => {
  const { client, userId } = await newAccount()
  const storage = createMemoryStorage({ userId, key: Buffer.alloc(32, 7).toString('base64'), salt: 'salt' })
  const [first, second] = [
    await openPc({ client, userId, storage }),
    await openPc({ client, userId, storage }),
  ]
  const words = 'A quiet morning by the water, and a long walk home. '
  const counts = { tasks: 5000, events: 2000, diary_entries: 600 }
  first.store._transaction(() => {
    const add = (table: keyof typeof counts, row: (id: string) => Record<string, string>) => {
      for (let n = 0; n < counts[table]; n++) first.store._insertRow(table, row(`${table} ${n}`))
    }
    add('tasks', (id) => ({ id, title: id, description: words, created_at: 'now' }))
    add('events', (id) => ({ id, title: id, notes: words, start_at: 'now' }))
    add('diary_entries', (id) => ({ id, title: id, content: words.repeat(50) }))
  })

  expect(await workOf(first)).toBeLessThan(15_000)
  expect(await workOf(second)).toBeLessThan(15_000)
  const sorted = (pc: TestPc, table: string) =>
    pc
      .rows(table)
      .map((row) => JSON.stringify(row))
      .toSorted()
  for (const table of Object.keys(counts)) expect(sorted(second, table)).toEqual(sorted(first, table))
}, 120_000)
