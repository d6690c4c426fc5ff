import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import type { RestoreRequest, Song } from '@bridge/appBridge.ts'
import { backupData, restoreData } from './backupFiles.ts'
import { DatabaseManager } from './database/DatabaseManager.ts'
import { waitingPageValues } from './database/pageValues.ts'
import { safetyCopies } from './database/safetyCopies.ts'
import { openStore, testFolder } from './database/testStore.ts'
import type { Shell } from './shell/Shell.ts'
import { clearUnfinished, NewFile, writeWholeFile } from './wholeFile.ts'

const shellWith = (path: string) =>
  ({ saveDialog: async () => path, openDialog: async () => path }) as unknown as Shell

/** Plays the page: answers each song with what `reply` makes of it. */
async function played<Asked, Answer, Reply>(
  work: AsyncGenerator<Asked, Answer, Reply>,
  reply: (asked: Asked) => Reply,
): Promise<Answer> {
  // The first call has no reply to bring, as nothing has been asked yet. Later ones hand the reply
  // to the yield that waits for it, and the value that comes with done is the result.
  let step = await work.next()
  while (!step.done) step = await work.next(reply(step.value))
  return step.value
}

const restore = (store: DatabaseManager, path: string, request?: RestoreRequest, keeps = true) => {
  const songs: Song[] = []
  const work = restoreData(shellWith(path), store, null, request)
  // push answers the new length, which is above zero, so the reply is simply keeps: every song is
  // noted, and false plays a page that could not store it.
  return played(work, (song) => songs.push(song) > 0 && keeps).then((answer) => ({ answer, songs }))
}

/**
 * The content tells the songs apart: a becomes aaaaa, in base64 YWFhYWE=.
 */
const songOf = (id: string) => `data:audio/mpeg;base64,${Buffer.from(id.repeat(5)).toString('base64')}`
/**
 * The quotes in the name are escaped in this text, and once more when the text itself becomes a
 * string in the backup file.
 */
const settings = (...tracks: [id: string, src: string][]) =>
  JSON.stringify({ volume: 1, playlist: tracks.map(([id, src]) => ({ id, name: `"${id}"`, src })) })

async function withNotes(...titles: readonly string[]): Promise<DatabaseManager> {
  const store = await openStore()
  for (const title of titles) await store.query('INSERT INTO notes (id, title) VALUES (?, ?)', [title, title])
  return store
}
const notesOf = (store: DatabaseManager) => store._all('SELECT title FROM notes').map(({ title }) => title)

test('a backup carries the songs, and gives them back one by one', async () => {
  const path = join(testFolder(), 'backup.json')
  // One song that the page keeps, one for which it will answer null, and one that lies in the
  // settings themselves.
  const local = {
    theme: 'dark',
    'app-settings': settings(['a', 'kept-track:a'], ['gone', 'kept-track:gone'], ['b', songOf('b')]),
  }
  const answer = await played(
    backupData(shellWith(path), await withNotes('“One”'), null, '1.0', { local }),
    (id) => (id === 'gone' ? null : songOf(id)),
  )
  expect(answer).toMatchObject({ saved: true, rows: 1, missing: [] })
  // As every version reads it.
  const file = JSON.parse(readFileSync(path, 'utf8')) as { tables: object; local: object }
  // Compares the order of the keys as well: the tables come before the page values.
  expect(Object.keys(file)).toEqual(['app', 'format', 'appVersion', 'createdAt', 'tables', 'local'])
  expect(file).toMatchObject({
    app: 'pellmora',
    format: 1,
    tables: { notes: [{ title: '“One”' }], tasks: [] },
  })
  // The song without an answer has left the playlist; the other two carry their data.
  expect(file.local).toEqual({
    theme: 'dark',
    'app-settings': settings(['a', songOf('a')], ['b', songOf('b')]),
  })

  // A text editor has put its invisible mark before it.
  writeFileSync(path, `\ufeff${readFileSync(path, 'utf8')}`)
  const store = await withNotes('Later')
  const { answer: back, songs } = await restore(store, path)
  // Both songs went to the page, also b, which was never kept there before, and the settings now
  // only refer to them.
  const values = { theme: 'dark', 'app-settings': settings(['a', 'kept-track:a'], ['b', 'kept-track:b']) }
  expect(back).toMatchObject({ restored: true, rows: 1, local: values })
  expect(songs).toEqual(['a', 'b'].map((id) => ({ id, src: songOf(id) })))
  // A restore replaces the notes and does not add to them: Later is gone.
  expect(notesOf(store)).toEqual(['“One”'])
  // For a page that is killed before it has taken them.
  expect(waitingPageValues(store)).toEqual(values)
})

test.each([
  '{"playlist":[], "volume":1}',
  '{"playlist":[{"id":"builtin:rain"},{"id":"a","src":"https://songs/a.mp3"}], "volume":1}',
  '{"volume":1, "playl',
  'null',
])('settings without own songs are copied as they stand: %s', async (text) => {
  const path = join(testFolder(), 'backup.json')
  const local = { 'app-settings': text, theme: 'dark' }
  const store = await withNotes('One')
  await played(backupData(shellWith(path), store, null, '1.0', { local }), () => null)
  // The settings are compared as text. Parsing and writing them anew would lose the space before
  // "volume" and fail on the text that breaks off.
  expect(JSON.parse(readFileSync(path, 'utf8'))).toMatchObject({ local })
  expect((await restore(store, path, { local })).answer).toMatchObject({ restored: true, local })
  // The restore has first put aside what was there.
  expect(safetyCopies(store.storageInfo().folder)).toHaveLength(1)
})

const foreign = 'This file is not a Pellmora backup.'
const note = { id: 'n', title: 'New' }
// An object is written as JSON, a string as it stands, for files that break off. Cutting six
// characters takes away :1}"}} and so ends the file inside the settings text. The last column is a
// part of the expected message.
test.each([
  ['of another program', { version: '2.0.0', tasks: [{ id: 1, title: 'Buy' }] }, foreign],
  ['with rows of another program', { tasks: [{ id: 1, title: 'Buy', due: null, tags: 'x' }] }, foreign],
  ['marked by another program', { app: 'other', tables: { notes: [note] } }, foreign],
  [
    'of a newer version',
    { app: 'pellmora', format: 2, tables: { notes: [note] } },
    'made by a newer version',
  ],
  ['that ends too early', '{"tables":{"notes":[{"id":"n","title":"New"}],"tasks":[', 'could not be read'],
  [
    'that ends within the settings',
    JSON.stringify({ tables: { notes: [note] }, local: { 'app-settings': '{"volume":1}' } }).slice(0, -6),
    'could not be read',
  ],
  ['with a row twice', { tables: { notes: [note, note] } }, 'the same entry twice'],
  [
    'whose songs find no room',
    { tables: { notes: [note] }, local: { 'app-settings': settings(['a', songOf('a')]) } },
    'not enough room',
  ],
])('a file %s changes nothing', async (_what, content, reason) => {
  vi.spyOn(console, 'error').mockReturnValue()
  const path = join(testFolder(), 'other.json')
  writeFileSync(path, typeof content === 'string' ? content : JSON.stringify(content))
  const store = await withNotes('Mine')
  const refused = { restored: false, error: expect.stringContaining(reason) }
  // The page refuses songs here, which matters to the last case only, as no other file has any.
  expect((await restore(store, path, {}, false)).answer).toEqual(refused)
  expect([notesOf(store), waitingPageValues(store)]).toEqual([['Mine'], null])

  const folder = testFolder()
  // The same files once more, now over a database that cannot be read. Its failed init is
  // swallowed, and a refused restore must leave the store marked as damaged.
  writeFileSync(join(folder, 'productivity.db'), 'damaged '.repeat(1000))
  const damaged = new DatabaseManager({ folder })
  await damaged.init().catch(() => {})
  expect((await restore(damaged, path, {}, false)).answer).toEqual(refused)
  expect(damaged.trouble).toBe('damaged')
})

test('after wrong restores, also of larger backups, the way back leads to everything, page storage included', async () => {
  const path = join(testFolder(), 'wrong.json')
  const others = ['Theirs', 'Theirs too', 'And this']
  // Three notes against the two of the store, so that copies of the wrong data are larger than the
  // copy worth keeping.
  writeFileSync(path, JSON.stringify({ tables: { notes: others.map((id) => ({ id, title: id })) } }))
  const store = await withNotes('One', 'Two')
  const local = { theme: 'light', 'app-settings': settings(['mine', 'kept-track:mine']) }
  for (const values of [local, {}, {}]) await restore(store, path, { local: values })
  const { folder } = store.storageInfo()
  // The newest copy comes first, so the last one dates from before the first wrong restore.
  const first = safetyCopies(folder).at(-1)!
  expect(first).toMatchObject({ rows: 2, songs: ['mine'] })
  // The request names the copy to read, so the path from the dialog stays empty.
  const { answer } = await restore(store, '', { copy: first.file })
  expect(answer).toMatchObject({ restored: true, rows: 2, local })
  expect(notesOf(store)).toEqual(['One', 'Two'])

  for (let more = 0; more < 8; more++) await restore(store, path)
  // Twelve restores have run by now, three, one and eight, and ten copies are left. The very first
  // is still among them, so age alone does not decide which ones go.
  const left = safetyCopies(folder)
  expect([left.length, left.some(({ file }) => file === first.file)]).toEqual([10, true])
})

test('rows of the first backups are brought up to date', async () => {
  const path = join(testFolder(), 'first.json')
  const at = '2024-05-01T08:00:00.000Z'
  const task = { id: 't', title: 'Dentist', category: 'Event', due_at: at, created_at: at }
  // Somebody has worked on the file.
  const odd = { title: 'Odd', created_at: at, id: 'o', a: 1, b: 2, c: 3, d: 4 }
  const diary_entries = [{ id: 'd', title: 'Day', mood: 'happy', created_at: at }]
  // The first backups have their tables at the top level and carry neither app nor format.
  writeFileSync(path, JSON.stringify({ alarms: [], tasks: [task, odd], diary_entries }))
  const store = await openStore()
  // All three rows count, also Odd with its four unknown columns and its id after the date. The
  // file has no page values, hence null.
  expect((await restore(store, path)).answer).toMatchObject({ restored: true, rows: 3, local: null })
  // The task of category Event has become an event; the other one has not.
  expect(store._all('SELECT title FROM events')).toEqual([{ title: 'Dentist' }])
  // The word happy has turned into the score 4, and an entry without a type is a free one.
  expect(store._all('SELECT mood_score, entry_type FROM diary_entries')).toEqual([
    { mood_score: 4, entry_type: 'free' },
  ])
})

test('a backup that fails says why and leaves the earlier file alone', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const folder = testFolder()
  const store = await withNotes('One')
  const into = (path: string) => played(backupData(shellWith(path), store, null, '1.0'), () => null)
  expect(await into(join(folder, 'gone', 'backup.json'))).toEqual({
    saved: false,
    error: 'That folder is not there any more.',
  })
  const earlier = join(folder, 'backup.json')
  writeFileSync(earlier, 'earlier')
  const local = { 'app-settings': settings(['a', 'kept-track:a']) }
  const work = backupData(shellWith(earlier), store, null, '1.0', { local })
  // Runs up to the question for song a and stops there, with the new file begun beside the earlier
  // one.
  await work.next()
  expect(readdirSync(folder)).toHaveLength(2)
  // The page was reloaded.
  await work.return(undefined as never)
  // Ending the generator early makes it clean up: its own file is gone and the earlier one still
  // has its content.
  expect([readdirSync(folder), readFileSync(earlier, 'utf8')]).toEqual([['backup.json'], 'earlier'])
})

test('what a kill has left half written goes at the next start, wherever it lies', async () => {
  const [userData, elsewhere] = [testFolder(), testFolder()]
  clearUnfinished(userData)
  for (const folder of [userData, elsewhere]) new NewFile(join(folder, 'a.json')).write('half')
  writeFileSync(join(elsewhere, 'mine.tmp'), '')
  clearUnfinished(userData)
  // Only userData was named, yet the half file in the other folder is gone too. mine.tmp stays, as
  // an ending alone does not make a file ours to delete.
  expect([readdirSync(userData), readdirSync(elsewhere)]).toEqual([['unfinished'], ['mine.tmp']])
  await writeWholeFile(join(elsewhere, 'b.json'), 'whole')
  // A write that was completed leaves nothing behind to clear.
  expect(readdirSync(join(userData, 'unfinished'))).toEqual([])
})
