import { readdirSync, readFileSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { beforeEach, expect, test, vi } from 'vitest'
import { safetyCopies } from '../../../app/database/safetyCopies.ts'
import { testFolder } from '../../../app/database/testStore.ts'
import { openPageDatabase, type PageDatabase } from '../../../tests/pageDatabase.ts'
import * as toasts from '@/ui/toasts/toastSink.ts'
import { decryptEntryPayload, lockVault, unlockVault, type VaultRecord } from '../vaultCrypto.ts'
import { createDiaryStore, type DiaryStore } from './diaryStore.ts'

const secret = 'under the third plum tree '
const toast = vi.fn()

let folder: string
let pages: PageDatabase
let diary: DiaryStore
beforeEach(async () => {
  vi.stubGlobal('window', new EventTarget())
  vi.spyOn(toasts, 'toastSink').mockReturnValue(toast.mockReset())
  lockVault()
  folder = testFolder()
  pages = await openPageDatabase(folder)
  diary = createDiaryStore()
})

const copyPath = () => join(folder, 'productivity.before-restore.db')
const filesWith = (words: string) =>
  readdirSync(folder).filter((name) => readFileSync(join(folder, name)).includes(words))

function inCopy<T>(sql: string): T[] {
  const copy = new Database(copyPath(), { readonly: true })
  try {
    return copy.prepare<[], T>(sql).all()
  } finally {
    copy.close()
  }
}

/** The entry is then only in the copy. */
async function writeAndRestore(): Promise<void> {
  await pages.query("INSERT INTO notes (id, title) VALUES ('n', 'Kept')")
  await pages.query("INSERT INTO diary_entries (id, title, content) VALUES ('d', 'Plums', ?)", [
    secret.repeat(500),
  ])
  pages.store.importAll({ notes: [], diary_entries: [] })
  await diary.loadDiary()
}

test('protecting locks the copy from before a restore, which loses nothing and follows a new PIN', async () => {
  await writeAndRestore()
  expect(filesWith(secret)).toEqual(['productivity.before-restore.db'])
  const march = new Date('2026-03-01T10:00:00.000Z')
  utimesSync(copyPath(), march, march)
  await diary.protectDiary('1234')
  expect(filesWith(secret)).toEqual([])
  expect(safetyCopies(folder)[0]!.at).toBe(march.toISOString())
  await diary.changePin('5678')
  lockVault()

  const [vault] = inCopy<VaultRecord>('SELECT * FROM diary_vault')
  expect(await unlockVault(vault!, '1234')).toBe(false)
  expect(await unlockVault(vault!, '5678')).toBe(true)
  const [entry] = inCopy<{ cipher: string }>('SELECT cipher FROM diary_entries')
  expect(await decryptEntryPayload(entry!.cipher)).toMatchObject({
    title: 'Plums',
    content: secret.repeat(500),
  })
  expect(inCopy('SELECT title FROM notes')).toEqual([{ title: 'Kept' }])
})

test('a copy that cannot be locked stays, is named, and is locked at the next start', async () => {
  await writeAndRestore()
  const { sealOldDiary } = window.AppBridge!
  window.AppBridge!.sealOldDiary = () => Promise.reject(new Error('The disk is full'))
  await diary.protectDiary('1234')
  expect(toast).toHaveBeenCalledWith(expect.stringContaining('productivity.before-restore.db'), 'error')
  expect(inCopy('SELECT title FROM diary_entries')).toEqual([{ title: 'Plums' }])

  window.AppBridge!.sealOldDiary = sealOldDiary
  await createDiaryStore().loadDiary()
  expect(filesWith(secret)).toEqual([])
})

test('a copy with a vault of its own keeps it; one that is damaged is named', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  await diary.loadDiary()
  await diary.protectDiary('1234')
  const before = (await pages.query<VaultRecord>('SELECT * FROM diary_vault'))[0]!
  pages.store.importAll({ diary_vault: [] })
  lockVault()
  writeFileSync(join(folder, 'productivity.damaged-2026-01-02T03-04-05.db'), secret.repeat(100))
  diary = createDiaryStore()
  await diary.loadDiary()
  await diary.protectDiary('5678')
  expect(inCopy('SELECT wrapped_rec FROM diary_vault')).toEqual([{ wrapped_rec: before.wrapped_rec }])
  expect(toast).toHaveBeenCalledWith(expect.stringContaining('damaged-2026'), 'error')
})
