import { readFileSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { newAccount, theCloud, type TestAccount } from '../../../tests/cloud.ts'
import { SYNC_TABLES } from '../../database/tables.ts'
import { openPc, type TestPc } from '../testPc.ts'
import { PAGE } from '../transport.ts'

// The first test may have to wait for the cloud's start.
vi.setConfig({ testTimeout: 120_000 })

const PASSPHRASE = 'a walk by the sea'

const open = ({ client, userId }: TestAccount) => openPc({ client, userId })
const enter = (pc: TestPc, passphrase = PASSPHRASE) => pc.diary.setPassphrase(pc.cloud, passphrase)
const write = (pc: TestPc, id: string, content: string) =>
  pc.store._run(
    `INSERT INTO diary_entries (id, title, content, mood_score, entry_date, tags) VALUES (?, 'Harbour', ?, 4, '2026-03-01', '["Elin"]')`,
    [id, content],
  )
/** Until nothing moves any more. */
async function settle(...pcs: readonly TestPc[]): Promise<void> {
  for (let moved = true, round = 0; moved; round++) {
    expect(round).toBeLessThan(8)
    moved = false
    for (const pc of pcs) {
      const result = await pc.engine.cycle()
      moved ||= result.status === 'ok' && result.pushed + result.applied.length > 0
    }
  }
}
const entries = (pc: TestPc) =>
  Object.fromEntries(pc.rows('diary_entries').map(({ id, content, cipher }) => [id, content ?? cipher]))

/** A vault as the diary screen saves it; `key` stands for its data key. */
function saveVault({ store }: TestPc, key: string, pin = 'pin'): void {
  store._run('DELETE FROM diary_vault')
  store._run(
    `INSERT INTO diary_vault (id, salt_pin, wrapped_pin, salt_rec, wrapped_rec, auto_lock_min)
     VALUES ('vault', ?, ?, ?, ?, 5)`,
    [pin, `${key} under ${pin}`, key, `${key} under its code`],
  )
}
const lockEntry = ({ store }: TestPc, id: string, key: string) =>
  store._run(`INSERT INTO diary_entries (id, encrypted, cipher) VALUES (?, 1, ?)`, [id, `locked with ${key}`])
const vaultKey = (pc: TestPc) => pc.rows('diary_vault').map(({ salt_rec }) => salt_rec)

test('a diary reaches the other PC with its passphrase, and nobody who reads the whole cloud finds a word of it', async () => {
  const account = await newAccount()
  const [one, two] = [await open(account), await open(account)]
  write(one, 'a', 'We sailed past the lighthouse')
  one.store._run("INSERT INTO stickers (id, src) VALUES ('photo', 'data:image/png;base64,AAAA')")
  saveVault(one, 'datakey')
  await settle(one, two)
  expect([entries(two), two.rows('stickers')]).toEqual([{}, []])

  expect(await enter(one, 'short')).toMatchObject({ ok: false, error: { code: 'weak_passphrase' } })
  expect(await enter(one)).toEqual({ ok: true, created: true })
  await settle(one)
  expect(await enter(two, 'a walk by the lake')).toMatchObject({ error: { code: 'wrong_passphrase' } })
  expect(await enter(two)).toEqual({ ok: true, created: false })
  await settle(two, one)
  expect(two.rows('diary_entries')).toEqual(one.rows('diary_entries'))
  expect(two.rows('diary_vault')).toEqual(one.rows('diary_vault'))
  expect(two.rows('stickers')).toMatchObject([{ id: 'photo' }])

  const { sql } = await theCloud()
  const stored = await Promise.all(
    SYNC_TABLES.map(({ name }) => sql`SELECT * FROM ${sql(name)} WHERE user_id = ${account.userId}`),
  )
  const all = JSON.stringify(stored)
  expect(all).toContain('enc:v1:')
  expect(all).not.toMatch(/lighthouse|Harbour|Elin|2026-03-01"|datakey|walk by the sea/)
})

test('two PCs that choose a passphrase in the same moment end with one', async () => {
  const account = await newAccount()
  const [one, two] = [await open(account), await open(account)]
  write(one, 'a', 'one')
  write(two, 'b', 'two')
  await Promise.all([enter(one), enter(two)])
  await settle(one, two)
  for (const pc of [one, two]) if (pc.diary.status(account.userId) !== 'on') await enter(pc)
  await settle(one, two)
  expect(entries(one)).toEqual({ a: 'one', b: 'two' })
  expect(entries(two)).toEqual(entries(one))
})

test('after a new passphrase the other PC asks for it, and every entry reaches both', async () => {
  const account = await newAccount()
  const [one, two] = [await open(account), await open(account)]
  write(one, 'a', 'from one')
  await enter(one)
  await settle(one)
  await enter(two)
  write(two, 'b', 'from two')
  await settle(two, one)

  await one.diary.resetCloud(one.cloud)
  expect(one.diary.status(account.userId)).toBe('needsPassphrase')
  expect(await enter(one, 'a walk by the lake')).toEqual({ ok: true, created: true })
  write(two, 'c', 'written under the old one')
  await settle(two)
  expect(two.diary.status(account.userId)).toBe('needsPassphrase')
  await settle(one, two)

  await enter(two, 'a walk by the lake')
  await settle(two, one)
  expect(entries(one)).toEqual({ a: 'from one', b: 'from two', c: 'written under the old one' })
  expect(entries(two)).toEqual(entries(one))
})

test.each(['before', 'during'])(
  'a reset %s its cycle ends the sync of the diary on the other PC too',
  async (when) => {
    const account = await newAccount()
    let beforePull = async () => {}
    const one = await open(account)
    const two = await openPc({
      ...account,
      weather: (cloud) => ({
        ...cloud,
        async pull(since, limit) {
          if ('tasks' in since) await beforePull()
          return cloud.pull(since, limit)
        },
      }),
    })
    write(two, 'a', 'from two')
    for (const pc of [one, two]) await enter(pc)
    await settle(two, one)

    write(two, 'b', 'written since')
    if (when === 'before') await one.diary.resetCloud(one.cloud)
    else beforePull = () => one.diary.resetCloud(one.cloud)
    await two.engine.cycle()
    beforePull = async () => {}
    expect(two.diary.status(account.userId)).toBe('needsPassphrase')
    expect(await two.cloud.pull({ diary_entries: null })).toEqual({})

    for (const pc of [two, one]) await enter(pc, 'a walk by the lake')
    await settle(two, one)
    expect(entries(one)).toEqual({ a: 'from two', b: 'written since' })
  },
)

test.each([
  ['has heard of it', true],
  ['has not', false],
])('after a reset no PC takes a text for the new passphrase unasked, whether it %s', async (_case, hears) => {
  const account = await newAccount()
  const [one, two] = [await open(account), await open(account)]
  for (const pc of [one, two]) {
    await enter(pc)
    await settle(pc)
  }
  // As after a new sign-in: the person is about to enter the passphrase that they know.
  two.diary.clear()
  await one.diary.resetCloud(one.cloud)
  if (hears) await settle(two)
  else expect(await enter(two)).toMatchObject({ ok: false, error: { code: 'no_passphrase' } })
  expect(two.rows('app_meta').filter(({ key }) => key === 'diary_sync_params')).toEqual([])
  expect(await enter(two, 'a walk by the lake')).toEqual({ ok: true, created: true })
})

test('a PC without locked entries takes the PIN of the others, whatever the clocks say', async () => {
  const account = await newAccount()
  const [one, two] = [await open(account), await open(account)]
  saveVault(one, 'first')
  lockEntry(one, 'a', 'first')
  await enter(one)
  await settle(one)
  saveVault(two, 'second')
  await enter(two)
  await settle(two, one)
  expect([vaultKey(one), vaultKey(two)]).toEqual([['first'], ['first']])
})

test('two diaries with two PINs: each keeps its own until the user enters the other one', async () => {
  const account = await newAccount()
  const [one, two] = [await open(account), await open(account)]
  for (const [pc, key] of [
    [one, 'first'],
    [two, 'second'],
  ] as const) {
    saveVault(pc, key)
    lockEntry(pc, key, key)
    await enter(pc)
    await settle(pc)
  }
  await settle(one, two)
  expect([vaultKey(one), vaultKey(two)]).toEqual([['first'], ['second']])
  expect(two.diary.adoptable()).toMatchObject({ source: 'cloud', salt_rec: 'first' })
  expect(one.diary.adoptable()).toMatchObject({ source: 'offer', salt_rec: 'second' })
  expect(two.engine.owesUpload()).toBe(true)

  // The first PC takes over the second one's PIN, as the diary screen does it.
  saveVault(one, 'second')
  one.store._run("UPDATE diary_entries SET cipher = 'locked with second' WHERE id = 'first'")
  expect(one.diary.resolveVaultConflict('offer')).toBe(true)
  await settle(one, two)
  expect([vaultKey(one), vaultKey(two)]).toEqual([['second'], ['second']])
  expect([one.diary.adoptable(), two.diary.adoptable()]).toEqual([null, null])
  expect(entries(two)).toEqual({ first: 'locked with second', second: 'locked with second' })
  expect(two.rows('app_meta').filter(({ key }) => String(key).startsWith('diary_vault_offer'))).toEqual([])
})

/** Two PCs in step, with a diary of so many entries under one PIN. */
async function protectedDiary(count = 1) {
  const account = await newAccount()
  const [one, two] = [await open(account), await open(account)]
  saveVault(one, 'first')
  one.store._transaction(() => {
    for (let id = 0; id < count; id++) lockEntry(one, String(id), 'first')
  })
  for (const pc of [one, two]) {
    await enter(pc)
    await settle(pc)
  }
  return { account, one, two }
}
function turnOffPin({ store }: TestPc): void {
  store._run("UPDATE diary_entries SET encrypted = 0, cipher = NULL, content = 'open'")
  store._run('DELETE FROM diary_vault')
}

test.each<readonly [string, (one: TestPc, two: TestPc) => Promise<unknown>]>([
  ['goes up afterwards', (one, two) => settle(one, two)],
  ['has gone up before, from a PC that never comes back', (_one, two) => settle(two)],
])('a PIN that is turned off comes back for a locked entry that %s', async (_case, meanwhile) => {
  const { account, one, two } = await protectedDiary()
  lockEntry(two, 'new', 'first')
  turnOffPin(one)
  await meanwhile(one, two)
  const third = await open(account)
  await enter(third)
  await settle(one, third)
  for (const pc of [one, two, third])
    expect([entries(pc)['new'], vaultKey(pc)]).toEqual(['locked with first', ['first']])
})

/** As the diary screen does it when the user, without a network, turns the PIN off and sets another one. */
function replacePin(pc: TestPc): void {
  turnOffPin(pc)
  saveVault(pc, 'second')
  pc.store._run("UPDATE diary_entries SET encrypted = 1, cipher = 'locked with second', content = NULL")
}

test('a PIN that is turned off and on again without a network is the new one, for the other PC too', async () => {
  const { account, one, two } = await protectedDiary()
  replacePin(one)
  await settle(one)
  expect([vaultKey(one), one.diary.adoptable(), one.engine.owesUpload()]).toEqual([['second'], null, false])
  await settle(two, one)
  expect(two.diary.adoptable()).toMatchObject({ source: 'cloud', salt_rec: 'second' })

  const third = await open(account)
  await enter(third)
  await settle(third, one)
  expect([vaultKey(third), entries(third)]).toEqual([['second'], { 0: 'locked with second' }])
})

test('a PIN that was replaced here stays in the cloud for an entry that another PC has locked with it since', async () => {
  const { one, two } = await protectedDiary()
  lockEntry(two, 'new', 'first')
  await settle(two)
  replacePin(one)
  await settle(one)
  expect(one.diary.adoptable()).toMatchObject({ source: 'cloud', salt_rec: 'first' })
})

test("a PIN that was tried on a new PC before its passphrase does not take the account's along", async () => {
  const { account } = await protectedDiary()
  const newPc = await open(account)
  await settle(newPc)
  saveVault(newPc, 'tried')
  turnOffPin(newPc)
  await enter(newPc)
  await settle(newPc)
  expect(vaultKey(newPc)).toEqual(['first'])
})

test('a PIN that is turned off goes on every PC, however many pages the diary has', async () => {
  const { one, two } = await protectedDiary(PAGE + 100)
  turnOffPin(one)
  await one.engine.cycle()
  await two.engine.cycle()
  expect([vaultKey(one), vaultKey(two), two.engine.pending()]).toEqual([[], [], 0])
})

test('no readable piece stays in the file of a PC whose diary another one has protected', async () => {
  const account = await newAccount()
  const [one, two] = [await open(account), await open(account)]
  // In an order and in lengths that make the file divide its pages.
  for (let at = 0; at < 400; at++)
    write(two, String((at * 37) % 400), 'lighthouse '.repeat(1 + ((at * 13) % 90)))
  two.store._run('UPDATE diary_entries SET content = content || content WHERE id % 3 = 0')
  for (const pc of [two, one]) {
    await enter(pc)
    await settle(pc)
  }
  saveVault(one, 'first')
  one.store._run("UPDATE diary_entries SET encrypted = 1, cipher = 'locked', content = NULL, title = NULL")
  await settle(one, two)
  const { dbPath } = two.store.storageInfo()
  two.crash()
  expect(readFileSync(dbPath).includes('lighthouse')).toBe(false)
})
