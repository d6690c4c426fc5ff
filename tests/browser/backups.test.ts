import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { openSettings, press } from './cloudPc.ts'
import { launchApp, removeFolder, type RunningApp } from './launchApp.ts'

const folder = mkdtempSync(join(tmpdir(), 'pellmora-backups-'))
const userData = join(folder, 'data')
const file = join(folder, 'backup.json')
afterAll(() => removeFolder(folder))

const choose = ({ page }: RunningApp) =>
  page.evaluate((path) => window.AppBridge!.invoke('test-dialog-answer', path), file)
const run = ({ page }: RunningApp, sql: string) =>
  page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)

/** The size of each of the user's songs, and how loud the settings are, as the page finds them. */
const musicOf = ({ page }: RunningApp) =>
  page.evaluate(async () => {
    const files = await new Promise<Blob[]>((resolve) => {
      indexedDB.open('pellmora-music').onsuccess = ({ target }) => {
        const { result } = target as IDBOpenDBRequest
        result.transaction('tracks').objectStore('tracks').getAll().onsuccess = (got) =>
          resolve((got.target as IDBRequest<Blob[]>).result)
        result.close()
      }
    })
    const { playlist, soundVolume } = JSON.parse(localStorage.getItem('app-settings')!) as {
      playlist: unknown[]
      soundVolume: number
    }
    return { songs: files.map(({ size }) => size), listed: playlist.length, soundVolume }
  })

const songs = 3
const size = 2_000_000

test('a restore brings back rows, settings and music together, also over a kill in the middle', async () => {
  let app = await launchApp({ userData })
  onTestFinished(() => app.close())
  await run(app, "INSERT INTO notes (id, title) VALUES ('n', 'Kept')")
  await app.page.evaluate(
    async (count, length) => {
      const playlist = Array.from({ length: count }, (_, place) => ({
        id: `song${place}`,
        name: `Song ${place}`,
        src: `kept-track:song${place}`,
        type: 'file',
      }))
      await new Promise<void>((resolve) => {
        const opening = indexedDB.open('pellmora-music', 1)
        opening.onupgradeneeded = () => opening.result.createObjectStore('tracks')
        opening.onsuccess = () => {
          const change = opening.result.transaction('tracks', 'readwrite')
          for (const { id } of playlist)
            change.objectStore('tracks').put(new Blob([new Uint8Array(length)], { type: 'audio/mpeg' }), id)
          change.oncomplete = () => resolve()
          opening.result.close()
        }
      })
      localStorage.setItem('app-settings', JSON.stringify({ soundVolume: 0.25, playlist }))
    },
    songs,
    size,
  )
  await app.page.reload()
  const whole = { songs: Array(songs).fill(size), listed: songs, soundVolume: 0.25 }
  expect(await musicOf(app)).toEqual(whole)
  await openSettings(app, 'data')
  await choose(app)
  await press(app, 'Back up to a file')
  await app.page.waitForSelector('::-p-text(Backup saved)')

  await run(app, "UPDATE notes SET title = 'Lost'")
  await app.page.evaluate(() =>
    localStorage.setItem('app-settings', JSON.stringify({ soundVolume: 1, playlist: [] })),
  )
  await app.page.reload()
  await expect.poll(() => musicOf(app)).toEqual({ songs: [], listed: 0, soundVolume: 1 })
  await openSettings(app, 'data')
  await choose(app)
  await press(app, 'Restore from a file')
  await Promise.all([app.page.waitForNavigation(), press(app, 'Choose a backup file')])
  expect(await musicOf(app)).toEqual(whole)
  expect(await run(app, 'SELECT title FROM notes')).toEqual([{ title: 'Kept' }])

  // Back to before the restore. The music stays within reach.
  await openSettings(app, 'data')
  await press(app, 'Go back to it')
  await Promise.all([app.page.waitForNavigation(), press(app, 'Go back')])
  expect(await musicOf(app)).toEqual({ ...whole, listed: 0, soundVolume: 1 })
  expect(await run(app, 'SELECT title FROM notes')).toEqual([{ title: 'Lost' }])

  await choose(app)
  // The rows are restored, and the page never gets to its own part.
  await app.page.evaluate(async () => {
    let answer = await window.AppBridge!.restoreData({})
    while (!answer.restored && answer.song) answer = await window.AppBridge!.restoreData({ reply: true })
  })
  process.kill(app.processId, 'SIGKILL')
  await app.close()
  app = await launchApp({ userData })
  expect(await musicOf(app)).toEqual(whole)
  expect(await run(app, 'SELECT title FROM notes')).toEqual([{ title: 'Kept' }])
})
