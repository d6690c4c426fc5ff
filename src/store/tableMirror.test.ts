import { expect, test } from 'vitest'
import { seededRandom } from '@/random/seeded.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { createTableMirror } from './tableMirror.ts'

type Label = { readonly id: string; readonly name: string }

test('a mirror shows the table as it is, and reads only what has changed', async () => {
  const { query, statements } = await openPageDatabase()
  const mirror = createTableMirror<Label>('labels', ['id', 'name'], { where: "name <> 'hidden'" })
  await query(`INSERT INTO labels (id, name) WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n
    WHERE i < 3500) SELECT 'l' || i, 'first' FROM n`)
  expect(await mirror.read()).toHaveLength(3500)

  const random = seededRandom(1)
  const id = () => `l${Math.ceil(random() * 3500)}`
  for (let round = 0; round < 40; round += 1) {
    const before = await mirror.read()
    expect(await mirror.read()).toBe(before)
    const changes = [
      ['DELETE FROM labels WHERE id = ?', id()],
      ['UPDATE labels SET name = name || 1 WHERE id = ?', id()],
      ["UPDATE labels SET name = 'hidden' WHERE id = ?", id()],
      ["INSERT OR REPLACE INTO labels (id, name) VALUES (?, 'again')", id()],
    ] as const
    const [sql, changed] = changes[round % changes.length]!
    await query(sql, [changed])
    const asked = statements.length
    const rows = await mirror.read()
    expect(statements.length - asked).toBeLessThanOrEqual(4)
    expect(rows).toEqual(await query("SELECT id, name FROM labels WHERE name <> 'hidden' ORDER BY rowid"))
  }
})

test.each([
  ['another row in the place of one that has gone', "id = 'copy'"],
  ['a column without a stamp', "name = 'theirs'"],
])('%s shows, although the times are the same', async (_case, change) => {
  const { query, store } = await openPageDatabase()
  const mirror = createTableMirror<Label>('labels', ['id', 'name'], { unstamped: ['name'] })
  await query("INSERT INTO labels (id, name) VALUES ('a', 'mine'), ('b', 'mine')")
  await mirror.read()
  store._silently(() => store._run(`UPDATE labels SET ${change} WHERE id = 'b'`))
  expect(await mirror.read()).toEqual(await query('SELECT id, name FROM labels ORDER BY rowid'))
})
