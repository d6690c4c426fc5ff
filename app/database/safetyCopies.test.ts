import { copyFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { outlived, safetyCopies } from './safetyCopies.ts'
import { openStore, testFolder } from './testStore.ts'

const MINUTE = 60_000

/** From when on, how many backups are restored, and how many minutes apart. */
type Looking = readonly [from: string, backups: number, minutes: number]

/** Somebody takes their data home every evening. */
const carrying: Looking = ['2026-01-01T18:00Z', 60, 24 * 60]

test.each<[string, readonly Looking[], readonly Looking[]]>([
  [
    'in the evening, after midnight and on the next day',
    [],
    [
      ['2026-03-02T08:00Z', 1, 0],
      ['2026-03-02T20:00Z', 20, 5],
      ['2026-03-03T00:30Z', 7, 2],
      ['2026-03-03T19:00Z', 10, 10],
    ],
  ],
  ['with hours for each', [], [['2026-03-02T08:00Z', 20, 150]]],
  ['for a whole day', [carrying], [['2026-03-02T08:00Z', 200, 5]]],
  ['while the clock is years behind', [carrying], [['2010-01-01T00:00Z', 20, 5]]],
  [
    'while the clock is set right',
    [carrying],
    [
      ['2031-01-01T00:00Z', 1, 0],
      ['2026-03-02T20:00Z', 20, 5],
    ],
  ],
])('who looks through old backups %s finds again what stood there before', (_when, earlier, lookings) => {
  let copies: { at: string }[] = []
  for (const [from, backups, minutes] of [...earlier, ...lookings])
    for (let place = 0; place < backups; place++) {
      const now = Date.parse(from) + place * minutes * MINUTE
      const gone = outlived(
        copies.toSorted((one, other) => other.at.localeCompare(one.at)),
        now,
      )
      copies = [...copies.filter((copy) => !gone.includes(copy)), { at: new Date(now).toISOString() }]
    }
  const left = copies.map(({ at }) => at)
  expect(left).toEqual(expect.arrayContaining(lookings.map(([from]) => new Date(from).toISOString())))
  expect(left.length).toBeLessThanOrEqual(10)
})

test('data that were being written when the application was killed are offered, too', async () => {
  const folder = testFolder()
  const store = await openStore()
  await store.query("INSERT INTO notes (id, title) VALUES ('n', 'Mine')")
  store._run('PRAGMA cache_size = 1')
  store._run('BEGIN')
  store._run('INSERT INTO notes (id, title, content) VALUES (1, 2, zeroblob(100000))')
  for (const ending of ['', '-journal'])
    copyFileSync(
      store.storageInfo().dbPath + ending,
      join(folder, `productivity.before-restore-held.db${ending}`),
    )
  expect(safetyCopies(folder)).toMatchObject([{ rows: 1 }])
})
