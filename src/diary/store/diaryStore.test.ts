import { beforeEach, expect, test, vi } from 'vitest'
import { syncOff, type SyncStatus } from '@bridge/status.ts'
import { openPageDatabase, type PageDatabase } from '../../../tests/pageDatabase.ts'
import { seededRandom } from '@/random/seeded.ts'
import { hasUnsavedWords } from '@/store/autosave.ts'
import { diaryService } from '../diaryService.ts'
import { createVault, lockVault, unlockVault } from '../vaultCrypto.ts'
import { createDiaryStore, type DiaryStore } from './diaryStore.ts'

let store: PageDatabase
let diary: DiaryStore
beforeEach(async () => {
  vi.stubGlobal('window', new EventTarget())
  lockVault()
  store = await openPageDatabase()
  diary = createDiaryStore()
  await diary.loadDiary()
})

const stored = async () => (await diaryService.getAll()).map(({ content }) => content).sort()
const open = () => diary.state.getState()
const fullDisk = () => store.failWhen((sql) => /diary_entries/.test(sql) && !sql.startsWith('SELECT'))

test('untouched entries go when the user moves on, touched ones stay', async () => {
  await diary.startEntry('gratitude')
  await diary.startEntry('gratitude')
  expect(open().entries).toHaveLength(1)
  diary.patchEntry({ tags: ['rest'] })
  await diary.startEntry('free')
  diary.patchEntry({ content: '<figure data-sketch="1"><img src="data:image/png;base64,AA"></figure>' })
  await diary.startEntry('evening', '2024-01-02')
  await diary.openEntry(open().entries[0]!.id)
  expect((await diaryService.getAll()).map(({ entry_type }) => entry_type).sort()).toEqual([
    'free',
    'gratitude',
  ])
})

test('an untouched entry that is opened again before it is gone stays, with every word', async () => {
  await diary.startEntry('free')
  diary.patchEntry({ content: 'first' })
  await diary.startEntry('free')
  const { id } = open().entry!
  const leaving = diary.openEntry(open().entries.find((entry) => entry.id !== id)!.id)
  await diary.openEntry(id)
  diary.patchEntry({ content: 'second thoughts' })
  await leaving
  await diary.flushSave()
  expect(await stored()).toEqual(['first', 'second thoughts'])
})

test('a new entry takes words before it is on the disk', async () => {
  const started = diary.startEntry('free')
  diary.patchEntry({ content: 'first words' })
  await started
  await diary.flushSave()
  expect(await stored()).toEqual(['first words'])
})

test('words typed into a new entry that the disk refuses are kept like any others', async () => {
  const works = fullDisk()
  const started = diary.startEntry('gratitude')
  diary.typeBody(() => 'first words')
  expect(await started).toBe(true)
  expect(open().text.read()).toBe('first words')
  works()
  await diary.flushSave()
  expect(await diaryService.getAll()).toMatchObject([{ entry_type: 'gratitude', content: 'first words' }])
})

test('words that a full disk refuses are kept and written later', async () => {
  await diary.startEntry('free')
  const works = fullDisk()
  diary.patchEntry({ content: 'first' })
  expect(await diary.flushSave()).toBe(false)
  diary.patchEntry({ content: 'first and second' })
  expect(await diary.startEntry('free')).toBe(false)
  diary.typeBody(() => 'first and second')
  expect(await diary.readAll()).toMatchObject([{ content: 'first and second' }])
  expect(open()).toMatchObject({ status: 'failed', entry: { content: 'first and second' } })
  works()
  expect(await diary.flushSave()).toBe(true)
  expect(open().status).toBe('saved')
  expect(await stored()).toEqual(['first and second'])
})

test('locking never waits for a disk, and loses nothing', async () => {
  await diary.startEntry('free')
  diary.patchEntry({ content: 'before' })
  await diary.protectDiary('1234')
  const works = fullDisk()
  diary.patchEntry({ content: 'while the disk is full' })
  await diary.lockDiary()
  expect(open()).toMatchObject({ isOpen: false, entries: [], entry: null })
  // A window that closes now asks first.
  expect(hasUnsavedWords()).toBe(true)
  expect(await diary.unlock('9999')).toBe(false)
  works()
  expect(await diary.unlock('1234')).toBe(true)
  expect(open().entries).toMatchObject([{ content: 'while the disk is full', locked: false }])
  await diary.openEntry(open().entries[0]!.id)
  diary.typeBody(() => {
    throw new Error('The editor is gone')
  })
  await diary.lockDiary()
  expect(open().isOpen).toBe(false)
  await diary.unlock('1234')
  expect(await stored()).toEqual(['while the disk is full'])
  expect(hasUnsavedWords()).toBe(false)
})

test('while the disk stays full, the last words of every entry are shown and kept', async () => {
  await diary.startEntry('free', '2024-01-02')
  diary.patchEntry({ content: 'a' })
  await diary.startEntry('free', '2024-01-01')
  diary.patchEntry({ content: 'b' })
  await diary.protectDiary('1234')
  const works = fullDisk()
  const [first, second] = open().entries.map(({ id }) => id)
  for (const [id, content] of [
    [second!, 'b, and more'],
    [first!, 'a, and more'],
  ] as const) {
    await diary.openEntry(id)
    diary.patchEntry({ content })
    await diary.lockDiary()
    await diary.unlock('1234')
  }
  expect(open().entries.map(({ content }) => content)).toEqual(['a, and more', 'b, and more'])
  works()
  await diary.openEntry(first!)
  diary.patchEntry({ content: `${open().entry!.content}, and the end` })
  await diary.lockDiary()
  await diary.unlock('1234')
  expect(await stored()).toEqual(['a, and more, and the end', 'b, and more'])
})

test('words that a full disk refused while locking outlive a restart, sealed, and never cover newer ones', async () => {
  const storage = new Map<string, string>()
  const localStorage = {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, text: string) => void storage.set(key, text),
  }
  Object.assign(window, { localStorage })
  await diary.startEntry('free')
  diary.patchEntry({ content: 'before' })
  await diary.protectDiary('1234')
  const works = fullDisk()
  diary.patchEntry({ content: 'the last words' })
  await diary.lockDiary()
  await diary.unlock('1234')
  await expect(diary.turnOffProtection()).rejects.toThrow('not saved')
  await diary.lockDiary()
  expect(JSON.stringify([...storage])).not.toContain('words')
  works()

  const restart = async () => {
    lockVault()
    diary = createDiaryStore()
    await diary.loadDiary()
    await diary.unlock('1234')
  }
  const unsaved = [...storage]
  await restart()
  expect(await stored()).toEqual(['the last words'])

  // Killed before the storage heard of it.
  for (const [key, text] of unsaved) storage.set(key, text)
  await restart()
  expect(await stored()).toEqual(['the last words'])

  await diary.openEntry(open().entries[0]!.id)
  diary.patchEntry({ content: 'newer words' })
  await diary.flushSave()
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
  await diary.startEntry('free')
  await diary.protectDiary('1234')
  diary.patchEntry({ content: 'typed under the old key' })
  await arrive()
  await diary.flushSave()
  expect(open()).toMatchObject({
    isOpen: false,
    notice: 'Your diary PIN changed on another device. Enter that PIN.',
  })
  expect(await diary.unlock('5678')).toBe(true)
  expect(await stored()).toEqual(['', 'typed under the old key'])
  lockVault()
  expect(await unlockVault((await diaryService.getVault())!, '5678')).toBe(true)
  expect(await stored()).toEqual(['', 'typed under the old key'])
})

test('words typed into an entry that another PC has locked meanwhile get an entry of their own', async () => {
  await diary.startEntry('free')
  diary.patchEntry({ content: 'mine' })
  await diary.protectDiary('1234')
  await store.query("UPDATE diary_entries SET cipher = 'AAAA.theirs'")
  diary.patchEntry({ content: 'mine, and more' })
  expect(await diary.flushSave()).toBe(true)
  expect(open().entries.map(({ content, locked }) => [content, locked])).toEqual([
    ['mine, and more', false],
    ['', true],
  ])
  expect(await store.query("SELECT id FROM diary_entries WHERE cipher = 'AAAA.theirs'")).toHaveLength(1)
  // The typing goes on there.
  expect(open().caretIn).toBe(open().entry!.id)
  expect(open().text.read()).toBe('mine, and more')
})

test('an unprotected entry in the works is protected under a vault that arrives', async () => {
  const { record } = await createVault('5678')
  lockVault()
  await diary.startEntry('free')
  diary.patchEntry({ content: 'in the open' })
  await store.query(
    `INSERT INTO diary_vault (id, salt_pin, wrapped_pin, salt_rec, wrapped_rec) VALUES ('vault', ?, ?, ?, ?)`,
    [record.salt_pin, record.wrapped_pin, record.salt_rec, record.wrapped_rec],
  )
  vi.spyOn(console, 'error').mockReturnValue()
  await diary.flushSave()
  expect(open().isOpen).toBe(false)
  expect(await diary.unlock('5678')).toBe(true)
  expect(await stored()).toEqual(['in the open'])
  expect(await store.query('SELECT content, encrypted FROM diary_entries')).toEqual([
    { content: null, encrypted: 1 },
  ])
})

test('a screen that is left and opened again shows what others wrote meanwhile', async () => {
  await diary.startEntry('free')
  diary.patchEntry({ content: 'mine' })
  const left = diary.leave()
  await diary.loadDiary()
  await left
  expect(open().entries).toMatchObject([{ content: 'mine' }])
  await diary.leave()
  expect(open()).toMatchObject({ entry: null, entries: [], loaded: false })
  await diaryService.addIfOpen({ content: 'theirs' })
  await diary.loadDiary()
  expect(open().entries).toHaveLength(2)
})

test('what another PC writes arrives while somebody types, and leaves the typing alone', async () => {
  const close = diary.open()
  await diary.startEntry('free', '2024-01-02')
  const { id } = open().entry!
  const pull = (row: object) => store.store.changes.applyRemote('diary_entries', [{ id, ...row }])
  const { text } = open()

  diary.typeBody(() => '<p>typing</p>')
  pull({ mood_score: 4, content: '<p>theirs</p>', updated_at: '2099-01-01T00:00:00.000Z' })
  pull({ id: 'b', content: '<p>another</p>', entry_date: '2024-01-01', updated_at: '2024-01-01' })
  await vi.waitFor(() => expect(open()).toMatchObject({ entries: { length: 2 }, entry: { mood_score: 4 } }))
  await diary.flushSave()
  await vi.waitFor(() => expect(open().entry!.updated_at > '2099-01-01T00:00:00.000Z').toBe(true))
  expect(open()).toMatchObject({ status: 'saved', entry: { mood_score: 4, content: '<p>typing</p>' } })
  expect(open().text).toBe(text)

  pull({ content: '<p>read elsewhere</p>', updated_at: '2099-02-01T00:00:00.000Z' })
  await vi.waitFor(() => expect(open().text).not.toBe(text))
  expect(open().text.read()).toBe('<p>read elsewhere</p>')

  diary.patchEntry({ title: 'My day' })
  store.store.changes.applyRemote('diary_entries', [], [{ id }, { id: 'b' }])
  await vi.waitFor(() => expect(open().entries).toHaveLength(1))
  await diary.flushSave()
  expect(await diaryService.getAll()).toMatchObject([
    { id, title: 'My day', content: '<p>read elsewhere</p>', mood_score: 4 },
  ])
  close()
})

test.each(['open', 'protected'])(
  'a save of an %s diary keeps what a pull brought a moment before',
  async (kind) => {
    await diary.startEntry('free')
    diary.patchEntry({ content: 'mine' })
    if (kind === 'protected') await diary.protectDiary('1234')
    const { id } = open().entry!
    const updated_at = '2099-01-01T00:00:00.000Z'
    store.store.changes.applyRemote('diary_entries', [{ id, mood_score: 4, updated_at }])
    diary.patchEntry({ tags: ['rest'] })
    await diary.flushSave()
    expect(await diaryService.getAll()).toMatchObject([{ content: 'mine', mood_score: 4, tags: ['rest'] }])
  },
)

test('whatever is written, locked, refused by the disk and pulled in whatever order, no word is lost or in the clear', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'warn').mockReturnValue()
  const random = seededRandom(5)
  const roll = (sides: number) => Math.floor(random() * sides)
  const words = new Map<string, string>()
  let close = diary.open()
  let isProtected = false
  let works = () => {}
  /** Holds what it began with and what was typed into it, until it is told of another text. */
  let editor = { id: '', text: open().text, content: '' }
  const say = async (word: string) => {
    if (!open().entry) await diary.startEntry('free')
    const { entry, text } = open()
    if (!entry) return
    const isThere = editor.id === entry.id && editor.text === text && roll(3) > 0
    const content = `${isThere ? editor.content : text.read()}${word} `
    editor = { id: entry.id, text, content }
    words.set(entry.id, `${words.get(entry.id) ?? ''}${word} `)
    if (roll(2)) diary.typeBody(() => content)
    else diary.patchEntry({ content })
  }
  const steps: readonly ((step: number) => unknown)[] = [
    (step) => say(`one${step}`),
    (step) => say(`two${step}`),
    () => diary.flushSave(),
    () => void diary.flushSave(),
    () => diary.startEntry('free'),
    () => {
      const { entries } = open()
      return entries.length > 0 && diary.openEntry(entries[roll(entries.length)]!.id)
    },
    async () => {
      await diary.lockDiary()
      if (isProtected) expect(await diary.unlock('1234')).toBe(true)
    },
    async () => {
      if (roll(4)) return
      await (isProtected ? diary.turnOffProtection() : diary.protectDiary('1234')).then(
        () => (isProtected = !isProtected),
        () => undefined,
      )
    },
    () => (works = fullDisk()),
    () => works(),
    () => works(),
    (step) =>
      store.store.changes.applyRemote('diary_entries', [
        { id: `pulled${step}`, content: '', encrypted: 0, updated_at: new Date().toISOString() },
      ]),
    async () => {
      close()
      close = diary.open()
      await diary.loadDiary()
    },
  ]
  for (let step = 0; step < 400; step += 1) {
    await steps[roll(steps.length)]!(step)
    for (const { id, content } of open().entry ? [open().entry!] : [])
      if (open().status === 'saved') expect(content).toBe(words.get(id) ?? '')
  }
  works()
  await diary.flushSave()
  await diary.loadDiary()
  const saved = new Map((await diaryService.getAll()).map(({ id, content }) => [id, content]))
  for (const [id, content] of words) expect(saved.get(id)).toBe(content)
  if (isProtected)
    expect(await store.query('SELECT id FROM diary_entries WHERE content IS NOT NULL')).toEqual([])
  close()
})

test('wrong PINs wait longer and longer; the right one counts again from the start', async () => {
  const clock = vi.spyOn(Date, 'now').mockReturnValue(1_000_000)
  await diary.protectDiary('1234')
  await diary.lockDiary()
  for (let tries = 1; tries < 5; tries += 1) expect(await diary.unlock('9999')).toBe(false)
  await expect(diary.unlock('9999')).rejects.toThrow("didn't work. Try again in 30 seconds")
  diary = createDiaryStore()
  await diary.loadDiary()
  await expect(diary.unlock('1234')).rejects.toThrow('Too many wrong PINs. Try again in 30 seconds.')
  clock.mockReturnValue(1_030_000)
  await expect(diary.unlock('9999')).rejects.toThrow('Try again in 1 minute.')
  clock.mockReturnValue(1_090_000)
  expect(await diary.unlock('1234')).toBe(true)
  await diary.lockDiary()
  expect(await diary.unlock('9999')).toBe(false)
})

test('readable entries that a pull brings to a protected diary are sealed after it, as no change of today', async () => {
  const listeners = new Set<(status: SyncStatus) => void>()
  let status: SyncStatus = { ...syncOff, state: 'syncing' }
  Object.assign(window.AppBridge!.sync, {
    status: async () => status,
    onStatus: (listener: (status: SyncStatus) => void) => {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
  })
  await diary.protectDiary('2468')
  const entry = { id: 'a', content: 'open', encrypted: 0, updated_at: '2026-03-01T08:00:00.000Z' }
  store.store.changes.applyRemote('diary_entries', [entry])
  await diary.loadDiary()
  const rows = () => store.query('SELECT id, content, encrypted, updated_at FROM diary_entries')
  expect(await rows()).toEqual([entry])

  status = { ...status, state: 'synced' }
  for (const listener of listeners) listener(status)
  await expect
    .poll(rows)
    .toEqual([{ id: 'a', content: null, encrypted: 1, updated_at: '2026-03-01T08:00:00.001Z' }])
})
