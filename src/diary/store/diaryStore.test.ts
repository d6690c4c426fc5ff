import { beforeEach, expect, test, vi } from 'vitest'
import { openPageDatabase, type PageDatabase } from '../../../tests/pageDatabase.ts'
import { diaryService } from '../diaryService.ts'
import { createVault, lockVault, unlockVault } from '../vaultCrypto.ts'
import { createDiaryStore, type DiaryStore } from './diaryStore.ts'

let store: PageDatabase
let desk: DiaryStore
beforeEach(async () => {
  vi.stubGlobal('window', new EventTarget())
  lockVault()
  store = await openPageDatabase()
  desk = createDiaryStore()
  await desk.loadDiary()
})

const stored = async () => (await diaryService.getAll()).map(({ content }) => content).sort()
const open = () => desk.state.getState()
const fullDisk = () => store.failWhen((sql) => /diary_entries/.test(sql) && !sql.startsWith('SELECT'))

test('untouched entries go when the user moves on, touched ones stay', async () => {
  await desk.startEntry('gratitude')
  await desk.startEntry('gratitude')
  expect(open().entries).toHaveLength(1)
  desk.patchEntry({ tags: ['rest'] })
  await desk.startEntry('free')
  desk.patchEntry({ content: '<figure data-sketch="1"><img src="data:image/png;base64,AA"></figure>' })
  await desk.startEntry('evening', '2024-01-02')
  await desk.openEntry(open().entries[0]!.id)
  expect((await diaryService.getAll()).map(({ entry_type }) => entry_type).sort()).toEqual([
    'free',
    'gratitude',
  ])
})

test('words that a full disk refuses are kept and written later', async () => {
  await desk.startEntry('free')
  const works = fullDisk()
  desk.patchEntry({ content: 'first' })
  expect(await desk.flushSave()).toBe(false)
  desk.patchEntry({ content: 'first and second' })
  expect(await desk.startEntry('free')).toBe(false)
  expect(open()).toMatchObject({ status: 'failed', entry: { content: 'first and second' } })
  works()
  expect(await desk.flushSave()).toBe(true)
  expect(open().status).toBe('saved')
  expect(await stored()).toEqual(['first and second'])
})

test('locking never waits for a disk, and loses nothing', async () => {
  await desk.startEntry('free')
  desk.patchEntry({ content: 'before' })
  await desk.protectDiary('1234')
  const works = fullDisk()
  desk.patchEntry({ content: 'while the disk is full' })
  await desk.lockDiary()
  expect(open()).toMatchObject({ isOpen: false, entries: [], entry: null })
  expect(await desk.unlock('9999')).toBe(false)
  works()
  expect(await desk.unlock('1234')).toBe(true)
  expect(open().entries).toMatchObject([{ content: 'while the disk is full', locked: false }])
  await desk.openEntry(open().entries[0]!.id)
  desk.typeBody(() => {
    throw new Error('The editor is gone')
  })
  await desk.lockDiary()
  expect(open().isOpen).toBe(false)
  await desk.unlock('1234')
  expect(await stored()).toEqual(['while the disk is full'])
})

test('while the disk stays full, the last words of every entry are shown and kept', async () => {
  await desk.startEntry('free', '2024-01-02')
  desk.patchEntry({ content: 'a' })
  await desk.startEntry('free', '2024-01-01')
  desk.patchEntry({ content: 'b' })
  await desk.protectDiary('1234')
  const works = fullDisk()
  const [first, second] = open().entries.map(({ id }) => id)
  for (const [id, content] of [
    [second!, 'b, and more'],
    [first!, 'a, and more'],
  ] as const) {
    await desk.openEntry(id)
    desk.patchEntry({ content })
    await desk.lockDiary()
    await desk.unlock('1234')
  }
  expect(open().entries.map(({ content }) => content)).toEqual(['a, and more', 'b, and more'])
  works()
  await desk.openEntry(first!)
  desk.patchEntry({ content: `${open().entry!.content}, and the end` })
  await desk.lockDiary()
  await desk.unlock('1234')
  expect(await stored()).toEqual(['a, and more, and the end', 'b, and more'])
})

test('words that a full disk refused while locking outlive a restart, sealed, and never cover newer ones', async () => {
  const storage = new Map<string, string>()
  const localStorage = {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, text: string) => void storage.set(key, text),
  }
  Object.assign(window, { localStorage })
  await desk.startEntry('free')
  desk.patchEntry({ content: 'before' })
  await desk.protectDiary('1234')
  const works = fullDisk()
  desk.patchEntry({ content: 'the last words' })
  await desk.lockDiary()
  await desk.unlock('1234')
  await expect(desk.turnOffProtection()).rejects.toThrow('not saved')
  await desk.lockDiary()
  expect(JSON.stringify([...storage])).not.toContain('words')
  works()

  const restart = async () => {
    lockVault()
    desk = createDiaryStore()
    await desk.loadDiary()
    await desk.unlock('1234')
  }
  const unsaved = [...storage]
  await restart()
  expect(await stored()).toEqual(['the last words'])

  // Killed before the storage heard of it.
  for (const [key, text] of unsaved) storage.set(key, text)
  await restart()
  expect(await stored()).toEqual(['the last words'])

  await desk.openEntry(open().entries[0]!.id)
  desk.patchEntry({ content: 'newer words' })
  await desk.flushSave()
  for (const [key, text] of unsaved) storage.set(key, text)
  await restart()
  expect(await stored()).toEqual(['newer words', 'the last words'])
})

test('a vault that arrives while somebody writes locks the diary and keeps the words', async () => {
  const theirs = await createVault('5678')
  lockVault()
  const arrive = () =>
    store.query(
      `INSERT OR REPLACE INTO diary_vault (id, salt_pin, wrapped_pin, salt_rec, wrapped_rec) VALUES ('vault', ?, ?, ?, ?)`,
      [theirs.record.salt_pin, theirs.record.wrapped_pin, theirs.record.salt_rec, theirs.record.wrapped_rec],
    )
  vi.spyOn(console, 'error').mockReturnValue()
  await desk.startEntry('free')
  await desk.protectDiary('1234')
  desk.patchEntry({ content: 'typed under the old key' })
  await arrive()
  await desk.flushSave()
  expect(open()).toMatchObject({
    isOpen: false,
    notice: 'Your diary PIN changed on another device. Enter that PIN.',
  })
  expect(await desk.unlock('5678')).toBe(true)
  expect(await stored()).toEqual(['', 'typed under the old key'])
  lockVault()
  expect(await unlockVault((await diaryService.getVault())!, '5678')).toBe(true)
  expect(await stored()).toEqual(['', 'typed under the old key'])
})

test('words typed into an entry that another PC has locked meanwhile get an entry of their own', async () => {
  await desk.startEntry('free')
  desk.patchEntry({ content: 'mine' })
  await desk.protectDiary('1234')
  await store.query("UPDATE diary_entries SET cipher = 'AAAA.theirs'")
  desk.patchEntry({ content: 'mine, and more' })
  expect(await desk.flushSave()).toBe(true)
  expect(open().entries.map(({ content, locked }) => [content, locked])).toEqual([
    ['mine, and more', false],
    ['', true],
  ])
  expect(await store.query("SELECT id FROM diary_entries WHERE cipher = 'AAAA.theirs'")).toHaveLength(1)
})

test('an unprotected entry in the works is protected under a vault that arrives', async () => {
  const { record } = await createVault('5678')
  lockVault()
  await desk.startEntry('free')
  desk.patchEntry({ content: 'in the open' })
  await store.query(
    `INSERT INTO diary_vault (id, salt_pin, wrapped_pin, salt_rec, wrapped_rec) VALUES ('vault', ?, ?, ?, ?)`,
    [record.salt_pin, record.wrapped_pin, record.salt_rec, record.wrapped_rec],
  )
  vi.spyOn(console, 'error').mockReturnValue()
  await desk.flushSave()
  expect(open().isOpen).toBe(false)
  expect(await desk.unlock('5678')).toBe(true)
  expect(await stored()).toEqual(['in the open'])
  expect(await store.query('SELECT content, encrypted FROM diary_entries')).toEqual([
    { content: null, encrypted: 1 },
  ])
})

test('a screen that is left and opened again shows what others wrote meanwhile', async () => {
  await desk.startEntry('free')
  desk.patchEntry({ content: 'mine' })
  const left = desk.leave()
  await desk.loadDiary()
  await left
  expect(open().entries).toMatchObject([{ content: 'mine' }])
  await desk.leave()
  expect(open()).toMatchObject({ entry: null, entries: [], loaded: false })
  await diaryService.addIfOpen({ content: 'theirs' })
  await desk.loadDiary()
  expect(open().entries).toHaveLength(2)
})
