/*
 * Runs the diary's encryption against a real database in a fresh folder, checking both what the
 * service answers and what the disk holds. Each test writes entries through the service, then
 * protects, locks or swaps the vault, and reads the entries or raw rows back. The database and the
 * held key are shared state: making or unlocking a vault sets the key, and later reads and writes
 * depend on it. Order therefore matters, and many steps lock or unlock only to put the right key
 * in place.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { testFolder } from '../../app/database/testStore.ts'
import { openPageDatabase, type PageDatabase } from '../../tests/pageDatabase.ts'
import { diaryService } from './diaryService.ts'
import {
  createVault,
  isVaultUnlocked,
  lockVault,
  recoverVault,
  rewrapVaultPin,
  unlockVault,
} from './vaultCrypto.ts'

let store: PageDatabase
let folder: string
// The held key lives in the crypto module and not in the database, so without the lock one test's
// key would carry over into the next.
beforeEach(async () => {
  vi.stubGlobal('window', new EventTarget())
  lockVault()
  folder = testFolder()
  store = await openPageDatabase(folder)
})

const secret = 'Zwiebelfisch'

/** Whether the words stand anywhere in the data folder: rows, free pages, journal, copies. */
const isOnDisk = (words: string): boolean =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .some((entry) => readFileSync(join(entry.parentPath, entry.name)).includes(words))

/**
 * Leaves the vault unlocked, because making it also holds its key; tests that need a locked diary
 * lock it themselves.
 */
async function protect(pin = '1234'): Promise<string> {
  const { record, recoveryCode } = await createVault(pin)
  await diaryService.encryptAll(record)
  return recoveryCode
}

/**
 * Without an id a new row is made, with one that row is overwritten. The vault flag follows the
 * held key, so the same call stores clear text before protection and sealed text after it.
 */
const write = (content: string, id?: string) =>
  diaryService.save(
    { ...(id && { id }), content, title: `${secret} title`, tags: [`${secret}tag`], emotions: ['calm'] },
    { vault: isVaultUnlocked() },
  )

/**
 * Sorted so that tests need not know the order of the list. An entry that cannot be opened counts
 * as an empty string.
 */
const contents = async () => (await diaryService.getAll()).map(({ content }) => content).sort()

test('no word of a protected diary is left in the data folder', async () => {
  // Lengths vary widely: n = 24 repeats the phrase 888 times, n = 25 only 25 times.
  for (let n = 0; n < 120; n += 1) await write(`<p>${secret} ${n} ${'and so on '.repeat((n * 37) % 900)}</p>`)
  const kept = await diaryService.getAll()
  for (const { id } of kept.slice(0, 30)) await diaryService.delete(id)
  // Proves that the search finds the words while they are in the clear; otherwise the false
  // results below would mean nothing.
  expect(isOnDisk(secret)).toBe(true)

  const before = await contents()
  await protect()
  expect(isOnDisk(secret)).toBe(false)
  expect(await contents()).toEqual(before)

  await write(`<p>${secret} later</p>`)
  await write(`<p>${secret} changed</p>`, kept.at(-1)!.id)
  expect(isOnDisk(secret)).toBe(false)
  // DISTINCT folds equal rows together, so a single row of nulls shows that no entry keeps private
  // text in these columns.
  expect(
    await store.query('SELECT DISTINCT title, content, prompt, emotions, tags, stickers FROM diary_entries'),
  ).toEqual([{ title: null, content: null, prompt: null, emotions: null, tags: null, stickers: null }])
})

test('every entry survives a wrong PIN, a changed PIN and a forgotten one', async () => {
  await write('<p>one</p>')
  const code = await protect('0042')
  lockVault()
  const vault = async () => (await diaryService.getVault())!
  // '00042' equals '0042' as a number, so this also holds PINs to being compared as text.
  for (const wrong of ['0043', '00042', '']) expect(await unlockVault(await vault(), wrong)).toBe(false)
  // The word count stays readable without the key, while the content comes back empty.
  expect(await diaryService.getAll()).toMatchObject([
    { locked: true, broken: false, content: '', word_count: 1 },
  ])

  expect(await unlockVault(await vault(), '0042')).toBe(true)
  // Needs the vault unlocked, since only the new PIN is passed. The entries are not rewritten, yet
  // both open with '77777' below.
  await diaryService.updateVault(await rewrapVaultPin('77777'))
  await write('<p>two</p>')
  lockVault()
  expect(await unlockVault(await vault(), '0042')).toBe(false)
  expect(await unlockVault(await vault(), '77777')).toBe(true)
  expect(await contents()).toEqual(['<p>one</p>', '<p>two</p>'])

  lockVault()
  expect(await recoverVault(await vault(), 'AAAA-BBBB-CCCC-DDDD-EEEE', '1111')).toBe(null)
  // The code is accepted in lower case, with blanks for dashes and one in front.
  const typed = ` ${code.toLowerCase().replaceAll('-', ' ')}`
  await diaryService.updateVault((await recoverVault(await vault(), typed, '1111'))!)
  lockVault()
  expect(await unlockVault(await vault(), '1111')).toBe(true)
  expect(await contents()).toEqual(['<p>one</p>', '<p>two</p>'])
  // A reset does not use the code up: it still opens the vault afterwards.
  expect(await recoverVault(await vault(), code, '2222')).not.toBe(null)
})

test('a vault replaced from outside is never written against', async () => {
  const id = await write('<p>ours</p>')
  await protect('1234')
  const ours = (await diaryService.getVault())!
  // Made while our key is held, to be offered later, when the row on disk is already another
  // vault's.
  const heldWrap = await rewrapVaultPin('9999')
  const other = await createVault('5678')
  // Making the other vault replaced the held key, so ours has to be unlocked again before the
  // swap.
  await unlockVault(ours, '1234')
  await store.query('UPDATE diary_vault SET salt_rec = ?, wrapped_rec = ?, salt_pin = ?, wrapped_pin = ?', [
    other.record.salt_rec,
    other.record.wrapped_rec,
    other.record.salt_pin,
    other.record.wrapped_pin,
  ])

  const changed = { code: 'DIARY_VAULT_CHANGED' }
  const rows = await store.query('SELECT * FROM diary_entries')
  vi.spyOn(console, 'error').mockReturnValue()
  await expect(write('<p>lost?</p>')).rejects.toMatchObject(changed)
  await expect(write('<p>lost?</p>', id)).rejects.toMatchObject(changed)
  await expect(diaryService.updateVault(heldWrap)).rejects.toMatchObject(changed)
  await expect(diaryService.decryptAll()).rejects.toMatchObject(changed)
  await expect(diaryService.save({ content: 'clear' }, { vault: false })).rejects.toMatchObject(changed)
  // Answers false where the calls above reject, and writes nothing either.
  expect(await diaryService.addIfOpen({ content: 'clear' })).toBe(false)
  expect(await store.query('SELECT * FROM diary_entries')).toEqual(rows)
  expect(await unlockVault((await diaryService.getVault())!, '5678')).toBe(true)
  // Broken and not merely locked: a key is held, but the entry was sealed with another one.
  expect(await diaryService.getAll()).toMatchObject([{ locked: true, broken: true }])
  await expect(write('<p>over it</p>', id)).rejects.toMatchObject({ code: 'DIARY_LOCKED_ENTRY' })
  await expect(diaryService.delete(id)).rejects.toMatchObject({ code: 'DIARY_LOCKED_ENTRY' })
  await expect(diaryService.decryptAll()).rejects.toThrow('Unlock first')
  expect(await store.query('SELECT * FROM diary_entries')).toEqual(rows)
})

test('taking over the vault of another PC keeps every entry readable', async () => {
  const other = await createVault('5678')
  await store.query(
    `INSERT INTO diary_vault (id, salt_pin, wrapped_pin, salt_rec, wrapped_rec) VALUES ('x', ?, ?, ?, ?)`,
    [other.record.salt_pin, other.record.wrapped_pin, other.record.salt_rec, other.record.wrapped_rec],
  )
  // Sealed with the other vault's key, which is still held; removing the vault row then leaves an
  // entry that our own vault cannot open.
  await write('<p>theirs</p>')
  await store.query('DELETE FROM diary_vault')
  lockVault()
  await write('<p>ours</p>')
  await protect('1234')

  // A wrong PIN changes nothing: their entry still reads as empty, ours stays readable.
  expect(await diaryService.adoptSyncedVault(other.record, '1234')).toBe(false)
  expect(await contents()).toEqual(['', '<p>ours</p>'])
  expect(await diaryService.adoptSyncedVault(other.record, '5678')).toBe(true)
  expect(await contents()).toEqual(['<p>ours</p>', '<p>theirs</p>'])
  lockVault()
  expect(await unlockVault((await diaryService.getVault())!, '5678')).toBe(true)
  expect(await contents()).toEqual(['<p>ours</p>', '<p>theirs</p>'])
})

test('protecting and unprotecting happen whole or not at all', async () => {
  for (const text of ['a', 'b', 'c']) await write(text)
  const clear = await store.query('SELECT * FROM diary_entries ORDER BY id')
  // Fails the storing of the vault row, so the entries must come out exactly as they were.
  let works = store.failWhen((sql) => /INTO diary_vault\s+\(id, salt_pin/.test(sql))
  await expect(protect()).rejects.toThrow('disk is full')
  expect(await store.query('SELECT * FROM diary_entries ORDER BY id')).toEqual(clear)
  works()

  // The failed attempt left a key held for a vault that was never stored.
  lockVault()
  await protect()
  const sealed = await store.query('SELECT * FROM diary_entries ORDER BY id')
  // Fails the removal of the vault, after which the rows must still be sealed.
  works = store.failWhen((sql) => sql === 'DELETE FROM diary_vault')
  await expect(diaryService.decryptAll()).rejects.toThrow('disk is full')
  expect(await store.query('SELECT * FROM diary_entries ORDER BY id')).toEqual(sealed)
  works()
  await diaryService.decryptAll()
  expect(await diaryService.getVault()).toBe(null)
  expect(await contents()).toEqual(['a', 'b', 'c'])
})
