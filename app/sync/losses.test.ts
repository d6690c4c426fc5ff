import { expect, test, vi } from 'vitest'
import { newAccount, type TestAccount } from '../../tests/cloud.ts'
import { parkSharedGoals } from '../database/parkedGoals.ts'
import { SyncError } from './SyncError.ts'
import { openPc } from './testPc.ts'
import { bob, startService } from './testService.ts'
import { createTransport } from './transport.ts'

// The first test may have to wait for the cloud's start.
vi.setConfig({ testTimeout: 120_000 })

const PASSPHRASE = 'a walk by the sea'
const WRITE = "INSERT INTO diary_entries (id, encrypted, cipher) VALUES (?, 1, 'locked')"

/** A PC whose task and protected diary have all gone up. */
async function syncedPc() {
  const account = await newAccount()
  const real = createTransport(() => account.client)
  const line = { isUp: true }
  const pc = await startService({
    user: account,
    cloud: {
      ...real,
      pull: (...args) => (line.isUp ? real.pull(...args) : Promise.reject(new SyncError('offline'))),
    },
  })
  pc.store._run("INSERT INTO tasks (id, title, created_at) VALUES ('t', 'Ferns', 'now')")
  pc.store._run(WRITE, ['a'])
  pc.store._run(
    "INSERT INTO diary_vault (id, salt_pin, wrapped_pin, salt_rec, wrapped_rec) VALUES ('vault', 'a', 'b', 'c', 'd')",
  )
  await pc.reaches({ state: 'synced' })
  await pc.ask('setDiaryPassphrase', PASSPHRASE)
  await expect
    .poll(() => pc.store.getSyncState('bulk_pushed'), { timeout: 20_000 })
    .toContain('diary_entries')
  await pc.reaches({ state: 'synced', pending: 0 })
  return { ...pc, account, line, cloud: real }
}
type SyncedPc = Awaited<ReturnType<typeof syncedPc>>

async function newPc({ client, userId }: TestAccount) {
  const pc = await openPc({ client, userId })
  await pc.diary.setPassphrase(pc.cloud, PASSPHRASE)
  await pc.engine.cycle()
  return pc
}

test.each<readonly [string, (pc: SyncedPc) => unknown, string]>([
  [
    'another PC has reset the cloud diary',
    async ({ account, cloud }) => (await openPc(account)).diary.resetCloud(cloud),
    'diaryNotSynced',
  ],
  ['the cloud cannot be asked', ({ line }) => (line.isUp = false), 'diaryUnchecked'],
])('the diary is not removed unasked when %s', async (_case, happen, code) => {
  const pc = await syncedPc()
  await happen(pc)
  expect(await pc.ask('signOut', { wipe: true })).toMatchObject({ error: { code } })
  expect(pc.store.changes.allRows('diary_entries')).toHaveLength(1)
})

test('a photo that waits for the passphrase is not removed unasked, also before the first entry', async () => {
  const pc = await startService({ user: await newAccount() })
  await pc.reaches({ state: 'synced' })
  pc.store._run("INSERT INTO stickers (id, src) VALUES ('photo', 'data:image/png;base64,AAAA')")
  expect(await pc.ask('signOut', { wipe: true })).toMatchObject({ error: { code: 'diaryNotSynced' } })
  expect(pc.store.changes.allRows('stickers')).toHaveLength(1)
})

test.each(['diary_entries', 'diary_vault'])(
  'what a reset that broke off has taken of %s goes up again before a removal',
  async (table) => {
    const pc = await syncedPc()
    await pc.cloud.purge(table)
    expect(await pc.ask('signOut', { wipe: true })).toMatchObject({ ok: true })
    expect((await newPc(pc.account)).rows(table)).toHaveLength(1)
  },
)

test('a reset first fetches what only the cloud has', async () => {
  const pc = await syncedPc()
  const other = await newPc(pc.account)
  other.store._run(WRITE, ['b'])
  await other.engine.cycle()
  expect(await pc.ask('resetDiaryCloud')).toMatchObject({ ok: true })
  expect(pc.store.changes.allRows('diary_entries')).toHaveLength(2)
})

const rename = ({ store }: SyncedPc) => store._run("UPDATE tasks SET title = 'Roses'")
const writeOn = ({ store }: SyncedPc) => store._run(WRITE, ['b'])
function parkChange({ store, account }: SyncedPc): void {
  store._run("INSERT INTO goals (id, title, shared_id) VALUES ('g', 'Coast path', 'g')")
  store._run("INSERT INTO shared_outbox (tbl, pk, op, at) VALUES ('goals', '{}', 'upsert', 'now')")
  parkSharedGoals(store, account.userId)
}
type Deed = (pc: SyncedPc) => unknown

test.each<readonly [string, { before?: Deed; since?: Deed }, readonly string[]]>([
  ['all had gone up', {}, []],
  ['a change waited', { before: rename }, ['unsynced']],
  ['a change to a shared goal waited', { before: parkChange }, ['unsynced']],
  ['the passphrase was gone', { before: (pc) => pc.ask('clearDiaryPassphrase') }, ['diaryNotSynced']],
  ['work has gone on', { since: (pc) => [rename(pc), writeOn(pc)] }, ['diaryNotSynced', 'unsynced']],
])("the account before's data is removed after the right questions when %s", async (_case, deeds, asked) => {
  const pc = await syncedPc()
  await deeds.before?.(pc)
  // A session that ends by itself.
  pc.signIn(null)
  deeds.since?.(pc)
  pc.line.isUp = false
  pc.signIn(bob)
  await pc.reaches({ needsDecision: true })
  for (const [at, refused] of asked.entries()) {
    expect(await pc.ask('decide', 'wipeLocal', asked.slice(0, at))).toMatchObject({ refused })
    expect(pc.store.changes.allRows('tasks')).toHaveLength(1)
  }
  expect(await pc.ask('decide', 'wipeLocal', asked)).toMatchObject({ needsDecision: false })
  expect(pc.store.changes.allRows('tasks')).toEqual([])
})

test('a session that ends under the open question does not let the removal through', async () => {
  const pc = await syncedPc()
  writeOn(pc)
  pc.signIn(null)
  expect(await pc.ask('signOut', { wipe: true })).toMatchObject({ error: { code: 'diaryNotSynced' } })
})
